/*
 * Draws a titled fieldset with an optional note and a grid of fields. The grid has one column
 * unless className says otherwise, and a note of false is left out, so callers can write a
 * condition in its place.
 */
import type { ReactNode } from 'react';
import { cx } from '../../kit/cx.ts';

/** `className` says how many fields stand in a row. */
type Props = { title: string; note?: string | false; className?: string; children: ReactNode };

export const FieldGroup = ({ title, note, className, children }: Props) => (
  <fieldset className="min-w-0">
    <legend className="font-semibold">{title}</legend>
    {note && <p className="text-dense text-soft">{note}</p>}
    <div className={cx('mt-2 grid grid-cols-1 gap-3', className)}>{children}</div>
  </fieldset>
);
