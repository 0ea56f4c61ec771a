import { type ReactNode, useEffect, useRef } from 'react';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import type { useAction } from '../../kit/useAction.ts';

interface Props {
  action: ReturnType<typeof useAction>;
  /** Gives the text of its success. */
  onSubmit: () => Promise<string>;
  children: ReactNode;
}

/** A small form that says below its fields how it went. */
export function ActionForm({ action, onSubmit, children }: Props) {
  const { err, ok } = action;
  const outcome = useRef<HTMLDivElement>(null);
  // On a phone it would stay unseen behind the bottom bar.
  useEffect(() => {
    if (err || ok) outcome.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [err, ok]);
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        void action.run(onSubmit);
      }}
      className="grid max-w-md grid-cols-1 gap-4"
    >
      {children}
      {(err || ok) && (
        <div ref={outcome} className="scroll-mb-28">
          <ErrorBox msg={err} />
          <SuccessBox msg={ok} />
        </div>
      )}
    </form>
  );
}
