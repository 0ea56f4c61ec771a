/*
 * Shows a gift card order and keeps asking for it until it has failed or its cards are there. It
 * starts from the order it is given, then replaces its own copy with each answer, and everything
 * on the card is drawn from that copy. The timer and the "Check now" button share one function, so
 * both go through the same busy and error state.
 */
import { useEffect, useState } from 'react';
import type { GiftOrderView } from '../../../contract/gifts.ts';
import { callApi } from '../../frame/api.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ResultCard } from '../../paying/ResultCard.tsx';
import { BrandArt } from '../BrandArt.tsx';
import { GiftCardCodes } from './GiftCardCodes.tsx';
import { giftReceipt } from './giftReceipt.ts';

/**
 * Exported because the order list opens an order with the same question.
 */
export const askOrder = (order_id: string) =>
  callApi<GiftOrderView>('gift', 'order', { order_id, _quiet: true });

/**
 * Milliseconds between two questions, so 25 seconds.
 */
const ASK_EVERY = 25_000;

/** One order with its cards. While it is pending it looks for them by itself. */
export function GiftOrderCard({
  order: given,
  onDone,
  done = 'Done',
}: {
  order: GiftOrderView;
  onDone: () => void;
  done?: string;
}) {
  // The prop is only the starting value: a different order passed later is ignored unless the card
  // is mounted anew, for which the list gives it a key.
  const [order, setOrder] = useState(given);
  const { err, busy, run } = useAction();
  const { order_id, status, brand, cards, note } = order;
  // A success without cards still counts as unfinished, because the customer has nothing to use
  // yet. An empty list of cards does end the waiting, since only a missing one is tested.
  const incomplete = status === 'pending' || (status === 'success' && !cards);
  const check = () => run(() => askOrder(order_id).then(setOrder));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the question is always the same
  useEffect(() => {
    if (!incomplete) return;
    // Asks at once, as the first tick of the timer comes only after the full interval.
    void check();
    const timer = setInterval(check, ASK_EVERY);
    // Runs when the order becomes complete and when the card leaves the page, so no timer goes on
    // asking. An answer that is still pending leaves the timer as it is.
    return () => clearInterval(timer);
  }, [incomplete]);

  // Becomes false for a failed order or a commission of zero, so no amount is made for it. Number
  // is needed because the text "0.00" would count as true by itself.
  const commission = Number(order.commission) > 0 && status !== 'failed' && (
    <>
      {formatMoney(order.commission)}
      <span className="block font-normal text-sm text-soft">{order.discount_pct}% off the card value</span>
    </>
  );
  return (
    <ResultCard
      result={{ state: status, message: note }}
      words={{
        success: ['Gift card ready', note],
        pending: ['Order accepted', note],
        failed: ['Gift card not issued'],
      }}
      about={
        <>
          <span className="my-1 flex items-center justify-center gap-2 font-semibold text-ink">
            <BrandArt title={brand} mark={order.logo} className="size-8 rounded-small" />
            {brand}
            <StatusPill s={status} />
          </span>
          {order.qty} × gift card · value {formatMoney(order.face)} · paid {formatMoney(order.paid)}
        </>
      }
      facts={[
        ['Order', order_id],
        ['Your commission', commission],
        ['Service charge', Number(order.charge) > 0 && status !== 'failed' && formatMoney(order.charge)],
      ]}
      next={{ label: done, onClick: onDone, plain: incomplete }}
      receipt={cards?.length ? giftReceipt(order) : undefined}
    >
      <GiftCardCodes title={brand} cards={cards ?? []} />
      {incomplete && (
        <Button kind="plain" busy={busy} onClick={check}>
          Check now
        </Button>
      )}
      <ErrorBox msg={err} />
    </ResultCard>
  );
}
