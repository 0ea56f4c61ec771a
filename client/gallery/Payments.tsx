/*
 * Renders sample data through the payment components, so that their states can be looked at
 * without a real payment. Rehearsal runs one payment from button to result: the chosen chip names
 * an entry of ANSWERS, answering turns it into the send function for PayDialog, and the object
 * from usePayment links the problem line, the button and the dialog. Payments puts that rehearsal
 * above two fixed displays, which feed RESULTS, PROBLEMS and literal quotes straight into the
 * components. The amounts and names are constants, so nothing is computed here.
 */
import { useState } from 'react';
import type { ApiAnswer, ClientErrorCode } from '../../contract/answer.ts';
import { ApiError } from '../frame/api.ts';
import { pause } from '../frame/pause.ts';
import { Card } from '../kit/Card.tsx';
import { Chip, Chips } from '../kit/Chips.tsx';
import { ActivationCard } from '../paying/ActivationCard.tsx';
import { FeeLine } from '../paying/FeeLine.tsx';
import { PayButton } from '../paying/PayButton.tsx';
import { PayDialog } from '../paying/PayDialog.tsx';
import { PaymentProblem } from '../paying/PaymentProblem.tsx';
import type { Paid, Problem, Send } from '../paying/purchase.ts';
import { QuoteLine } from '../paying/QuoteLine.tsx';
import { ResultCard, type ResultWords } from '../paying/ResultCard.tsx';
import { usePayment } from '../paying/usePayment.ts';
import { Shown } from './Shown.tsx';

const accepted = (state: string): ApiAnswer => ({ status: true, message: 'Accepted.', results: { state } });
/**
 * Builds the error but doesn't throw it; answering does that later. Without a state the last
 * argument is undefined, so 'Wrong PIN' carries no results, while 'Held' carries { state:
 * 'pending' } beside its message.
 */
const refused = (message: string, code?: ClientErrorCode, state?: string) =>
  new ApiError(message, code, 200, state && { state });

/** What the service could answer. */
const ANSWERS = {
  Success: accepted('success'),
  Pending: accepted('pending'),
  Failed: refused('The biller refused it.', undefined, 'failed'),
  Held: refused('The provider did not answer in time.', undefined, 'pending'),
  Refused: refused('Wallet Insufficient Balance!', 'LOW_BALANCE'),
  'Wrong PIN': refused('Wrong Transaction PIN!', 'BAD_PIN'),
  'No answer': refused('Network error.', 'NETWORK'),
};

/**
 * Makes a send function that ignores whatever it is called with and gives the same prepared answer
 * at each try. The ApiError instances in ANSWERS are built once and thrown again on repeated
 * tries, so a receiver must not alter them.
 */
const answering =
  (answer: ApiAnswer | ApiError): Send =>
  async () => {
    // The wait comes before both outcomes, so a refusal takes as long as a success and the busy
    // state can be seen.
    await pause(1_200);
    // Throwing inside the async function rejects its promise, which is how a refusal differs from
    // an accepted answer for the caller.
    if (answer instanceof ApiError) throw answer;
    return answer;
  };

const WORDS: ResultWords = {
  success: ['Bill paid'],
  pending: ['Payment processing', 'The biller is processing the payment.'],
  failed: ['Payment failed'],
};

/**
 * Two entries share the state 'pending' and differ by held and message, so the state can't serve
 * as a key; the list below is keyed by position, which is stable because the array is constant.
 */
const RESULTS: Omit<Paid, 'order'>[] = [
  { state: 'success', message: '' },
  { state: 'pending', message: '' },
  { state: 'pending', message: ANSWERS.Held.message, held: true },
  { state: 'failed', message: ANSWERS.Failed.message, returned: true },
];

/**
 * Each money value occurs once, since the list in Payments uses it as the React key. A second
 * problem with the same value would need another key.
 */
