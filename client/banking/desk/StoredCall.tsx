import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { parsed } from '../../frame/storage.ts';

/** One call to a partner in a line, which opens to what was sent and answered. */
export const StoredCall = ({ head, children }: { head: ReactNode; children: ReactNode }) => (
  <details className="group py-1 text-dense">
    <summary className="flex min-h-11 cursor-pointer list-none items-center gap-3">
      <span className="wrap-anywhere flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-0.5">
        {head}
      </span>
      <ChevronDown aria-hidden className="size-4 shrink-0 text-faint transition group-open:rotate-180" />
    </summary>
    <div className="grid grid-cols-1 gap-1.5 pb-3 text-soft">{children}</div>
  </details>
);

/** JSON with its indents; anything else as it came. */
export function StoredText({ text }: { text: string | null }) {
  const json = parsed(text);
  return (
    <pre className="selectable wrap-anywhere max-h-80 overflow-y-auto whitespace-pre-wrap rounded-field bg-sunk p-3 text-ink text-xs">
      {json === null ? text || '(nothing stored)' : JSON.stringify(json, null, 2)}
    </pre>
  );
}
