/*
 * Collects a customer's details, takes the opening fee and hands the new order to the page. Each
 * keystroke passes through `field`, which cleans it before it is stored, and `isComplete` judges
 * the stored values. Submitting only starts the payment; the request itself is sent by `PayDialog`
 * with the details held at that time. When a result comes, the form is emptied and `onApplied`
 * takes over.
 */
import { type FormEvent, useState } from 'react';
import type { BankStatus } from '../../../contract/banking.ts';
import { digits_of } from '../../../contract/digits.ts';
import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { EmailField } from '../../kit/EmailField.tsx';
import { formatMoney } from '../../kit/format.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { isMailAddress } from '../../kit/mail-address.ts';
import { TextField } from '../../kit/TextField.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { NO_PRICE } from '../../paying/price.ts';
import { buying } from '../../paying/purchase.ts';
import { usePayment } from '../../paying/usePayment.ts';
import { BUSY_NOTE } from './bank.tsx';

/**
 * An empty `account_type` means that nobody has chosen yet; the form then falls back on a default.
 */
const EMPTY = {
  account_type: '',
  first_name: '',
  middle_name: '',
  last_name: '',
  pancard: '',
  phone: '',
  email: '',
  pincode: '',
};

type Customer = typeof EMPTY;

/**
 * The middle name may be empty and is not looked at. The account type is not checked either,
 * because the form always supplies one. A first or last name of spaces alone does not count.
 */
const isComplete = ({ first_name, last_name, pancard, phone, email, pincode }: Customer) =>
  Boolean(first_name.trim() && last_name.trim()) &&
  is_pan(pancard) &&
  is_mobile(phone) &&
  isMailAddress(email) &&
  is_pin_code(pincode);

/**
 * Strips before it cuts, so that separators do not use up the ten places: 'abcde-1234f' becomes
 * 'ABCDE1234F'. Cut first, it would lose its last letter.
 */
const asPan = (typed: string) =>
  typed
    .toUpperCase()
    .replace(/[^A-Z\d]/g, '')
    .slice(0, 10);
const asPinCode = (typed: string) => digits_of(typed, 6);

interface Props {
  status: BankStatus;
  /** It is paid for. Without a page when it has ended already. */
  onApplied: (orderId: string, page: string) => void;
}

export function AccountForm({ status: { price, account_types }, onApplied }: Props) {
  const types = Object.entries(account_types).map(([value, label]) => ({ value, label }));
  const [customer, setCustomer] = useState(EMPTY);
  // Worked out at each render: the chosen type, else the first on offer, else '1'. As the state
  // may still be empty, both the choice field and the sent request must use this value in place of
  // `customer.account_type`; each sets it after its spread for that reason.
  const account_type = customer.account_type || (types[0]?.value ?? '1');
  const field = (name: keyof Customer, clean = (typed: string) => typed) => ({
    value: customer[name],
    // Builds on the state before it, so several changes in one go, such as a browser filling in
    // fields, do not overwrite one another.
    onChange: (typed: string) => setCustomer((before) => ({ ...before, [name]: clean(typed) })),
  });
  const payment = usePayment<{ order_id: string; redirect?: string }>({
    thing: 'request',
    failedInForm: true,
    onResult({ order }) {
      // Empties the form for the next customer, the account type included. It happens on a result
      // only, so a failed attempt leaves the typed details in place.
      setCustomer(EMPTY);
      // A missing `redirect` becomes an empty text, by which the page knows that there is no bank
      // page to open.
      onApplied(order.order_id, order.redirect ?? '');
    },
  });
  // A price of '0', an empty one, or text that is no number all give false. The button is then
  // disabled and the line below it shows `NO_PRICE`.
  const priced = Number(price) > 0;
  const ready = priced && isComplete(customer);
  // Taken out for the dialog and the PAN hint. The dialog joins the names and squeezes the spaces:
  // 'Asha', '' and 'Rao' first give two spaces between, then 'Asha Rao'. The PAN hint waits for
  // ten characters, so nobody is corrected while still typing.
  const { first_name, middle_name, last_name, pancard, phone } = customer;
  const name = { maxLength: 60, autoCapitalize: 'words' };

  function submit(event: FormEvent) {
    // Keeps the browser from sending the form and reloading the page, which would lose what was
    // typed.
    event.preventDefault();
    // Tests `ready` again rather than leaning on the disabled button, and `noValidate` has turned
    // off the browser's own checks. So this is where an incomplete form is held back.
    if (ready) payment.start();
  }
  return (
    <>
      <form onSubmit={submit} noValidate autoComplete="off" className="grid grid-cols-1 gap-3">
        <Card title="1. Account">
          {types.length > 1 ? (
            <Choices
              label="Account type"
              options={types}
              columns={2}
              {...field('account_type')}
              value={account_type}
            />
          ) : (
            <p className="font-medium">{types[0]?.label || 'Savings'} account</p>
          )}
        </Card>
        <Card title="2. Customer details">
          <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
            <TextField label="First name" required {...name} {...field('first_name')} />
            <TextField label="Middle name" {...name} {...field('middle_name')} />
            <TextField label="Last name" required {...name} {...field('last_name')} />
            <TextField
              label="PAN"
              placeholder="ABCDE1234F"
              autoCapitalize="characters"
              error={
                pancard.length === 10 && !is_pan(pancard)
                  ? 'A PAN has five letters, four digits and a letter.'
                  : undefined
              }
              {...field('pancard', asPan)}
            />
            <MobileField {...field('phone')} />
            <EmailField {...field('email')} />
            <TextField label="Pin code" inputMode="numeric" {...field('pincode', asPinCode)} />
          </div>
        </Card>
        <Card className="grid grid-cols-1 gap-3">
          <PaymentProblem problem={payment.problem} />
          <FeeLine label="Account opening fee" note="debited from your wallet; returned if it fails">
            {formatMoney(price)}
          </FeeLine>
          <PayButton type="submit" payment={payment} debit={price} disabled={!ready}>
            Continue to e-KYC
          </PayButton>
          <p className="text-center text-faint text-sm">
            {priced
              ? 'You confirm with your PIN, then the customer completes the e-KYC on the bank page.'
              : NO_PRICE}
          </p>
        </Card>
      </form>
      <PayDialog
        payment={payment}
        send={buying('bankacc', 'apply', { ...customer, account_type })}
        title="Confirm account opening"
        amount={price}
        lines={[
          ['Customer', `${first_name} ${middle_name} ${last_name}`.replace(/\s+/g, ' ').trim()],
          ['Mobile', phone],
        ]}
        busyTitle="Contacting the bank"
        busyNote={BUSY_NOTE}
      />
    </>
  );
}
