/*
 * Shows a bill and takes its payment, for both counters. The amount is text held in `BillState`;
 * the charge and the debit are worked out from it at every render, and `isPayable` decides whether
 * the button can be used. The counters bring what differs between them: the biller's name, the
 * hint, the details and the call that pays. `BillProblem` stands apart because the counters also
 * show it when there is no bill on display.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type Bill, charge_on } from '../../../contract/bills.ts';
import { maybe_paise, NOTHING, plus, rupees } from '../../../contract/money.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { dateText, formatMoney, wholeRupees } from '../../kit/format.ts';
import { keyToWords } from '../../kit/json.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { soldAs } from '../../recharge/answers.ts';
import type { BillState } from './useBill.ts';

/**
 * A fixed amount has the maximum as both bounds. With 100 to 500 allowed, "250" passes, but if the
 * amount is fixed only 500 does. Empty text counts as 0 and fails, and text that is no number
 * fails every comparison.
 */
export const isPayable = ({ min_amount, max_amount, amount_fixed }: Bill, typed: string): boolean =>
  Number(typed) > 0 &&
  Number(typed) >= (amount_fixed ? max_amount : min_amount) &&
  Number(typed) <= max_amount;

export const allowed = ({ min_amount, max_amount }: Bill) =>
  [min_amount, max_amount].map(wholeRupees).join(' to ');

/** Why the last payment did not end in a result. */
export const BillProblem = ({ of }: { of: BillState }) => (
  <>
    <PaymentProblem problem={of.payment.problem} />
    {of.doubt && (
      <WarningBox>
        An earlier payment of this bill may have gone through. Look in {of.doubt} before you pay again.
      </WarningBox>
    )}
  </>
);

/** What is due does not tell: a biller may take days to subtract a payment. Where nothing is due, it is just the next one. */
function EarlierNote({ earlier, amount: due }: Bill) {
  // Only a successful payment falls silent when nothing is due. A pending one is told whatever the
  // amount, since it could still be paid twice.
  if (!earlier || (earlier.state === 'success' && Number(due) <= 0)) return null;
  const [amount, at] = [formatMoney(earlier.amount), dateText(earlier.at)];
  return (
    <WarningBox>
      {earlier.state === 'pending'
        ? `A payment of ${amount} from ${at} is still being confirmed. Do not pay it twice.`
        : `${amount} was paid on this bill on ${at}. The biller may not have subtracted it yet.`}
    </WarningBox>
  );
}

interface Props {
  of: BillState;
  bill: Bill;
  /**
   * Passed on its own because the two kinds of bill keep it in different fields, `operator_name`
   * and `biller`.
   */
  biller: string;
  /** False where nothing is known to be due. */
  fetched?: boolean;
  details?: ReactNode;
  /** Under the amount that is paid in part. */
  hint: ReactNode;
  /**
   * These become the first arguments of `buying`, for example "bbps" and "pay_bill".
   */
  pays: [module: string, action: string];
  /** Above the button. */
  children?: ReactNode;
}

/** What is due, how much of it is paid, and the button. */
export function BillCard({ of, bill, biller, fetched = true, details, hint, pays, children }: Props) {
  // The option chips and the text field write to the same amount. The field keeps at most nine
  // digits and two decimals, so 12.345 is cut to 12.34. Every part of its pattern may be empty, so
  // there is a match for whatever is typed and the `!` holds.
  const { amount, setAmount, payment } = of;
  // An amount that cannot be read counts as nothing, so the card can be drawn while the field is
  // empty.
  const typed = maybe_paise(amount) ?? NOTHING;
  const charge = typed > 0 ? charge_on(bill, typed) : NOTHING;
  // What leaves the wallet, not what the biller gets: 500 typed with a charge of 5 makes a debit
  // of 505, while the pay call still sends 500 as its amount. The sum is made in paise and turned
  // into rupees afterwards.
  const debit = rupees(plus(typed, charge));
  // An option of zero, or one that is no number, gives nothing to pay and gets no chip.
  const options = Object.entries(bill.amount_options).filter(([, value]) => Number(value) > 0);
  const card = useRef<HTMLElement>(null);
  // The empty list of dependencies ties this to the card's appearance, so typing an amount does
  // not move the page. With "nearest" a card already in full view stays where it is.
  useEffect(() => {
    card.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }, []);

  return (
    <Card
      ref={card}
      aria-label="Bill"
      className="grid animate-rise scroll-mt-20 scroll-mb-24 grid-cols-1 gap-3"
    >
      <header className="wrap-anywhere">
        <p className="text-dense text-soft">
          {biller}
          {bill.account_no && ` · ${bill.account_no}`}
        </p>
        <h2 className="font-semibold text-lg">{bill.customer_name || 'Customer'}</h2>
      </header>
      {fetched && (
        <div className="flex flex-wrap items-end justify-between gap-2">
          <p>
            <span className="block text-sm text-soft">Bill amount</span>
            <MoneyText value={bill.amount} size="hero" />
          </p>
          {bill.due_date && <Badge tone="wait">Due {dateText(bill.due_date)}</Badge>}
        </div>
      )}
      <EarlierNote {...bill} />
      {details}
      {options.length > 0 && (
        <fieldset className="flex min-w-0 flex-wrap gap-2">
          <legend className="mb-1.5 font-medium text-dense text-soft">Payment options from the biller</legend>
          {options.map(([name, value]) => (
            <Chip
              key={name}
              selected={Number(value) === Number(amount)}
              onClick={() => setAmount(String(value))}
            >
              {keyToWords(name)} {formatMoney(value)}
            </Chip>
          ))}
        </fieldset>
      )}
      <TextField
        label={bill.amount_fixed ? 'Amount (this bill is paid in full)' : 'Amount to pay (₹)'}
        inputMode="decimal"
        autoComplete="off"
        readOnly={bill.amount_fixed}
        value={amount}
        onChange={(typed) => setAmount(/^\d{0,9}(\.\d{0,2})?/.exec(typedDecimal(typed))![0])}
        hint={!bill.amount_fixed && hint}
        error={
          bill.amount_fixed && !isPayable(bill, amount)
            ? `This bill must be paid in full: ${formatMoney(bill.max_amount)}`
            : undefined
        }
      />
      {charge > 0 && (
        <p className="rounded-field bg-sunk px-3.5 py-3 text-dense">
          Service charge {formatMoney(rupees(charge))} is added. Total from wallet{' '}
          <b className="font-semibold">{formatMoney(debit)}</b>.
        </p>
      )}
      {children}
      <BillProblem of={of} />
      <PayButton payment={payment} debit={debit} disabled={!isPayable(bill, amount)}>
        Pay {Number(amount) > 0 && formatMoney(amount)}
      </PayButton>
      <PayDialog
        payment={payment}
        send={buying(...pays, { bill_token: bill.bill_token, amount })}
        soldIn={soldAs(bill.account_no)}
        title="Confirm bill payment"
        busyTitle="Processing your bill payment"
        amount={amount}
        debit={debit}
        lines={[
          ['Biller', biller],
          ['Customer', bill.customer_name || '-'],
          ['Account', bill.account_no],
        ]}
      />
    </Card>
  );
}
