/*
 * Edits the PNS account part of the chain form and can ask the service for the account's balance.
 * The three fields pass what is typed to `change`, the sender in capitals and the entity id as
 * digits, and are saved with the rest of the form. The balance check runs apart from that, with
 * its own busy state and messages.
 */
import { digits_of } from '../../../contract/digits.ts';
import type { PnsBalance } from '../../../contract/messages.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import type { Editing } from './form.ts';

async function balance() {
  // Nothing from the form is sent along, so a key that is typed but not yet saved plays no part in
  // the check.
  const { code, reply, key_tail, key_len } = await callAdmin<PnsBalance>('sms_pns_balance', { _quiet: true });
  const told = `PNS reply (HTTP ${code}): ${reply} | saved key ends with ...${key_tail}, ${key_len} characters`;
  // The same sentence serves both outcomes: 200 to 299 returns it as the success text, and a code
  // such as 401 throws it, so the provider's reply can be read either way.
  if (code < 200 || code > 299) throw new Error(told);
  return told;
}

export function PnsAccount({ chain: { pns }, form, change }: Editing) {
  const { err, ok, busy, run } = useAction();
  return (
    <div className="wrap-anywhere grid grid-cols-1 gap-3">
      <h3 className="font-semibold">PNS Chat account{pns.host && ` (${pns.host})`}</h3>
      <div className="grid grid-cols-1 items-end gap-3 @2xl:grid-cols-3">
        <TextField
          label={pns.authkey_set ? 'Auth key (saved - type only to replace)' : 'Auth key'}
          type="password"
          autoComplete="new-password"
          placeholder={pns.authkey_set ? '••••••••' : 'from My Account > Profile'}
          value={form.authkey}
          onChange={(authkey) => change({ authkey })}
        />
        <TextField
          label="SMS sender ID"
          maxLength={11}
          value={form.sender}
          onChange={(sender) => change({ sender: sender.toUpperCase() })}
        />
        <TextField
          label="DLT entity id (for texts without a PNS template)"
          inputMode="numeric"
          value={form.pe_id}
          onChange={(typed) => change({ pe_id: digits_of(typed) })}
        />
      </div>
      <Button
        kind="plain"
        className="justify-self-start"
        busy={busy}
        disabled={!pns.authkey_set}
        onClick={() => run(balance)}
      >
        Check PNS balance / key
      </Button>
      <ErrorBox msg={err} />
      <SuccessBox msg={ok} />
    </div>
  );
}
