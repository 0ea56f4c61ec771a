import { Dialog } from '@base-ui/react/dialog';
import { type ReactNode, useState } from 'react';
import { Button } from './Button.tsx';
import { Finished } from './Finished.tsx';
import { ErrorBox } from './MessageBox.tsx';
import { PinField } from './PinField.tsx';
import { Sheet } from './Sheet.tsx';
import { SheetActions } from './SheetActions.tsx';
import { useAction } from './useAction.ts';

interface Props {
  title: string;
  /** What is about to happen, as a question that names the account. */
  question: string;
  /** What it does to whom. */
  effect?: ReactNode;
  /** The button, by its full name. */
  action: string;
  danger?: boolean;
  /** The fields above it are filled. */
  ready?: boolean;
  /** False where the service asks for none. */
  pin?: boolean;
  /** After a failure the sheet keeps what was typed. A text that it gives is shown in place of the form. */
  onConfirm: (pin: string) => Promise<unknown>;
  onClose: () => void;
  children?: ReactNode;
}

/** Changes something once the administrator has read what it does and typed his PIN. */
export function PinSheet(props: Props) {
  const { title, question, effect, action, danger, ready = true, onConfirm, onClose, children } = props;
  const [pin, setPin] = useState('');
  const { err, ok, busy, late, run } = useAction();
  const asksPin = props.pin ?? true;
  const complete = ready && (!asksPin || pin.length === 4);
  return (
    <Sheet onClose={() => busy || onClose()} title={title}>
      {ok || late ? (
        <Finished told={ok} err={err} onClose={onClose} />
      ) : (
        <form
          className="grid grid-cols-1 gap-4"
          onSubmit={(event) => {
            event.preventDefault();
            if (complete) run(() => onConfirm(pin));
          }}
        >
          {children}
          <Dialog.Description
            render={<div />}
            aria-live="polite"
            className="rounded-field bg-sunk px-4 py-3 text-dense"
          >
            <p className="wrap-anywhere font-semibold">{question}</p>
            {effect && <div className="mt-0.5 text-soft">{effect}</div>}
          </Dialog.Description>
          {asksPin && <PinField value={pin} onChange={setPin} failure={err} />}
          <ErrorBox msg={err} />
          <SheetActions busy={busy} onClose={onClose}>
            <Button kind={danger ? 'grave' : 'main'} type="submit" busy={busy} disabled={!complete}>
              {action}
            </Button>
          </SheetActions>
        </form>
      )}
    </Sheet>
  );
}
