/*
 * Collects a customer's name, Aadhaar number and date of birth, has the search paid for, and then
 * shows the outcome in place of the form. Submitting starts the payment, and the purchase itself
 * is made by the function given to PayDialog. The form's state stays here while the result is
 * shown, so the details can be used again afterwards. The payment belongs to the parent and is
 * reset from here to return to the form.
 */
import { type FormEvent, useState } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import type { PanSearched } from '../../../contract/pan.ts';
import { Card } from '../../kit/Card.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { todayIso } from '../../kit/dates.ts';
import { TextField } from '../../kit/TextField.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { HowItWorks, type HowStep } from '../../paying/HowItWorks.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { NO_PRICE, priceWords } from '../../paying/price.ts';
import { buying, explainRepeat } from '../../paying/purchase.ts';
import type { Payment } from '../../paying/usePayment.ts';
import { SearchResult } from './SearchResult.tsx';

const STEPS: HowStep[] = [
  ['Enter the details', 'Name and date of birth as on Aadhaar, and the 12 digit number'],
  ['Confirm with your PIN', 'The fee is debited only when you confirm'],
  ['Get the PAN', 'Shown at once, or in History if it takes a little longer'],
];

/**
 * Handed to explainRepeat in the catch of the purchase, for a search that was made already.
 */
const REPEATED = 'This Aadhaar was searched a few minutes ago. If it was you, History shows what was found.';

const EMPTY = { name: '', uid: '', dob: '' };

/** One search after the other: the customer's details, then what came of them. */
export function SearchForm({ price, payment }: { price: string; payment: Payment<PanSearched> }) {
  const [form, setForm] = useState(EMPTY);
  // Merges one field into the latest state, so that two quick changes do not undo each other.
  const change = (part: Partial<typeof EMPTY>) => setForm((before) => ({ ...before, ...part }));
  // The uid is kept without spaces and grouped for display: '12345678' is shown as '1234 5678'.
  // The grouping needs a digit after the four, so '1234' gets no space at its end.
  const { name, uid, dob } = form;
  // An empty price gives 0 and an unreadable one NaN; neither is above 0, so nothing can be bought
  // without a price.
  const priced = Number(price) > 0;
  const complete = priced && name.trim().length >= 3 && uid.length === 12 && dob !== '';
  // Used by the confirm dialog and the result alike. Only the last four digits are shown:
  // '111122223333' becomes 'XXXX XXXX 3333'.
  const person: [string, string][] = [
    ['Name', name.trim()],
    ['Aadhaar', `XXXX XXXX ${uid.slice(-4)}`],
  ];

  const { result } = payment;
  if (result) {
    const next = () => {
      // The details go when result.held is set; otherwise they stay in the form for another
      // attempt.
      if (result.held) setForm(EMPTY);
      payment.reset();
    };
    return <SearchResult result={result} facts={person} onNext={next} />;
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    // Checked here as well as on the button, so that a submit that comes some other way starts no
    // payment for half-filled details.
    if (complete) payment.start();
  }
  return (
    <div className="grid grid-cols-1 gap-3">
      <Card>
        <form onSubmit={submit} autoComplete="off" className="grid grid-cols-1 gap-3">
          <TextField
            label="Name as per Aadhaar"
            required
            maxLength={100}
            autoCapitalize="words"
            value={name}
            onChange={(name) => change({ name })}
          />
          <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
            <TextField
              label="Aadhaar number"
              inputMode="numeric"
              placeholder="0000 0000 0000"
              value={uid.replace(/\d{4}(?=\d)/g, '$& ')}
              onChange={(typed) => change({ uid: digits_of(typed, 12) })}
              hint={
                <span className={uid.length === 12 ? 'font-semibold text-ok' : ''}>
                  {uid.length}/12 digits
                </span>
              }
            />
            <DateField
              label="Date of birth"
              max={todayIso()}
              value={dob}
              onChange={(dob) => change({ dob })}
            />
          </div>
          <PaymentProblem problem={payment.problem} />
          <FeeLine label="Search fee" note="debited from your wallet">
            {priceWords(price)}
          </FeeLine>
          <PayButton type="submit" payment={payment} debit={price} disabled={!complete}>
            Find PAN
          </PayButton>
          <p className="text-center text-faint text-sm">
            {priced
              ? 'You will confirm with your PIN or fingerprint. If no PAN is found, the fee is returned.'
              : NO_PRICE}
          </p>
        </form>
      </Card>
      <Card>
        <HowItWorks steps={STEPS} />
      </Card>
      <PayDialog
        payment={payment}
        send={(confirmed) => buying('pan', 'find_pan', form)(confirmed).catch(explainRepeat(REPEATED))}
        soldIn={{
          module: 'pan',
          action: 'find_pan_history',
          // Compares the last four digits, which works for a full number and for one with its
          // front masked. With '3333' typed last, 'XXXX XXXX 3333' fits. Another customer's number
          // may end alike, so a match is a candidate and no proof.
          mayBe: (row) => String(row.uid).endsWith(uid.slice(-4)),
          // History calls the number pan, while SearchResult reads pan_no. Without this a PAN
          // found through History would be shown as still being searched.
          order: (row) => ({ ...row, pan_no: row.pan }),
        }}
        title="Confirm Find PAN"
        amount={price}
        lines={person}
        busyTitle="Searching for the PAN"
        busyNote="This can take up to 30 seconds. Please do not close or press back."
      />
    </div>
  );
}
