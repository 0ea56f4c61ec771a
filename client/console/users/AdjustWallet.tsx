/*
 * Credits or debits an account's wallet after a PIN, and shows beforehand what the balance would
 * become. The typed amount and the known balance are turned into paise, and the chosen kind
 * supplies both the wording and the calculation. That result is only a preview: the request
 * carries the type and the amount, and the balance reported at the end comes from the answer.
 */
import { useState } from 'react';
import { maybe_paise, minus, NOTHING, plus, rupees } from '../../../contract/money.ts';
import { AmountField } from '../../kit/AmountField.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { formatMoney } from '../../kit/format.ts';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { randomHex } from '../../kit/randomHex.ts';
import { TextField } from '../../kit/TextField.tsx';
import { callSurely } from '../../shell/callSurely.ts';
import { type ChangeProps, nameOf } from './changes.ts';

/**
 * Each kind brings its own calculation in after, so the preview needs no case for credit or debit.
 */
const KINDS = {
  credit: { label: 'Credit (add)', verb: 'Credit', after: plus },
  debit: { label: 'Debit (deduct)', verb: 'Debit', after: minus },
};
type Kind = keyof typeof KINDS;

const OPTIONS = Object.entries(KINDS).map(([value, { label }]) => ({ value: value as Kind, label }));

export function AdjustWallet({ account, onClose, onDone }: ChangeProps) {
  const [type, setType] = useState<Kind>('credit');
  const [amount, setAmount] = useState('');
  const [remark, setRemark] = useState('');
  // Whoever got no answer may confirm again: the service moves the money of one attempt once.
  const [attempt] = useState(() => randomHex(16));

  const { verb, after } = KINDS[type];
  // An amount that cannot be read counts as nothing. The sum is then not above zero, which keeps
  // the sheet from being ready.
  const sum = maybe_paise(amount) ?? NOTHING;
  const before = maybe_paise(account.balance) ?? NOTHING;
  // With ₹500 in the wallet, a debit of ₹700 leaves minus ₹200 and brings up the refusal below,
  // while a credit of ₹200 previews ₹700.
  const left = after(before, sum);
  // Either the end of the sentence about the wallet or false. The unpaid activation is tested
  // first, so it is the reason named even when the balance is too small as well.
  const refusal =
    type === 'debit' && account.status.toLowerCase() === 'paywait'
      ? ', but nothing can be taken from it before its activation is paid.'
      : left < 0 && ', which is not enough for this.';
  // The dots stand in the question and on the button until there is an amount above zero.
  const shown = sum > 0 ? formatMoney(rupees(sum)) : '…';
  const adjust = async (t_pin: string) => {
    // The amount goes out as typed, not as the calculated sum. The attempt stays the same as long
    // as this sheet is mounted, so confirming again repeats it; opening the sheet anew makes
    // another.
    const fields = { id: account.id, type, amount, remark: remark.trim(), attempt, t_pin, _quiet: true };
    const { balance } = await callSurely<{ balance: string }>('wallet_adjust', fields);
    // Takes the balance from the answer, since the wallet may have moved after the account was
    // loaded for the preview.
    onDone(`Done. New balance ${formatMoney(balance)}`);
  };

  return (
    <PinSheet
      title="Wallet adjustment"
      question={`${verb} ${shown} for ${account.username}?`}
      effect={
        <>
          {nameOf(account)}’s wallet has {formatMoney(account.balance)} now
          {refusal ? (
            <b className="font-semibold text-bad">{refusal}</b>
          ) : (
            <>
              {' '}
              and <b className="figures font-semibold text-ink">{formatMoney(rupees(left))}</b> afterwards.
            </>
          )}
        </>
      }
      action={`${verb} ${shown}`}
      danger={type === 'debit'}
      ready={sum > 0 && remark.trim() !== ''}
      onConfirm={adjust}
      onClose={onClose}
    >
      <Choices label="Type" columns={2} value={type} onChange={setType} options={OPTIONS} />
      <AmountField label="Amount" paise maxLength={11} value={amount} onChange={setAmount} />
      <TextField
        label="Remark (required)"
        hint="Stands in the wallet history of the account."
        maxLength={200}
        value={remark}
        onChange={setRemark}
      />
    </PinSheet>
  );
}
