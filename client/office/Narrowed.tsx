import type { ReactNode } from 'react';

/** Tells of a filter that a link brought along and that has no control of its own. */
export const Narrowed = ({ children, onShowAll }: { children: ReactNode; onShowAll: () => void }) => (
  <p className="text-dense">
    {children} ·{' '}
    <button type="button" onClick={onShowAll} className="reach font-medium text-brand hover:underline">
      show all
    </button>
  </p>
);