const PROBLEMS: Problem[] = [
  { money: 'untouched', message: ANSWERS.Refused.message, code: 'LOW_BALANCE' },
  { money: 'returned', message: 'Failed! No PAN is linked to this Aadhaar.' },
  { money: 'unknown', message: 'No clear answer came, so the payment may have gone through.' },
];

/**
 * Serves the rehearsal and the fixed results alike. The order is left out of the result type
 * because the order ID shown is a constant in facts.
 */
const BillResult = ({ result, onNext }: { result: Omit<Paid, 'order'>; onNext: () => void }) => (
  <ResultCard
    still
    result={result}
    words={WORDS}
    amount="1250"
    about="City Power · Asha Verma"
    facts={[['Order ID', '250105150405A1B2C3']]}
    next={{ label: 'Pay another bill', onClick: onNext }}
    receipt={{ title: 'Bill payment', rows: [['Biller', 'City Power']] }}
  />
);

/** A whole payment, against an answer of one's choice. */
function Rehearsal() {
  const [answer, setAnswer] = useState<keyof typeof ANSWERS>('Success');
  const payment = usePayment();
  // Must stay below both hooks, as React needs them called in the same order at each render. The
  // chosen answer lives in this component, not in the form, so it is still selected when the form
  // returns after a reset.
  if (payment.result) return <BillResult result={payment.result} onNext={payment.reset} />;
  return (
    <Card title="Any PIN will do" className="grid max-w-[560px] grid-cols-1 gap-3">
      <Chips label="The service answers">
        {(Object.keys(ANSWERS) as (typeof answer)[]).map((name) => (
          <Chip key={name} selected={name === answer} onClick={() => setAnswer(name)}>
            {name}
          </Chip>
        ))}
      </Chips>
      <PaymentProblem problem={payment.problem} />
      <PayButton payment={payment} debit={undefined}>
        Pay ₹1,250.00
      </PayButton>
      <PayDialog
        payment={payment}
        send={answering(ANSWERS[answer])}
        title="Confirm bill payment"
        amount="1250"
        debit="1246.25"
        lines={[['Biller', 'City Power']]}
      />
    </Card>
  );
}

const wallet = (balance: string) => ({ balance, start() {} });

/** A payment in every state. */
export function Payments() {
  // Shown renders its children three times, once for narrow screens and once for each theme, so
  // anything with state inside it, such as ActivationCard, holds separate state in each copy.
  // Rehearsal stands outside Shown and therefore exists once.
  return (
    <>
      <section aria-label="A payment" className="grid grid-cols-1 gap-2">
        <h2 className="font-semibold text-xl">A payment</h2>
        <Rehearsal />
      </section>
      <Shown title="Before the PIN">
        <QuoteLine quote={{ pay: '296.01', commission: '2.99' }} />
        <PayButton payment={wallet('500')} debit="296.01">
          Confirm &amp; pay ₹296.01
        </PayButton>
        <QuoteLine quote={{ pay: '1015', charge: '15' }} />
        <PayButton payment={wallet('500')} debit="1015">
          Confirm &amp; pay ₹1,015.00
        </PayButton>
        <FeeLine label="Search fee" note="debited from your wallet">
          ₹25.00
        </FeeLine>
        {PROBLEMS.map((problem) => (
          <PaymentProblem key={problem.money} problem={problem} still />
        ))}
        <ActivationCard
          title="Activate PAN 2.0"
          text="One-time activation. After this you can submit unlimited applications."
          steps={[
            ['Fill the form', 'Four short steps'],
            ['Confirm with PIN', 'The price of your plan is taken from the wallet'],
          ]}
          fee="199"
          pin={{ title: 'Activate PAN 2.0', lines: [['Service', 'PAN 2.0']] }}
          send={answering(ANSWERS.Success)}
          onDone={() => {}}
        />
      </Shown>
      <Shown title="Results">
        {RESULTS.map((result, at) => (
          <BillResult key={at} result={result} onNext={() => {}} />
        ))}
      </Shown>
    </>
  );
}
