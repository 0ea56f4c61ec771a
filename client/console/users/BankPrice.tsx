/*
 * Shows what an account pays for opening a bank account and saves another price under a PIN. The
 * rate is loaded first, a typed price takes its place in the field, and after saving the rate is
 * read again so that the closing message tells what holds now.
 */
import { useState } from 'react';
import { AmountField } from '../../kit/AmountField.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type ChangeProps, nameOf } from './changes.ts';

/**
 * An empty `own` means that the account has no price of its own and `effective` is the default; a
 * null `agent` reads "not onboarded".
 */
type Rate = { effective: string; own: string; agent: { status: string; agent_id: string } | null };

const standing = ({ effective, own, agent }: Rate) =>
  `Now ${formatMoney(effective)}${own ? '' : ' (default of the user type)'} · agent: ${agent?.status ?? 'not onboarded'} ${agent?.agent_id ?? ''}`;

/** What this account pays for opening one bank account. */
export function BankPrice({ account, onClose, onDone }: ChangeProps) {
  const { id } = account;
  const load = () => callAdmin<Rate>('bank_rate_get', { id, _quiet: true });
  const { data, error } = useLoad(load);
  // Undefined means untouched, while '' means emptied on purpose. The ?? below keeps the two
  // apart: with || an emptied field would jump back to the loaded price.
  const [typed, setTyped] = useState<string>();
  const price = typed ?? data?.own ?? '';
  async function save(t_pin: string) {
    // The price is already saved when the second read starts, so a failure of that read merely
    // shortens the message to "Price saved."
    await callAdmin('bank_rate_set', { id, price, t_pin, _quiet: true });
    onDone(`Price saved. ${await load().then(standing, () => '')}`);
  }
  return (
    <PinSheet
      title="Bank account price"
      question={`Let ${nameOf(account)} pay ${price ? formatMoney(price) : 'the default price'} for each account?`}
      effect="Nobody pays less than an account costs us."
      action="Save price"
      ready={data !== null}
      onConfirm={save}
      onClose={onClose}
    >
      <p className="text-dense text-soft">{data ? standing(data) : '...'}</p>
      <ErrorBox msg={error} />
      <AmountField
        label="His own price (empty = default)"
        paise
        maxLength={9}
        placeholder=""
        value={price}
        onChange={setTyped}
      />
    </PinSheet>
  );
}
