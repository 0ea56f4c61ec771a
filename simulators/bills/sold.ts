// What MobiKwik and TezExchange remember of an order, and how the page shows it.

import { button, buttons, live, safe, time } from '../html.ts';
import type { Outcome } from '../outcomes.ts';
import { ENDS, type OrderState } from '../recharge/orders.ts';
import { order_state } from '../recharge/panel.ts';

export type Sold = {
  /** The buyer's id of the order, and the seller's. */
  order: string;
  txid: string;
  number: string;
  amount: string;
  state: OrderState;
  /** What a pending order turns into. */
  later?: OrderState;
  /** How often the order call arrived: more than once means that somebody pays twice. */
  calls: number;
  at: string;
};

const KEPT = 20_000;

const FATES: Partial<Record<Outcome, Pick<Sold, 'state' | 'later'>>> = {
  refused: { state: 'FAILED' },
  'refused-first': { state: 'FAILED' },
  pending: { state: 'PENDING', later: 'SUCCESS' },
  'pending-failed': { state: 'PENDING', later: 'FAILED' },
};

/** Writes an order into the book, newest last; one that is there already is only counted. */
export function take_order<T extends Sold>(
  book: T[],
  order: Pick<Sold, 'order' | 'txid' | 'number' | 'amount'>,
  outcome: Outcome,
): T {
  const known = book.findLast((one) => one.order === order.order);
  const sold =
    known ??
    ({ ...order, ...(FATES[outcome] ?? { state: 'SUCCESS' }), calls: 0, at: new Date().toISOString() } as T);
  if (!known && book.push(sold) > KEPT) book.shift();
  sold.calls += 1;
  return sold;
}

/** A pending order becomes what it was meant to; `status` makes any order something else. */
export function end_order(sold: Sold, status?: string): void {
  sold.state = ENDS.get(status) ?? sold.later ?? sold.state;
  sold.later = undefined;
}

export const newest = <T extends Sold>(book: T[], about = ''): T[] =>
  book.filter(({ order, number }) => order.includes(about) || number.includes(about)).reverse();

export function sold_panel<T extends Sold>(
  provider: string,
  shown: T[],
  note: (sold: T) => string = () => '',
): string {
  const items = shown.slice(0, 30).map((sold) => {
    const end = (status: string, label: string) =>
      button(label, '/callback', { provider, order: sold.order, status });
    return `<li><p class="head"><b>${safe(sold.number)}</b><span class="amount">₹${safe(sold.amount)}</span>
        ${order_state(sold.state)}${time(sold.at)}</p>
      <p class="text">Order ${safe(sold.order)} ${safe(note(sold))}</p>
      ${sold.calls > 1 ? `<p class="alarm">This order arrived ${sold.calls} times</p>` : ''}
      ${sold.state === 'FAILED' ? '' : buttons(end('success', 'End as success'), end('failed', 'End as failure'))}</li>`;
  });
  return live(`${provider}-orders`, items, 'No order yet.');
}
