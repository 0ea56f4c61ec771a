/*
 * Takes the form from its last field to the payment, for a new application as well as for a
 * correction. The draft decides which: with edit set, the hold fee applies and the existing order
 * is sent again; otherwise the price of the tab applies and a new order is submitted. A press
 * either leads to the first missing field or starts the payment, and PayDialog then sends what was
 * gathered from the draft.
 */
import type { PaamStatus } from '../../../../contract/pan-offline.ts';
import { Card } from '../../../kit/Card.tsx';
import { formatMoney } from '../../../kit/format.ts';
import { FeeLine } from '../../../paying/FeeLine.tsx';
import { PayButton } from '../../../paying/PayButton.tsx';
import { PayDialog } from '../../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../../paying/PaymentProblem.tsx';
import { NO_PRICE } from '../../../paying/price.ts';
import { buying } from '../../../paying/purchase.ts';
import type { Payment } from '../../../paying/usePayment.ts';
import { firstOf, goToField, type Missing } from './checklist.ts';
import type { Draft } from './draft.ts';
import { visibleForm } from './fields.ts';
import { MissingFields } from './Readiness.tsx';

interface Props {
  draft: Draft;
  status: PaamStatus;
  payment: Payment;
  missing: Missing[];
  /** He has pressed the button before. */
  tried: boolean;
  onTry: () => void;
  /** A file is being prepared. */
  waiting: boolean;
}

/** The foot of the form: the price, the button and the PIN. */
export function Checkout({
  draft: { f, files, tab, edit },
  status,
  payment,
  missing,
  tried,
  onTry,
  waiting,
}: Props) {
  // With edit set the tab does not matter for the price; without it the tab 'csf' reads
  // status.price_csf. A price that is missing or not a number fails the test for more than 0
  // below, which disables the button for a new application.
  const price = edit ? status.hold_fee : status[`price_${tab}`];
  // A correction may be free; an application never is.
  const priced = Boolean(edit) || Number(price) > 0;
  // The files are spread last, so a file would win over a form field of the same name.
  const sent = { ...visibleForm(f, tab === 'csf'), ...files };

  // onTry comes first, so that the fields turn red in the same step as the jump to the first gap.
  // The payment is not started while anything is missing.
  function proceed() {
    onTry();
    if (missing[0]) goToField(missing[0].name);
    else payment.start();
  }

  // A missing price is told before missing fields, for filling them would not enable the button.
  // Before the first try the gaps are named here; after it the red marks and the list above show
  // them.
  function advice() {
    if (!priced) return NO_PRICE;
    if (missing.length === 0) return 'You confirm with your PIN. Nothing else is needed after it succeeds.';
    return tried
      ? 'The fields marked in red must be filled before you can continue.'
      : `Still needed: ${firstOf(missing, 4)}`;
  }

  // One price goes to the fee line, the button and the dialog, so the sum beside the PIN is the
  // sum that the form showed.
  return (
    <Card className="grid grid-cols-1 gap-3">
      {tried && missing.length > 0 && <MissingFields missing={missing} />}
      <PaymentProblem still problem={payment.problem} />
      <FeeLine
        label={tab === 'csf' || edit ? 'Correction fee' : 'Application fee'}
        note={
          edit
            ? 'debited when you send; returned if it is not accepted'
            : 'debited from your wallet; returned if it fails'
        }
      >
        {formatMoney(price)}
      </FeeLine>
      <PayButton payment={payment} debit={price} disabled={!priced} busy={waiting} onClick={proceed}>
        {edit ? 'Send correction' : 'Continue'}
      </PayButton>
      <p className="text-center text-sm text-soft">{advice()}</p>
      <PayDialog
        payment={payment}
        send={
          edit
            ? buying('paampan', 'edit', { ...sent, order_id: edit.order_id })
            : buying('paampan', 'submit', { ...sent, kind: tab })
        }
        soldIn={edit ? undefined : { module: 'paampan', search: f.mobile }}
        title={
          edit ? 'Confirm correction' : `Confirm NSDL Offline ${tab === 'csf' ? 'correction' : 'application'}`
        }
        amount={price}
        lines={[
          ['Applicant', [f.first_name, f.middle_name, f.last_name].filter(Boolean).join(' ')],
          ['Mobile', f.mobile ?? ''],
        ]}
        busyTitle="Sending your application"
        busyNote="This can take up to a minute. Please do not close or press back."
      />
    </Card>
  );
}
