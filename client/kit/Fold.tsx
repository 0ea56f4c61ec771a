/*
 * Wraps content in a native details element, so the browser itself opens and closes it and no
 * React state is kept. The chevron turns through a selector on the element's open attribute.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';

/** What few people need, behind its title. */
export const Fold = ({
  title,
  open,
  children,
}: {
  title: ReactNode;
  /**
   * Left out, the fold starts closed.
   */
  open?: boolean;
  children: ReactNode;
}) => (
  <details open={open} className="min-w-0 text-dense [&[open]>summary>svg]:rotate-90">
    <summary className="flex min-h-11 cursor-pointer list-none items-center gap-2 py-1.5 font-medium hover:text-brand">
      <ChevronRight aria-hidden className="size-4 shrink-0 text-faint transition" />
      <span className="wrap-anywhere min-w-0">{title}</span>
    </summary>
    <div className="grid grid-cols-1 gap-2 pb-3 pl-6">{children}</div>
  </details>
);
