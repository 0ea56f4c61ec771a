/*
 * Leads through the application step by step, takes the payment and shows the result. What is
 * typed goes through `changed` into a draft; each submit checks the present step with `problemOf`
 * and then moves on or, on the last step, starts the payment. `PayDialog` does the sending, and a
 * result empties the form and puts `UtiPanResult` in its place. The parent learns through
 * `onResult` whether a result is on the screen. The name for that screen must be taken before the
 * form is emptied.
 */
import { Check } from 'lucide-react';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { applicant_name, type Pan2Status, type Pan2Submitted } from '../../../contract/uti.ts';
import { UTI_PAN_DRAFT } from '../../frame/unfinished.ts';
import { useDraft } from '../../frame/useDraft.ts';
import { useHistorySteps } from '../../frame/useHistorySteps.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { cx } from '../../kit/cx.ts';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { usePayment } from '../../paying/usePayment.ts';
import type { Filling } from './fields.tsx';
import { asSent, changed, EMPTY_FORM, problemOf, STEPS, withSlashes } from './form.ts';
import { AddressStep, ApplicantStep, ParentsStep, ProofsStep } from './steps.tsx';
import { UtiPanResult } from './UtiPanResult.tsx';

/**
 * Leads back but not ahead: later steps are disabled, so they are reached through the check in
 * `goOn`. At `step` 2 the first two show a tick, the third shows the number 3 and is marked as
 * current, and those after it cannot be pressed.
 */
const Stepper = ({ step, goTo }: { step: number; goTo: (step: number) => void }) => (
  <nav aria-label="Steps" className="flex flex-wrap justify-between gap-x-1 text-xs wide:text-sm">
    {STEPS.map((name, at) => (
      <button
        key={name}
        type="button"
        disabled={at > step}
        aria-current={at === step ? 'step' : undefined}
        onClick={() => goTo(at)}
        className={cx('reach flex items-center gap-1 py-1', at === step ? 'font-semibold' : 'text-faint')}
      >
        <span
          aria-hidden
          className={cx(
            'grid size-5.5 place-items-center rounded-full border-2 font-semibold',
            at <= step ? 'border-brand' : 'border-line',
            at < step ? 'bg-brand text-on-brand' : 'bg-card',
          )}
        >
          {at < step ? <Check className="size-3" strokeWidth={3} /> : at + 1}
        </span>
        {name}
      </button>
    ))}
  </nav>
);

export function UtiPanForm({ prices, onResult }: { prices: Pan2Status; onResult: (shown: boolean) => void }) {
  // The three identity numbers are named as exceptions from the draft, so someone who takes up an
  // unfinished application has to type them again.
  const [form, setForm] = useDraft(UTI_PAN_DRAFT, EMPTY_FORM, {
    unkept: ['aadhaar_number', 'ra_aadhaar', 'ra_pan'],
  });
  /** Whose application the result is about. */
  const [applicant, setApplicant] = useState('');
  const [problem, setProblem] = useState('');
  const top = useRef<HTMLFormElement>(null);
  // A message belongs to the step on which it arose, so it is cleared with the step. The form is
  // not mounted while a result is shown, and the effect below returns to step 0 just then; hence
  // the `?.`.
  const [step, goTo] = useHistorySteps(() => {
    setProblem('');
    top.current?.scrollIntoView({ block: 'start' });
  });
  const payment = usePayment<Pan2Submitted>({
    thing: 'application',
    failedInForm: true,
    // The name is read first, since the result is shown with it after the form is empty. The
    // `onResult` called inside is the component's prop and not this method, as a shorthand method
    // does not bind its own name.
    onResult() {
      setApplicant(applicant_name(form));
      setForm(EMPTY_FORM);
      onResult(true);
    },
  });
  // Back leads away from the result, and not through the form.
  const sold = payment.result !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the dialog has gone too
  useEffect(() => void (sold && goTo(0)), [sold]);
  // The card chosen in the form picks the price, which the check, the summary and the dialog all
  // use, so they cannot differ.
  const [card, price] =
    form.app_mode === 'E' ? ['e-PAN', prices.epan_rate] : ['Physical PAN', prices.paper_pan_rate];
  const [name, last] = [applicant_name(form), step === STEPS.length - 1];
  const of: Filling = {
    form,
    change(changes) {
      // Works on the form as it is at the time of the update, so two changes in quick succession
      // do not undo each other.
      setForm((before) => changed(before, changes));
      setProblem('');
    },
  };

  // Serves 'Next' and 'Confirm & pay' alike, and the Enter key with them. The browser's own checks
  // are off through `noValidate`, so `problemOf` is what holds a step back. From step 1 a clean
  // check leads to step 2; on the last step it starts the payment, and the data is sent from the
  // dialog.
  function goOn(event: FormEvent) {
    event.preventDefault();
    const found = problemOf(step, form, price);
    if (found) setProblem(found);
    else if (last) payment.start();
    else goTo(step + 1);
  }

  // The reset removes the result, and with it the screen that hides the form. The form is already
  // empty and at its first step by then; the parent is told so that it shows its head again.
  function beginAnew() {
    payment.reset();
    onResult(false);
  }

  if (payment.result) return <UtiPanResult result={payment.result} name={applicant} onNew={beginAnew} />;
  // The button gets the price as its debit on the last step alone, because 'Next' takes no money.
  // A price that is missing or not above zero is shown as a dash and not as an amount.
  return (
    <>
      <form
        ref={top}
        onSubmit={goOn}
        noValidate
        autoComplete="off"
        className="grid scroll-mt-20 grid-cols-1 gap-3"
      >
        <Stepper step={step} goTo={goTo} />
        {step === 0 && <ApplicantStep of={of} prices={prices} />}
        {step === 1 && <ParentsStep of={of} />}
        {step === 2 && <AddressStep of={of} />}
        {last && <ProofsStep of={of} />}
        {last && (
          <Card className="grid grid-cols-1 gap-2">
            <Facts
              rows={[
                ['Applicant', name || '—'],
                ['Card', card],
                ['Date of birth', withSlashes(form.dob) || '—'],
              ]}
            />
            <FeeLine label="Amount to pay" note="from your wallet">
              {Number(price) > 0 ? formatMoney(price) : '—'}
            </FeeLine>
          </Card>
        )}
        <ErrorBox msg={problem} />
        <PaymentProblem problem={payment.problem} />
        <div className="flex items-end gap-2">
          {step > 0 && (
            <Button kind="plain" size="large" onClick={() => goTo(step - 1)}>
              Back
            </Button>
          )}
          <div className="min-w-0 flex-1">
            <PayButton type="submit" payment={payment} debit={last ? price : undefined}>
              {last ? 'Confirm & pay' : 'Next'}
            </PayButton>
          </div>
        </div>
        <p className="text-center text-faint text-sm">
          The amount is returned to your wallet at once if the application fails. The same Aadhaar can be
          applied only once in 30 minutes.
        </p>
      </form>
      <PayDialog
        payment={payment}
        send={buying('utipan', 'submit', asSent(form))}
        soldIn={{ module: 'utipan', search: name }}
        title="Confirm PAN 2.0 application"
        amount={price}
        lines={[
          ['Applicant', name],
          ['Card', card],
        ]}
        busyTitle="Sending the application"
        busyNote="This can take up to a minute. Please do not close or press back."
      />
    </>
  );
}
