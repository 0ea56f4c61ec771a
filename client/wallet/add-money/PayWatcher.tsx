/*
 * Follows one payment order and shows how it stands. Waiting asks the service repeatedly and
 * reports the first answer that is not pending; PayWatcher keeps that answer, tells its parent and
 * swaps the card for the result. A failed order is still asked about afterwards, because it can
 * turn into a success. The timing of the questions comes from useAskAgain and pauseAfter.
 */
import { useEffect, useState } from 'react';
import { failedWith } from '../../frame/api.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Button } from '../../kit/Button.tsx';
import { formatCountdown, useNowClock } from '../../kit/clock.ts';
import { formatMoney } from '../../kit/format.ts';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { useAskAgain } from '../../paying/useAskAgain.ts';
import { PaymentState } from './PaymentState.tsx';
import { askOrder, forgetWatch, type OrderStatus, pauseAfter, SLOW_AFTER, type Watch } from './watch.ts';

type Props = { watch: Watch; onEnded: (paid: boolean) => void; onClose: () => void };

const NO_MONEY =
  'No money was added to your wallet. If your bank has debited the amount, it is returned to your account automatically, usually within 3 to 5 working days.';

const OrderLine = ({ id, more = '' }: { id: string; more?: string }) => (
  <p className="wrap-anywhere text-center text-faint text-sm tabular-nums">{`Order ${id}${more}`}</p>
);

const Dots = () => (
  <p aria-hidden className="flex justify-center gap-1.5">
    {[0, 250, 500].map((delay) => (
      <span
        key={delay}
        className="size-2 animate-glow rounded-full bg-wait"
        style={{ animationDelay: `${delay}ms` }}
      />
    ))}
  </p>
);

function Waiting({ watch, onEnd, onClose }: Omit<Props, 'onEnded'> & { onEnd: (end: OrderStatus) => void }) {
  const { orderId, gateway, amount, paid, found } = watch;
  // Date.now is passed as a function, so the start is taken once, on mount. Setting it again
  // brings elapsed back to zero, which ends the slow state and starts a new round of asking.
  const [since, setSince] = useState(Date.now);
  const elapsed = useNowClock(true) - since;
  const slow = elapsed >= SLOW_AFTER;

  // A pending answer changes nothing. Failures other than NOT_FOUND are swallowed, so a lost
  // connection does not end the wait and the next question may succeed.
  async function check() {
    try {
      const status = await askOrder(orderId);
      if (status.state !== 'pending') onEnd(status);
    } catch (failure) {
      // It was kept by somebody who signed in on this device before.
      if (failedWith(failure, 'NOT_FOUND')) onClose();
    }
  }
  // The pause is worked out from the time already waited, read afresh for each question.
  const { asking, askNow } = useAskAgain(since, check, () => pauseAfter(Date.now() - since));

  // The first match wins: slow comes before paid, and paid before found. A member who has paid
  // therefore also gets the slow text once SLOW_AFTER has passed.
  const text = slow
    ? 'The payment has not been confirmed yet. If you have paid, do not pay again: your wallet is credited automatically as soon as the bank confirms.'
    : paid
      ? `You have paid ${formatMoney(amount)}. Your wallet is updated as soon as ${gateway} confirms it: do not pay again.`
      : found
        ? `If you have paid ${formatMoney(amount)}, your wallet is updated as soon as ${gateway || 'the bank'} confirms it: do not pay again. If you have not, start again below.`
        : `Complete the payment on the ${gateway || 'payment'} page${amount && ` (${formatMoney(amount)})`}. This screen updates by itself, there is no need to refresh.`;
  // Elapsed time is cut to full seconds, so 12,700 ms is formatted as 12,000. Once slow, the dots
  // and the counter go, and the button restarts the clock instead of asking once. It uses
  // aria-disabled, which keeps the focus on it while a question is running.
  return (
    <PaymentState
      state="pending"
      title={slow ? 'Still waiting for the bank' : 'Waiting for payment confirmation'}
      text={text}
    >
      {!slow && <Dots />}
      <OrderLine
        id={orderId}
        more={slow ? '' : ` · checking ${formatCountdown(Math.floor(elapsed / 1000) * 1000)}`}
      />
      <div className="grid grid-cols-2 gap-3">
        <Button
          kind="plain"
          aria-disabled={asking}
          onClick={slow ? () => setSince(Date.now()) : askNow}
          className="aria-disabled:text-faint"
        >
          {slow ? 'Check again' : 'Check now'}
        </Button>
        <Button kind="quiet" onClick={onClose}>
          Hide
        </Button>
      </div>
    </PaymentState>
  );
}

const showCard = () => void scrollTo({ top: 0, behavior: scrollBehavior() });

/** Follows one order until the service says how it ended. */
export function PayWatcher({ watch, onEnded, onClose }: Props) {
  const [end, setEnd] = useState<OrderStatus | null>(null);
  useEffect(showCard, []);

  // Can run twice for one order, first with a failure and later with a success, so onEnded has to
  // cope with false followed by true.
  function finish(status: OrderStatus) {
    // A failed order stays remembered, since it may still be paid.
    if (status.state === 'success') forgetWatch(watch);
    setEnd(status);
    showCard();
    onEnded(status.state === 'success');
  }

  // A failed payment can be tried again on the gateway's page, and whoever did so comes back to this card.
  const askAgain = async () => {
    // Only a success replaces the failed card; a pending or repeated failed answer leaves it as it
    // is.
    const status = await askOrder(watch.orderId);
    if (status.state === 'success') finish(status);
  };
  // Active only after a failure. The null pause means no regular questions, just one when somebody
  // comes back.
  useAskAgain(end?.state === 'failed' ? end : null, askAgain, () => null);

  if (!end) return <Waiting watch={watch} onEnd={finish} onClose={onClose} />;
  const paid = end.state === 'success';
  // Ends the reason with a stop before NO_MONEY follows: "Declined" becomes "Declined.", while
  // "Declined!" is left alone. An empty message gets the general wording.
  const why = (end.message || 'The payment failed or was cancelled').replace(/[.!]?$/, (stop) => stop || '.');
  return (
    <PaymentState
      state={end.state}
      title={
        paid ? `${formatMoney(end.amount ?? watch.amount)} added to your wallet` : 'Payment was not completed'
      }
      text={
        paid
          ? `Payment received${watch.gateway && ` via ${watch.gateway}`}${end.fee ? `, less its fee of ${formatMoney(end.fee)}` : ''}. Your wallet is updated.`
          : `${why} ${NO_MONEY}`
      }
    >
      {paid && end.balance && <FeeLine label="Wallet balance now">{formatMoney(end.balance)}</FeeLine>}
      <OrderLine id={watch.orderId} />
      <Button size="large" full onClick={onClose}>
        {paid ? 'Done' : 'Try again'}
      </Button>
    </PaymentState>
  );
}
