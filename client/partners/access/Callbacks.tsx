/*
 * Edits the two callback addresses of a partner by laying his unsaved typing over the saved
 * values. On submit only the touched fields go to the caller's save, and the typing is then
 * dropped so that the saved values show again.
 */
import { useState } from 'react';
import type { CallbackAddresses } from '../../../contract/partners.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';

/**
 * A name that is absent was not touched, which differs from one that was emptied.
 */
type Edited = Partial<CallbackAddresses>;

interface Props {
  saved: CallbackAddresses;
  fields: Record<keyof CallbackAddresses, { label: string; placeholder: string }>;
  action: string;
  /** Loads what is saved anew, and gives the words of its success. */
  save: (edited: Edited) => Promise<string>;
}

/** Where a partner is told how his orders ended. */
export function Callbacks({ saved, fields, action, save }: Props) {
  // The fields read it with `??`: an emptied field counts as edited and stays empty instead of
  // springing back to the saved address.
  const [edited, setEdited] = useState<Edited>({});
  const { err, ok, busy, run } = useAction();
  return (
    <form
      noValidate
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        event.preventDefault();
        // save has to bring the new saved values before it resolves; if the typing were dropped
        // earlier, the fields would fall back to the old addresses. When it rejects, the typing
        // stays.
        run(async () => {
          const told = await save(edited);
          setEdited({});
          return told;
        });
      }}
    >
      {(['callback', 'nsdl_callback_url'] as const).map((name) => (
        <TextField
          key={name}
          {...fields[name]}
          type="url"
          autoComplete="off"
          readOnly={busy}
          value={edited[name] ?? saved[name]}
          onChange={(typed) => setEdited({ ...edited, [name]: typed })}
        />
      ))}
      <ErrorBox msg={err} />
      {Object.keys(edited).length === 0 && <SuccessBox msg={ok} />}
      <Button type="submit" busy={busy} className="justify-self-start">
        {action}
      </Button>
    </form>
  );
}
