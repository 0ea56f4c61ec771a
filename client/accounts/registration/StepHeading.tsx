/*
 * Shows a step's title, with a paragraph under it only when there is something to say.
 */
import type { ReactNode } from 'react';

export const StepHeading = ({ title, children }: { title: string; children?: ReactNode }) => (
  <div>
    <h2 className="font-semibold text-xl">{title}</h2>
    {children && <p className="text-dense text-soft">{children}</p>}
  </div>
);
