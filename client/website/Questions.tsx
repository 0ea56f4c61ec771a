/*
 * Lists questions as native details elements, so the browser opens and closes them without any
 * React state, and several answers can be open at once.
 */
import { ChevronDown } from 'lucide-react';
import type { Question } from './page-content.ts';

/**
 * The question doubles as the React key, so it may occur once per list. The arrow follows the open
 * attribute through group-open.
 */
export const Questions = ({ of }: { of: readonly Question[] }) => (
  <div className="mx-auto grid w-full max-w-180 gap-2.5">
    {of.map(([question, answer]) => (
      <details key={question} className="lp-rv group rounded-card bg-card px-4 shadow-card wide:px-5">
        <summary className="flex min-h-14 list-none items-center justify-between gap-4 py-3 font-semibold [&::-webkit-details-marker]:hidden">
          {question}
          <ChevronDown
            aria-hidden
            className="size-5 shrink-0 text-faint transition-transform group-open:rotate-180"
          />
        </summary>
        <p className="selectable pb-4 text-pretty text-soft">{answer}</p>
      </details>
    ))}
  </div>
);
