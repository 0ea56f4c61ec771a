/*
 * Dresses the kit's TextField for the signed-out screens: icon in front, help below, a mark for
 * wrong or right, all else passed through.
 */
import { CircleCheck, type LucideIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { cx } from '../../kit/cx.ts';
import { TextField } from '../../kit/TextField.tsx';

interface Props extends Omit<ComponentProps<typeof TextField>, 'prefix' | 'hint'> {
  icon: LucideIcon;
  help?: string | undefined;
  /** Marks the field as wrong; the message stands elsewhere. */
  bad?: boolean;
  /** What is typed is right. */
  done?: boolean;
}

/**
 * `done` wins over `end`: while the tick shows, the caller's own end piece is gone.
 */
export const AuthField = ({ icon: Icon, help, bad, done, end, className, ...field }: Props) => (
  <TextField
    {...field}
    hint={help}
    prefix={<Icon aria-hidden className="size-5" />}
    end={done ? <CircleCheck aria-label="Correct" className="mr-3 size-5 text-ok" /> : end}
    className={cx(bad && '[&_input]:border-bad', className)}
  />
);
