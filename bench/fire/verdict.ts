// Lays our books beside the providers', one road at a time.

import type { Audit, Order, Sale } from '../roads/road.ts';

export type Verdict = { orders: Order[]; faults: string[]; apart: string[] };

const count = (list: Array<{ state: string }>, ...states: string[]) =>
  list.filter(({ state }) => states.includes(state)).length;

/** The orders and the sales that have one key; mostly one of each. */
function compare(orders: Order[], sales: Sale[], audit: Audit): { fault?: string; apart?: string } {
  if (sales.some(({ times }) => times > Math.max(1, orders.length)))
    return { fault: 'reached its provider twice' };
  const delivered = count(sales, 'success');
  if (count(orders, 'success') > delivered) return { fault: 'is a success, but not at its provider' };

  const honoured = count(orders, 'success', ...(audit.money_comes_in ? [] : ['pending']));
  if (count(sales, 'success', ...(audit.open_is_taken ? ['pending'] : [])) <= honoured) return {};
  const excuse = sales.map((sale) => sale.excuse).find(Boolean);
  if (excuse && count(orders, 'failed') > 0) return { apart: excuse };
  return {
    fault: audit.money_comes_in ? 'was paid, and is not settled' : 'was delivered, and is not paid for',
  };
}

export function judge(audit: Audit): Verdict {
  const { orders, sales, listed, faults = [], apart = [] } = audit;
  const verdict = { orders, faults: [...faults], apart: [...apart] };
  const named = (some: Order[]) => some.map(({ id, state }) => `${id} (${state})`).join(', ');

  if (sales) {
    const ours = Map.groupBy(orders, ({ id, key = id }) => key);
    const theirs = Map.groupBy(sales, ({ key }) => key);
    for (const key of new Set([...ours.keys(), ...theirs.keys()])) {
      const some = ours.get(key) ?? [];
      const { fault, apart } = compare(some, theirs.get(key) ?? [], audit);
      if (fault) verdict.faults.push(`${named(some) || key} ${fault}`);
      if (apart) verdict.apart.push(apart);
    }
  }

  const standing = orders.filter(({ customer, state }) => customer && state !== 'failed');
  for (const some of Map.groupBy(standing, ({ customer }) => customer).values())
    if (some.length > 1) verdict.faults.push(`${named(some)}: one customer was charged twice`);

  const in_lists = new Set(listed);
  for (const { id, state } of orders)
    if (listed && state === 'pending' && !in_lists.has(id))
      verdict.faults.push(`${id} waits, and stands in no list of the office`);
  return verdict;
}
