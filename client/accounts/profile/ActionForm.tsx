import type { ReactNode } from 'react';
import { Outcome } from '../../kit/Outcome.tsx';
import type { useAction } from '../../kit/useAction.ts';

interface Props {
  action: ReturnType<typeof useAction>;
  /** Gives the text of its success. */
  onSubmit: () => Promise<string>;
  children: ReactNode;
}

/** A small form that says below its fields how it went. */
export const ActionForm = ({ action, onSubmit, children }: Props) => (
  <form
    onSubmit={(event) => {
      event.preventDefault();
      void action.run(onSubmit);
    }}
    className="grid max-w-md grid-cols-1 gap-4"
  >
    {children}
    <Outcome err={action.err} ok={action.ok} />
  </form>
);
