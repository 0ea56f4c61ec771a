/*
 * Holds the form that makes a key and secret for a PIN, and the display of the pair that comes
 * out. The form does not receive the keys itself: it hands the PIN to the caller's make, and the
 * caller keeps the answer and gives it to FreshKeys.
 */
import { useState } from 'react';
import type { NewKeys } from '../../../contract/partners.ts';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { CopyField } from './CopyField.tsx';

export const KEY_EXISTS = 'A key exists. Creating a new one stops the old one immediately.';

/** The one time that key and secret can be read. */
export const FreshKeys = ({ keys }: { keys: NewKeys }) => (
  <>
    <CopyField label="API key" value={keys.api_key} />
    <CopyField label="Secret" value={keys.secret} />
    <WarningBox>Copy both now - they are not shown again.</WarningBox>
  </>
);

/**
 * A false question means that no key would be lost: the form then calls make straight away and its
 * button looks harmless.
 */
interface Props {
  pinLabel: string;
  action: string;
  /** Asked where a key would stop working. */
  question: string | false;
  make: (pin: string) => Promise<unknown>;
}

/** Makes key and secret for a PIN. */
export function NewKeysForm({ pinLabel, action, question, make }: Props) {
  const [pin, setPin] = useState('');
  const [asking, setAsking] = useState(false);
  // There is no success text to take from useAction, because the caller shows success with the
  // fresh keys.
  const { err, busy, run } = useAction();
  // The question closes at once: a wrong PIN is told where it can be typed again.
  const confirm = () =>
    void run(async () => {
      // A rejected make skips the next line, so the PIN stays in its field beside the error; after
      // success it is wiped.
      await make(pin);
      setPin('');
    });
  return (
    <>
      <form
        className="grid grid-cols-1 gap-3"
        onSubmit={(event) => {
          event.preventDefault();
          // Three characters stop here, four pass. Busy is checked too, so that a second submit
          // cannot start another key while the first is being made.
          if (pin.length < 4 || busy) return;
          if (question) setAsking(true);
          else confirm();
        }}
      >
        <PinField label={pinLabel} value={pin} onChange={setPin} failure={err} />
        <ErrorBox msg={err} />
        <Button
          kind={question ? 'danger' : 'main'}
          type="submit"
          busy={busy}
          disabled={pin.length < 4}
          className="justify-self-start"
        >
          {action}
        </Button>
      </form>
      {asking && (
        <ConfirmDialog
          title={action}
          action={action}
          danger
          onConfirm={confirm}
          onClose={() => setAsking(false)}
        >
          {question}
        </ConfirmDialog>
      )}
    </>
  );
}
