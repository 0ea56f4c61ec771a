// Lays our books beside the providers', one road at a time.

import type { OrderState } from '../../service/money/order-kind.ts';
import type { Audit, Order, Sale } from '../roads/road.ts';

export type Verdict = { orders: Order[]; faults: string[]; apart: string[] };

const count = (list: Array<{ state: string }>, ...states: string[]) =>
  list.filter(({ state }) => states.includes(state)).length;

/** What the orders and the sales of one key say against each other; mostly there is one of each. */
function contradiction(orders: Order[], sales: Sale[], audit: Audit): string | undefined {
  // Compared by number: two successful orders under one key need two successful sales.
  if (count(orders, 'success') > count(sales, 'success')) return 'is a success, but not at its provider';
  // Where we deliver, a pending order still covers a sale, since it may yet end as a success.
  // Where money comes in it covers nothing: one pending order against one paid sale asks 1 <= 0,
  // and the payment counts as not settled.
  const honoured = count(orders, 'success', ...(audit.money_comes_in ? [] : ['pending']));
  if (count(sales, 'success', ...(audit.open_is_taken ? ['pending'] : [])) <= honoured) return undefined;
  return audit.money_comes_in ? 'was paid, and is not settled' : 'was delivered, and is not paid for';
}

/** `rulings` are the ends that the office gave to orders, whatever their providers did. */
export function judge(audit: Audit, rulings = new Map<string, OrderState[]>()): Verdict {
  const { orders, sales, listed, faults = [], apart = [] } = audit;
  // Copies, because the pushes below would otherwise grow the audit's own lists.
  const verdict = { orders, faults: [...faults], apart: [...apart] };
  const is_ruled = ({ id, state }: Order) => rulings.get(id)?.includes(state) ?? false;
  const named = (some: Order[]) => some.map(({ id, state }) => `${id} (${state})`).join(', ');

  // An audit without `sales` skips this comparison. An empty list does not, and then a successful
  // order has nothing behind it.
  if (sales) {
    const ours = Map.groupBy(orders, ({ id, key = id }) => key);
    const theirs = Map.groupBy(sales, ({ key }) => key);
    for (const key of new Set([...ours.keys(), ...theirs.keys()])) {
      const some = ours.get(key) ?? [];
      const sales = theirs.get(key) ?? [];
      const fault = (words: string) => verdict.faults.push(`${named(some) || key} ${words}`);
      // Two orders under one key may reach the provider twice, and a third time is a fault. No
      // excuse is asked for here.
      if (sales.some(({ times }) => times > Math.max(1, some.length))) fault('reached its provider twice');
      const wrong = contradiction(some, sales, audit);
      // A sale's excuse counts only beside a failed order, so a sale without any order stays a
      // fault whatever it says.
      const excuse = some.some(is_ruled)
        ? 'decided against the provider'
        : count(some, 'failed') > 0 && sales.map((sale) => sale.excuse).find(Boolean);
      if (wrong && excuse) verdict.apart.push(excuse);
      else if (wrong) fault(wrong);
    }
  }

  const standing = orders.filter((order) => order.customer && order.state !== 'failed' && !is_ruled(order));
  for (const some of Map.groupBy(standing, ({ customer }) => customer).values())
    if (some.length > 1) verdict.faults.push(`${named(some)}: one customer was charged twice`);

  // Without `listed` the check below is left out, but with an empty list a pending order is a
  // fault.
  const in_lists = new Set(listed);
  for (const { id, state } of orders)
    if (listed && state === 'pending' && !in_lists.has(id))
      verdict.faults.push(`${id} waits, and stands in no list of the office`);
  return verdict;
}
