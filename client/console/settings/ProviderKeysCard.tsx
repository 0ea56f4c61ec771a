/*
 * Lists the provider keys with whether each is set, and stores newly typed ones with a PIN. The
 * list comes from secrets_state and tells only the label and the state of a key, so the fields
 * start empty. What is typed is held by key in local state, sent key by key, then cleared, and the
 * list is loaded again to renew the labels.
 */
import { useState } from 'react';
import type { Texts, TypedKey } from '../../../contract/sites.ts';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { usePinSave } from '../../office/usePinSave.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { OneLineForm } from './OneLineForm.tsx';

export function ProviderKeysCard() {
  const { data, error, reload } = useLoad(() => callAdmin<TypedKey[]>('secrets_state', { _quiet: true }));
  const [typed, setTyped] = useState<Texts>({});
  const { err, ok, busy, run, hasPin, field } = usePinSave();
  // Stands after all the hooks, which must run in the same order on each render. Until a list with
  // entries is there, the card is replaced by the error box.
  if (!data?.length) return <ErrorBox msg={error} />;

  // A field that was emptied again is left out, so it cannot overwrite a stored key with nothing.
  const filled = Object.entries(typed).filter(([, value]) => value);
  const save = () =>
    run(async () => {
      // One call after the other, each with the same PIN. If the second of three throws, the first
      // has already been sent, the third is not sent, and the typed texts stay because the
      // clearing below is not reached.
      for (const [key, value] of filled)
        await callAdmin('secret_set', { key, value, t_pin: field.value, _quiet: true });
      // Keys and PIN leave the state before the reload, so they are gone from the fields even if
      // the reload fails.
      setTyped({});
      field.onChange('');
      await reload();
      return 'Saved.';
    });
  return (
    <Card
      title="Provider keys"
      aria-label="Provider keys"
      note="Paste a key and save with your PIN. It is stored privately on the server and is not shown again."
    >
      <div className="grid grid-cols-1 gap-3">
        <div className="grid grid-cols-1 items-end gap-3 wide:grid-cols-2">
          {data.map(({ key, label, set }) => (
            <TextField
              key={key}
              label={`${label} - ${set ? 'saved (type only to replace)' : 'NOT set'}`}
              type="password"
              autoComplete="new-password"
              value={typed[key] ?? ''}
              onChange={(value) => setTyped({ ...typed, [key]: value.trim() })}
            />
          ))}
        </div>
        <p className="text-faint text-sm">A key in local.json wins over one that is typed here.</p>
        <OneLineForm action="Save keys" ready={hasPin && filled.length > 0} busy={busy} onSend={save}>
          <PinField label="PIN" placeholder="Your transaction PIN" {...field} />
        </OneLineForm>
        <Outcome err={err} ok={ok} />
      </div>
    </Card>
  );
}
