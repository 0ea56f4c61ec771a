/*
 * Lets a member move wallet money to a bank account and lists the earlier payouts. `PayoutPanel`
 * loads the bank details with the limits, and the history; `Request` takes the amount, checks it
 * and hands it to the payment dialog. When a payment ends, with a result or a problem, `Request`
 * calls `onEnd`, which reloads both parts and tells the parent through `onDebit`.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { digits_of } from '../../../contract/digits.ts';
import { callApi } from '../../frame/api.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { SuccessBox } from '../../kit/MessageBox.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { RecordList } from '../../lists/RecordList.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { usePayment } from '../../paying/usePayment.ts';
import { usePrices } from '../../paying/usePrices.ts';

type Bank = Record<'beneficiary_name' | 'account_no' | 'ifsc', string>;
/**
 * `bank` is null until the member has added an account, and the panel then shows a link to the
 * profile instead of the form. `charge` and `balance` are strings, so they go through Number
 * before any sum or comparison.
 */
type Info = { bank: Bank | null; min: number; max: number; charge: string; balance: string };

/**
 * Maps the server's status to the one that the pill draws. A status without an entry here becomes
 * 'success' in `myPayouts`.
 */
const STATES: Record<string, string> = { process: 'pending', failed: 'failed' };

const COLUMNS: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'amount', h: 'Debited' },
  { k: 'payout_amt', h: 'To bank', r: (row) => formatMoney(row.payout_amt) },
  { k: 'bank', h: 'Account' },
  { k: 'reference', h: 'Reference' },
  { k: 'status', h: 'Status', r: (row) => <StatusPill s={row.status} /> },
];

const myPayouts = async () =>
  (await callApi<Row[]>('wallet', 'payout_history')).map((row) => ({
    ...row,
    status: STATES[String(row.status)] ?? 'success',
  }));

/** Wallet money to the member's own bank account. `onDebit` follows whatever may have changed the balance. */
export function PayoutPanel({ onDebit }: { onDebit: () => unknown }) {
  const info = usePrices(() => callApi<Info>('wallet', 'payout_info'), []);
  const history = useLoad(myPayouts, []);
  // The three calls start together and none waits for another. `onDebit` may return a promise or a
  // plain value, since Promise.all takes both.
  const reload = () => void Promise.all([info.reload(), history.reload(), onDebit()]);
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-4">
      <Card title="Send wallet money to your bank">
        <Loaded of={info}>
          {({ bank, ...limits }) =>
            bank ? (
              <Request bank={bank} {...limits} onEnd={reload} />
            ) : (
              <p className="text-soft">
                Add your bank account in{' '}
                <Link to="/user/profile" className="font-semibold text-brand underline">
                  Profile
                </Link>{' '}
                first.
              </p>
            )
          }
        </Loaded>
      </Card>
      <h2 className="font-semibold text-lg">My payouts</h2>
      <Loaded of={history}>
        {(rows) => <RecordList cards cols={COLUMNS} rows={rows} empty="No payouts yet." />}
      </Loaded>
    </div>
  );
}

/**
 * The type narrows `bank` to non-null: the panel draws this form only once an account exists.
 */
function Request({ bank, min, max, charge, balance, onEnd }: Info & { bank: Bank; onEnd: () => void }) {
  const [typed, setTyped] = useState('');
  // The success sentence is kept as finished text because `amount` drops to 0 when the field is
  // cleared after a payout. It shows only while the payment has a result.
  const [told, setTold] = useState('');
  const amount = Number(typed);
  // What leaves the wallet: the amount that reaches the bank plus the fee. An amount of 500 with a
  // charge of '5.9' gives '505.90'. Rounding to two decimals also removes floating point tails
  // before the comparison with the balance.
  const debit = (amount + Number(charge)).toFixed(2);
  const payment = usePayment<{ reference: string }>({
    thing: 'payout',
    lookIn: 'My payouts',
    onProblem: onEnd,
    // `amount` here is still the requested one, so the sentence has to be built from it rather
    // than from the cleared field.
    onResult({ order }) {
      setTold(`Payout of ${formatMoney(amount)} requested. Reference ${order.reference}.`);
      setTyped('');
      onEnd();
    },
  });
  // False when the amount lies within the limits, both ends included; otherwise the text to show.
  const outside = (amount < min || amount > max) && `Between ${formatMoney(min)} and ${formatMoney(max)}`;
  // The limits come before the balance, so one message shows at a time. A debit equal to the
  // balance passes. With a minimum above 0, an empty field counts as 0 and keeps the button
  // disabled, while the field itself shows the fault only for amounts above 0.
  const fault = outside || (Number(debit) > Number(balance) ? 'Not enough balance' : '');
  return (
    <div className="grid grid-cols-1 gap-3">
      <p className="text-soft">
        To {bank.beneficiary_name} · A/c {bank.account_no} · {bank.ifsc}
      </p>
      <PaymentProblem problem={payment.problem} />
      <SuccessBox msg={payment.result && told} />
      <TextField
        label="Amount to receive in bank"
        inputMode="numeric"
        prefix="₹"
        placeholder={`${min} - ${max}`}
        value={typed}
        onChange={(text) => setTyped(digits_of(text, 7))}
        error={amount > 0 ? fault : ''}
      />
      <p className="text-dense text-soft">
        Fee {formatMoney(charge)} · wallet debit {formatMoney(debit)} · available {formatMoney(balance)}
      </p>
      <Button size="large" full disabled={fault !== ''} onClick={payment.start}>
        Request payout
      </Button>
      <PayDialog
        payment={payment}
        send={buying('wallet', 'payout_request', { amount })}
        title="Confirm payout"
        amount={debit}
        lines={[
          ['To bank', bank.account_no],
          ['You receive', formatMoney(amount)],
        ]}
      />
    </div>
  );
}
