/*
 * Shows the stored gateway payment and its latest status as one banner. The stored record and the
 * repeated questions to the service belong to useIntent; what is kept here is whether the cancel
 * dialog is open and how the return to the checkout is going. Title, colour, words and buttons
 * follow from the status, and a status that has not arrived yet counts as awaiting. Closing the
 * banner runs through dismiss, which also hands over a finished recharge that was held back.
 */
import { CircleCheck, CircleX, Clock, RotateCw } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { IntentState, IntentStatus } from '../../../contract/recharge.ts';
import { callApi } from '../../frame/api.ts';
import { CLASS } from '../../frame/classes.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { formatCountdown } from '../../kit/clock.ts';
import { cx } from '../../kit/cx.ts';
import { FieldNote } from '../../kit/Field.tsx';
import { formatMoney } from '../../kit/format.ts';
import { useAction } from '../../kit/useAction.ts';
import { openCheckout } from './intent.ts';
import { isWaiting, type OnRecharged, useIntent } from './useIntent.ts';

const TITLES: Record<IntentState, string> = {
  awaiting: 'Waiting for payment confirmation',
  running: 'Waiting for payment confirmation',
  done: 'Recharge started',
  pay_failed: 'Payment was not completed',
  expired: 'Recharge cancelled',
  short: 'Recharge not done',
  failed: 'Recharge not done',
};

/**
 * Used once the waiting is over. The brackets matter: an empty message is first replaced by the
 * general sentence, and only then does pay_failed add that no money was taken. A done status stays
 * on the banner when useIntent held the result back, so its words point to the OK button.
 */
const endWords = ({ state, number, message }: IntentStatus) =>
  state === 'done'
    ? `Tap OK to see how the recharge of ${number} went.`
    : (message || 'The payment failed or was cancelled.') +
      (state === 'pay_failed' ? ' No money was taken from your wallet and no recharge was done.' : '');

/** Stands above the form while a recharge waits for its payment, and says why when none came of it. */
export function PaymentWaitBanner({ onRecharged }: { onRecharged: OnRecharged }) {
  // The hooks stand before the early return because React needs them in the same order on each
  // render, with or without an intent.
  const { intent, status, asking, askNow, dismiss } = useIntent(onRecharged);
  const [cancelling, setCancelling] = useState(false);
  const paying = useAction();
  const box = useRef<HTMLDivElement>(null);
  // Depends on the identity of the intent object. Answers from the service put the same object
  // back into the state, so they do not scroll the page again. INTENT_STARTED reads a new object
  // from storage, which closes a dialog opened for the earlier payment and brings the banner into
  // view.
  useEffect(() => {
    setCancelling(false);
    if (intent) box.current?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
  }, [intent]);
  if (!intent) return null;

  // Before the first answer these defaults offer cancelling but no way back to the checkout, as
  // there is no order to open yet. Zero seconds hide the countdown, while its line keeps its
  // height.
  const { state = 'awaiting', seconds_left = 0, checkout } = status ?? {};
  const waits = isWaiting(status);
  // The states expired, short and failed share the clock with the waiting ones; only the pulse
  // tells them apart. The capital letter is needed, since JSX reads a lowercase tag as an HTML
  // element.
  const Mark = state === 'pay_failed' ? CircleX : state === 'done' ? CircleCheck : Clock;
  // The intent is forgotten only after the service has accepted the cancelling. If the call fails,
  // the rejection goes back to the dialog and the banner stays.
  const cancel = () =>
    callApi('recharge', 'pay_cancel', { intent_id: intent.id, _quiet: true }).then(dismiss);
  // Hide does not cancel anything: it drops the phone's record, and the payment stays open at the
  // service. The dialog checks the state again, so it disappears if an answer reports running
  // while it is open.
  return (
    <div
      ref={box}
      className={cx(
        'grid max-w-[720px] animate-rise grid-cols-[auto_1fr] gap-x-3 gap-y-2 rounded-card p-4',
        state === 'pay_failed' ? 'bg-bad-tint' : 'bg-wait-tint',
        waits && CLASS.paymentWatch,
      )}
    >
      <Mark
        aria-hidden
        className={cx(
          'size-6',
          state === 'pay_failed' ? 'text-bad' : 'text-wait',
          waits && 'motion-safe:animate-pulse',
        )}
      />
      <div className="text-dense">
        <div role="status">
          <h2 className="font-semibold text-lg">{TITLES[state]}</h2>
          {status && !waits ? (
            <p>{endWords(status)}</p>
          ) : (
            <p>
              Complete the payment of {formatMoney(intent.pay)}. The recharge of <b>{intent.number}</b> starts
              by itself as soon as the payment is confirmed. Do not pay again.
            </p>
          )}
        </div>
        {waits && (
          <p className="mt-1 min-h-5 font-medium tabular-nums">
            {seconds_left > 0 && `Time left to pay ${formatCountdown(seconds_left * 1_000)}`}
          </p>
        )}
        <FieldNote error={paying.err} />
      </div>
      <div className="col-span-2 flex flex-wrap gap-2 wide:col-start-2">
        {checkout && (
          <Button
            size="small"
            busy={paying.busy}
            onClick={() => paying.run(() => openCheckout(checkout).then(askNow))}
          >
            Back to the payment
          </Button>
        )}
        <Button kind="plain" size="small" onClick={dismiss}>
          {waits ? 'Hide' : 'OK'}
        </Button>
        {waits && (
          <Button kind="plain" size="small" icon={RotateCw} busy={asking} onClick={askNow}>
            Check now
          </Button>
        )}
        {/* One that runs can no longer be stopped. */}
        {state === 'awaiting' && (
          <Button kind="danger" size="small" onClick={() => setCancelling(true)}>
            Cancel payment
          </Button>
        )}
      </div>
      {cancelling && state === 'awaiting' && (
        <ConfirmDialog
          title="Cancel payment"
          action="Cancel the recharge"
          leave="Keep the recharge"
          danger
          onConfirm={cancel}
          onClose={() => setCancelling(false)}
        >
          Cancel this recharge? If you already paid, the money will be added to your wallet but the recharge
          will not be done.
        </ConfirmDialog>
      )}
    </div>
  );
}
