/*
 * Takes the details for an e-KYC PAN application, has the fee paid, and passes on the page where
 * the customer continues. The fields live in a draft, and one helper connects each input to its
 * part of it. A paid order and an unfinished one picked from the list leave by the same way, which
 * empties the draft and then tells the parent. Submitting starts the payment; the order is placed
 * by the function given to PayDialog.
 */
import type { FormEvent } from 'react';
import { is_mobile } from '../../../contract/numbers.ts';
import { APPLICATION_TYPES, type NsdlRate } from '../../../contract/pan.ts';
import { NSDL_DRAFT } from '../../frame/unfinished.ts';
import { useDraft } from '../../frame/useDraft.ts';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { todayIso } from '../../kit/dates.ts';
import { EmailField } from '../../kit/EmailField.tsx';
import { formatMoney } from '../../kit/format.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { isMailAddress } from '../../kit/mail-address.ts';
import { TextField } from '../../kit/TextField.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { Unfinished } from '../../paying/Unfinished.tsx';
import { usePayment } from '../../paying/usePayment.ts';
import { NsdlRowActions } from './nsdlActions.tsx';

/**
 * Both the start of a new draft and what the form returns to after payment. Mode, type and gender
 * begin with a choice made, so isComplete does not test them.
 */
const EMPTY = {
  application_mode: 'EKYC',
  application_type: 'new_pan',
  first_name: '',
  middle_name: '',
  last_name: '',
  dob: '',
  gender: 'Male',
  mobile: '',
  email: '',
};

type Form = typeof EMPTY;

/**
 * The middle name may stay empty. Names are trimmed first, so a name of spaces alone does not
 * pass.
 */
const isComplete = ({ first_name, last_name, dob, mobile, email }: Form) =>
  Boolean(first_name.trim() && last_name.trim() && dob) && is_mobile(mobile) && isMailAddress(email);

/**
 * Empty parts are dropped before joining: 'Asha', '' and 'Rao' give 'Asha Rao' with a single
 * space.
 */
const nameOf = ({ first_name, middle_name, last_name }: Form) =>
  [first_name, middle_name, last_name]
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ');

/**
 * Built from the contract's list, so a type added there appears as a choice here too.
 */
const TYPES = Object.entries(APPLICATION_TYPES).map(([value, label]) => ({ value, label }));
const GENDERS = ['Male', 'Female', 'Transgender'].map((value) => ({ value, label: value }));

interface Props {
  /**
   * The fee and the modes on offer; NsdlPan renders this form when the rate says the service is
   * activated.
   */
  rate: NsdlRate;
  /** It is paid for. Without a page when it has ended already. */
  onApplied: (page: string | undefined) => void;
}

export function ApplicationForm({ rate: { price, application_modes }, onApplied }: Props) {
  const [form, setForm] = useDraft(NSDL_DRAFT, EMPTY);
  // Gives the value and onChange that are spread into an input. The name must be a key of the
  // form, so a misspelt field fails at compile time.
  const field = (name: keyof Form) => ({
    value: form[name],
    // Works from the latest state, so that filling several fields at once loses none of them.
    onChange: (value: string) => setForm((before) => ({ ...before, [name]: value })),
  });
  // An order without a redirect is still a paid one: goOn then runs with undefined, and the parent
  // opens no page.
  const payment = usePayment<{ redirect?: string }>({
    thing: 'application',
    failedInForm: true,
    onResult: ({ order }) => goOn(order.redirect),
  });
  // Also given to the rows of Unfinished, so continuing an earlier application clears the details
  // typed for it here.
  function goOn(page: string | undefined) {
    // Who comes back to a filled form might pay for it again.
    setForm(EMPTY);
    // Comes after the emptying, because NsdlPan answers by changing the address, which gives Visit
    // a new key and takes this form off the screen.
    onApplied(page);
  }
  // The key is shown in bold, so the same word is cut from the front of the label: 'EKYC - With
  // Aadhaar' leaves 'With Aadhaar' as the note. A label without a first word and ' - ' stays
  // whole.
  const modes = Object.entries(application_modes).map(([value, label]) => ({
    value,
    label: <b className="font-semibold">{value}</b>,
    note: label.replace(/^\S+ - /, ''),
  }));

  function submit(event: FormEvent) {
    event.preventDefault();
    // The form has noValidate, so the browser checks nothing and this test, shared with the
    // button, decides whether a payment may start.
    if (isComplete(form)) payment.start();
  }
  return (
    <>
      <form onSubmit={submit} noValidate autoComplete="off" className="grid grid-cols-1 gap-3">
        <Card title="1. Application">
          <div className="grid grid-cols-1 gap-3">
            <Choices label="Mode" options={modes} columns={2} {...field('application_mode')} />
            <Choices label="Type" options={TYPES} columns={2} {...field('application_type')} />
          </div>
        </Card>
        <Card title="2. Applicant details">
          <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
            <TextField
              label="First name"
              required
              maxLength={75}
              autoCapitalize="words"
              {...field('first_name')}
            />
            <TextField label="Middle name" maxLength={75} autoCapitalize="words" {...field('middle_name')} />
            <TextField
              label="Last name"
              required
              maxLength={75}
              autoCapitalize="words"
              {...field('last_name')}
            />
            <DateField label="Date of birth" max={todayIso()} {...field('dob')} />
            <div className="wide:col-span-2 [&_label]:px-2.5">
              <Choices label="Gender" options={GENDERS} columns={3} {...field('gender')} />
            </div>
          </div>
        </Card>
        <Card title="3. Contact">
          <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
            <MobileField {...field('mobile')} />
            <EmailField {...field('email')} />
            <Unfinished
              // Where no answer came, the order may have been made.
              key={payment.problem?.money}
              mobile={form.mobile}
              history={['pan', 'nsdl_history', 'mobile']}
            >
              {(row) => <NsdlRowActions row={row} onOpen={goOn} />}
            </Unfinished>
          </div>
        </Card>
        <Card className="grid grid-cols-1 gap-3">
          <PaymentProblem problem={payment.problem} />
          <FeeLine label="Application fee" note="debited from your wallet">
            {formatMoney(price)}
          </FeeLine>
          <PayButton type="submit" payment={payment} debit={price} disabled={!isComplete(form)}>
            Continue to e-KYC
          </PayButton>
          <p className="text-center text-faint text-sm">
            You will confirm with your PIN, then the Protean e-KYC page opens. Complete it there and you
            return here.
          </p>
        </Card>
      </form>
      <PayDialog
        payment={payment}
        send={buying('pan', 'nsdl_apply', form)}
        title="Confirm NSDL PAN application"
        amount={price}
        lines={[
          ['Applicant', nameOf(form)],
          ['Mode', form.application_mode],
        ]}
        busyTitle="Contacting Protean"
        busyNote="This can take up to 30 seconds. Please do not close or press back."
      />
    </>
  );
}
