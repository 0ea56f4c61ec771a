/*
 * Frames content as a section, with a header above it once there is a title or an action.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cx } from './cx.ts';

/**
 * The section's own `title` is a plain string attribute, so it is taken out to let a node stand
 * there.
 */
interface Props extends Omit<ComponentProps<'section'>, 'title'> {
  title?: ReactNode;
  /**
   * Part of the header: without a title or an action it isn't drawn.
   */
  note?: ReactNode;
  /** At the right of the title. */
  action?: ReactNode;
}

export function Card({ title, note, action, className, children, ...rest }: Props) {
  return (
    <section {...rest} className={cx('rounded-card bg-card p-4 shadow-card', className)}>
      {(title || action) && (
        <header className="mb-3 flex items-start justify-between gap-3">
          <div className="min-w-0">
            <h2 className="font-semibold text-lg">{title}</h2>
            {note && <p className="text-dense text-soft">{note}</p>}
          </div>
          {action}
        </header>
      )}
      {children}
    </section>
  );
}
