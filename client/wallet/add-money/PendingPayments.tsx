/*
 * Lists top-ups that are still open, so that a member can check on one instead of paying again.
 * Checking itself happens elsewhere: a click only hands the order to onCheck.
 */
import type { OpenTopUp } from '../../../contract/top-ups.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { dateText } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { type Watch, watchOf } from './watch.ts';

type Props = { orders: OpenTopUp[]; onCheck: (order: Omit<Watch, 't'>) => void };

export function PendingPayments({ orders, onCheck }: Props) {
  // With nothing open the whole card is left out, title included.
  if (orders.length === 0) return null;
  return (
    <Card title="Pending payments">
      <ul className="-my-2 divide-y divide-line">
        {orders.map((order) => {
          // The order is turned into the shape the watcher works with. That same object supplies
          // the name and id shown and is what onCheck receives; amount and date are read from the
          // order.
          const watch = watchOf(order);
          return (
            <li key={watch.orderId} className="grid grid-cols-[1fr_auto] items-center gap-x-3 gap-y-1 py-2.5">
              <b className="font-medium">{watch.gateway || 'Payment'}</b>
              <MoneyText value={order.amount} className="text-right" />
              <p className="wrap-anywhere text-faint text-sm tabular-nums">
                {dateText(order.date_time)} · {watch.orderId}
              </p>
              <Button kind="plain" size="small" onClick={() => onCheck(watch)}>
                Check status
              </Button>
            </li>
          );
        })}
      </ul>
    </Card>
  );
}
