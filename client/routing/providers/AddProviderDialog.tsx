/*
 * Asks for the name and type of a new provider and creates it. On success the new id goes to
 * `onAdded`, and the parent takes over from there; on failure the error shows above the button and
 * the typed values stay.
 */
import { useState } from 'react';
import { PROVIDER_TYPES } from '../../../contract/routing-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

export function AddProviderDialog({
  onClose,
  onAdded,
}: {
  onClose: () => void;
  /**
   * Called only once the server has answered with an id. The dialog does not close itself, so the
   * parent has to do it here.
   */
  onAdded: (id: number) => void;
}) {
  const [name, setName] = useState('');
  const [type, setType] = useState<string>('recharge');
  const { err, busy, run } = useAction();
  // Wrapped in `run`, which supplies `busy` for the button and `err` for the box.
  const add = () =>
    run(async () => {
      // Trimmed here and not while typing, so spaces within a name can be typed normally.
      const fields = { api_name: name.trim(), api_type: type, _quiet: true };
      onAdded((await callAdmin<{ api_id: number }>('api_add', fields)).api_id);
    });
  return (
    <Sheet
      onClose={onClose}
      title="Add a new API"
      note="Step 1: name it. It is created OFF with every operator listed. Step 2 opens the details form where you fill the URL and keys, then switch it on."
    >
      <form
        className="grid grid-cols-1 gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          // The same test as on the button, so a name of spaces alone is not sent whichever way
          // the form is submitted.
          if (name.trim()) add();
        }}
      >
        <TextField label="Name" maxLength={60} placeholder="e.g. PlanAPI" value={name} onChange={setName} />
        <Chips label="Type">
          {PROVIDER_TYPES.map((one) => (
            <Chip key={one} selected={type === one} onClick={() => setType(one)}>
              {one}
            </Chip>
          ))}
        </Chips>
        <ErrorBox msg={err} />
        <Button type="submit" busy={busy} disabled={!name.trim()}>
          Create and set it up
        </Button>
      </form>
    </Sheet>
  );
}
