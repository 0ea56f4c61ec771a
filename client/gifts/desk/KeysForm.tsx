/*
 * Saves a client id and secret for one server, confirmed by the user's PIN. The typed values live
 * in local state; submitting sends them, empties the two secret fields, lets the parent refresh
 * and then names the next step to take.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { told } from '../../shell/callAdmin.ts';

interface Props {
  /** Staging when missing. */
  env?: 'live';
  savedId: string;
  hasSecret: boolean;
  onSaved: () => Promise<unknown>;
}

/** The keys of one of Hubble's two servers. A saved secret is never shown again. */
export function KeysForm({ env, savedId, hasSecret, onSaved }: Props) {
  // The saved id is only the starting value, so a later change of the prop does not overwrite what
  // stands in the field.
  const [id, setId] = useState(savedId);
  const [secret, setSecret] = useState('');
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  // An empty secret will do only when one is already saved, and the PIN must have exactly 4
  // characters.
  const ready = id.trim() !== '' && pin.length === 4 && (hasSecret || secret.trim() !== '');
  const save = async () => {
    await told('hubble_save', { env, client_id: id.trim(), client_secret: secret.trim(), t_pin: pin });
    // Reached only when the call has succeeded; if it throws, the typed secret and PIN stay for
    // another try.
    setSecret('');
    setPin('');
    await onSaved();
    return `Saved. Now press ${env ? 'Read brands' : 'Test login'}.`;
  };
  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        event.preventDefault();
        run(save);
      }}
    >
      <div className="grid grid-cols-1 gap-3 wide:grid-cols-[2fr_2fr_1fr]">
        <TextField label="Client ID" autoComplete="off" value={id} onChange={setId} />
        <TextField
          label="Client Secret"
          type="password"
          autoComplete="new-password"
          placeholder={hasSecret ? 'saved, leave empty to keep' : ''}
          value={secret}
          onChange={setSecret}
        />
        <PinField label="Your PIN" value={pin} onChange={setPin} failure={err} />
      </div>
      <Outcome err={err} ok={ok} />
      <Button type="submit" busy={busy} disabled={!ready} className="wide:justify-self-start">
        {env ? 'Save keys' : 'Save staging keys'}
      </Button>
    </form>
  );
}
