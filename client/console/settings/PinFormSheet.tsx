/*
 * Wraps a long form in a sheet whose footer holds the PIN, the error and the save button. The
 * caller owns the fields and the usePinSave state, and says through ready and edited whether they
 * can be saved and whether something would be lost. Saving goes through onSave, and closing passes
 * the checks below before onClose is reached.
 */
import type { ReactNode } from 'react';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import type { usePinSave } from '../../office/usePinSave.ts';

interface Props {
  title: string;
  note?: string;
  of: ReturnType<typeof usePinSave>;
  action: string;
  ready: boolean;
  edited: boolean;
  onSave: () => void;
  onClose: () => void;
  children: ReactNode;
}

/** A long form in a dialog: the PIN, the button and a refusal stay in view while it scrolls. */
export function PinFormSheet({ title, note, of, action, ready, edited, onSave, onClose, children }: Props) {
  const mayClose = useUnsaved(edited);
  const complete = ready && of.hasPin;
  // The children are not inside this form, so Enter in one of them does not submit it.
  const footer = (
    <form
      className="grid grid-cols-1 gap-2"
      onSubmit={(event) => {
        event.preventDefault();
        if (complete) onSave();
      }}
    >
      <ErrorBox msg={of.err} />
      <div className="flex items-end justify-end gap-2">
        <div className="min-w-0 flex-1 wide:max-w-48">
          <PinField {...of.field} />
        </div>
        <Button type="submit" className="min-h-12" busy={of.busy} disabled={!complete}>
          {action}
        </Button>
      </div>
    </form>
  );
  // The checks run in order: while a save is running the sheet stays open and mayClose is not even
  // asked. Otherwise onClose runs only if mayClose agrees.
  return (
    <Sheet
      broad
      title={title}
      note={note}
      footer={footer}
      onClose={() => !of.busy && mayClose() && onClose()}
    >
      <div className="grid grid-cols-1 gap-5">{children}</div>
    </Sheet>
  );
}
