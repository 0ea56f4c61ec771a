import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';

interface Props {
  line: ReactNode;
  /** What a tap adds for who reads it for the first time. */
  children: ReactNode;
  warns?: boolean;
}

/** A note above a form, which must not push the form out of sight. */
export const NoteLine = ({ line, children, warns }: Props) => (
  <details className={`group px-1 text-sm ${warns ? 'text-wait' : 'text-soft'}`}>
    <summary className="reach flex cursor-pointer list-none items-center gap-1">
      <span className="min-w-0">{line}</span>
      <ChevronDown aria-hidden className="size-4 shrink-0 transition group-open:rotate-180" />
    </summary>
    <p className="pt-0.5">{children}</p>
  </details>
);
