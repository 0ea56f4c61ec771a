import { Dialog } from '@base-ui/react/dialog';
import type { ReactNode } from 'react';
import { Button } from './Button.tsx';
import { ErrorBox } from './MessageBox.tsx';
import { Sheet } from './Sheet.tsx';
import { SheetActions } from './SheetActions.tsx';
import { useAction } from './useAction.ts';

interface Props {
  open?: boolean;
  onClose: () => void;
  title: string;
  /** What will happen, and to whose money. */
  children: ReactNode;
  /** The action by its full name: "Fail and refund ₹839.67". */
  action: string;
  danger?: boolean;
  /** The way out, where "Cancel" could also mean the action. */
  leave?: string;
  /** The dialog waits for it, shows its failure and closes after its success. */
  onConfirm: () => unknown;
}

export function ConfirmDialog(props: Props) {
  const { open = true, onClose, title, children, action, danger, leave, onConfirm } = props;
  const { err, busy, run } = useAction();
  const confirm = () =>
    run(async () => {
      await onConfirm();
      onClose();
    });
  return (
    <Sheet open={open} onClose={() => busy || onClose()} title={title}>
      <div className="grid grid-cols-1 gap-4">
        <Dialog.Description render={<div />} className="text-soft">
          {children}
        </Dialog.Description>
        <ErrorBox msg={err} />
        <SheetActions busy={busy} onClose={onClose} leave={leave}>
          <Button kind={danger ? 'grave' : 'main'} busy={busy} onClick={confirm}>
            {action}
          </Button>
        </SheetActions>
      </div>
    </Sheet>
  );
}
