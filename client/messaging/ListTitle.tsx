import type { ReactNode } from 'react';

/** In the place of a list's count, where the list stands below a form. */
export const ListTitle = ({ children }: { children: ReactNode }) => (
  <b className="font-semibold text-ink text-lg">{children}</b>
);
