// Whoever earns on an order brings its price down to his own. So what is left of it after each share must be a price
// that this account's plan has had: more was paid out twice, and less was counted from a price that nobody paid.

import { fetch_all, type Row } from '../../service/database/sql.ts';
import { as_request } from '../../service/frame/request.ts';
import type { OrderKind } from '../../service/money/order-kind.ts';
import { SEARCHES } from '../../service/pan/find/orders.ts';
import { type Order, RECHARGES } from '../../service/routing/orders.ts';
import { sale_of } from '../../service/routing/settlement.ts';
import { PAN2 } from '../../service/uti/pan2/orders.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';
import type { Market } from './market.ts';
import type { Scene } from './scene.ts';

/** The plans' column that prices an order, and what it costs at one of its rates. */
type Priced = { column: string; price_at: (rate: number) => number };

const KINDS: Array<[OrderKind, (order: Row) => Promise<Priced | null>]> = [
  [PAN2, async () => ({ column: 'p_pan_card', price_at: (rate) => rate })],
  [SEARCHES, async () => ({ column: 'panfind', price_at: (rate) => rate })],
  [COUPONS, async ({ qty }) => ({ column: 'uti_coupon', price_at: (rate) => rate * Number(qty) })],
  [
    RECHARGES,
    async (order) => {
      const sale = await sale_of(order as Order);
      return sale && { ...sale, price_at: (rate) => Number(order.amount) * (1 - rate / 100) };
    },
  ],
];

type Share = { reference: string; user: string; plan_name: string; net: string };

const SHARES = `
  SELECT l.reference, l.user, u.plan_name, SUM(IF(l.type = 'credit', l.amount, -l.amount)) AS net
  FROM paymentreq l JOIN loginusers u ON u.username = l.user
  WHERE l.mode = 'COMMISSION' AND l.status = 'success'
  GROUP BY l.reference, l.user HAVING net <> 0 ORDER BY MAX(IF(l.type = 'credit', l.id, 0))`;

export async function wrong_shares({ rates }: Market): Promise<string[]> {
  const shares = Map.groupBy(await fetch_all<Share>(SHARES), ({ reference }) => reference);

  function fault_in(price: string, paid: Share[], { column, price_at }: Priced): string[] {
    let left = Number(price);
    for (const [at, { reference, user, plan_name, net }] of paid.entries()) {
      left -= Number(net);
      // Every step may be rounded by half a paisa.
      const is_his = (rate: number) => Math.abs(left - price_at(rate)) < 0.005 * (at + 2) + 1e-6;
      if (!rates(plan_name, column).some(is_his))
        return [
          `${reference}: ${user} has ${net}, which leaves ${left.toFixed(2)} of ${price}: never his price`,
        ];
    }
    return [];
  }

  const faults: string[] = [];
  for (const [{ table, price, words, prefix }, priced] of KINDS)
    for (const order of await fetch_all(`SELECT * FROM ${table} WHERE status = '${words.success[0]}'`)) {
      const paid = shares.get(prefix.shares + order.order_id) ?? [];
      const sold = await as_request(() => priced(order));
      if (sold) faults.push(...fault_in(String(order[price]), paid, sold));
    }
  return faults;
}

/** What left a wallet for more than its owner had read. */
export async function above_the_shown_price({ shown }: Pick<Scene, 'shown'>): Promise<string[]> {
  const debits = await fetch_all<Record<'user' | 'orderid' | 'amount', string>>(
    "SELECT user, orderid, amount FROM paymentreq WHERE type = 'debit' AND mode <> 'COMMISSION' AND orderid <> ''",
  );
  return debits.flatMap(({ user, orderid, amount }) => {
    const price = shown.get(orderid) ?? shown.get(user) ?? Infinity;
    return Number(amount) > price ? [`${user} paid ${amount} for ${orderid}, and was shown ${price}`] : [];
  });
}
