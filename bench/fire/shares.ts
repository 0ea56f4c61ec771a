// Whoever earns on an order brings its price down to his own. So what is left of it after each share must be a price
// that this account has had: more was paid out twice, and less was counted from a price that nobody paid.

import { paise } from '../../contract/money.ts';
import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import { imb_price_for } from '../../service/banking/accounts/settings.ts';
import { fetch_all, type Row } from '../../service/database/sql.ts';
import type { Account } from '../../service/frame/account.ts';
import { as_request } from '../../service/frame/request.ts';
import type { OrderKind } from '../../service/money/order-kind.ts';
import { SEARCHES } from '../../service/pan/find/orders.ts';
import { APPLICATIONS } from '../../service/pan/nsdl/orders.ts';
import { type Application, OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { paam_price_for } from '../../service/pan/offline/settings.ts';
import { type Order, RECHARGES } from '../../service/routing/orders.ts';
import { sale_of } from '../../service/routing/outcome.ts';
import { PAN2 } from '../../service/uti/pan2/orders.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';
import type { Market } from './market.ts';
import type { Scene } from './scene.ts';

/**
 * Checks from the ledger that nobody earned or paid a wrong amount. wrong_shares gathers the net
 * commissions by order, finds for each successful order how its earners' prices are worked out,
 * and lets fault_in take the shares off one by one. above_the_shown_price compares debits with
 * what the screens said. Both return sentences for a reader, and an empty list when all is well.
 */
type Share = { reference: string; net: string } & Pick<
  Account,
  'id' | 'username' | 'usertype' | 'plan_name' | 'p_nsdl'
>;

/** What an order may have cost an account, in rupees. */
type PricesOf = (account: Share) => number[] | Promise<number[]>;

const in_rupees = (amount: number) => amount / 100;

/**
 * The outer function takes the order and the inner one an account, so that what depends on the
 * order is settled once and then asked for each earner. Prices by plan are lists, since the market
 * changes rates while orders run and any of them may have applied.
 */
const kinds = ({
  rates,
}: Market): Array<[OrderKind, (order: Row) => PricesOf | Promise<PricesOf | null>]> => {
  const by_plan =
    (column: string, price_at: (rate: number) => number): PricesOf =>
    ({ plan_name }) =>
      rates(String(plan_name), column).map(price_at);
  return [
    [PAN2, () => by_plan('p_pan_card', (rate) => rate)],
    [SEARCHES, () => by_plan('panfind', (rate) => rate)],
    [COUPONS, ({ qty }) => by_plan('uti_coupon', (rate) => rate * Number(qty))],
    [
      APPLICATIONS,
      () =>
        ({ p_nsdl }) => [in_rupees(paise(p_nsdl))],
    ],
    [
      OFFLINE_APPLICATIONS,
      (order) => async (account) => [in_rupees(await paam_price_for(account, (order as Application).kind))],
    ],
    [ACCOUNT_REQUESTS, () => async (account) => [in_rupees(await imb_price_for(account))]],
    [
      RECHARGES,
      async (order) => {
        const sale = await sale_of(order as Order);
        // The rate is a percentage off the amount: 200 at a rate of 3 costs 194. Without a sale
        // there is nothing to compare with, and wrong_shares passes over the order.
        return sale && by_plan(sale.column, (rate) => Number(order.amount) * (1 - rate / 100));
      },
    ],
  ];
};

/**
 * Debits count against credits, so a share that was fully taken back nets to zero and drops out.
 * The rows come in the order of each account's latest credit, and fault_in relies on that order
 * when it subtracts.
 */
const SHARES = `
  SELECT l.reference, u.id, u.username, u.usertype, u.plan_name, u.p_nsdl,
    SUM(IF(l.type = 'credit', l.amount, -l.amount)) AS net
  FROM paymentreq l JOIN loginusers u ON u.username = l.user
  WHERE l.mode = 'COMMISSION' AND l.status = 'success'
  GROUP BY l.reference, l.user HAVING net <> 0 ORDER BY MAX(IF(l.type = 'credit', l.id, 0))`;

/**
 * With a price of 100 and shares of 2 and then 1, 98 must be a price of the first earner and 97
 * one of the second. It stops at the first misfit, because every later remainder builds on it. An
 * order without shares has no fault here.
 */
async function fault_in(price: string, paid: Share[], prices_of: PricesOf): Promise<string[]> {
  let left = Number(price);
  for (const [at, share] of paid.entries()) {
    // The first share is allowed 0.01 and the second 0.015, which leaves room for the rounding of
    // the price itself as well. The last term absorbs floating-point error.
    left -= Number(share.net);
    // Every step may be rounded by half a paisa.
    const is_his = (own: number) => Math.abs(left - own) < 0.005 * (at + 2) + 1e-6;
    if (!(await prices_of(share)).some(is_his))
      return [
        `${share.reference}: ${share.username} has ${share.net}, which leaves ${left.toFixed(2)} of ${price}: never his price`,
      ];
  }
  return [];
}

export async function wrong_shares(market: Market): Promise<string[]> {
  const shares = Map.groupBy(await fetch_all<Share>(SHARES), ({ reference }) => reference);
  const faults: string[] = [];
  for (const [{ table, price, words, prefix }, prices_for] of kinds(market))
    for (const order of await fetch_all(`SELECT * FROM ${table} WHERE status = '${words.success[0]}'`)) {
      const paid = shares.get(prefix.shares + order.order_id) ?? [];
      const prices_of = await as_request(async () => prices_for(order));
      if (prices_of) faults.push(...(await fault_in(String(order[price]), paid, prices_of)));
    }
  return faults;
}

/** What left a wallet for more than its owner had read. */
export async function above_the_shown_price({ shown }: Pick<Scene, 'shown'>): Promise<string[]> {
  const debits = await fetch_all<Record<'user' | 'orderid' | 'amount', string>>(
    "SELECT user, orderid, amount FROM paymentreq WHERE type = 'debit' AND mode <> 'COMMISSION' AND orderid <> ''",
  );
  return debits.flatMap(({ user, orderid, amount }) => {
    // A price noted under the order's id goes before one noted under the username. Where neither
    // was noted, Infinity lets the debit pass.
    const price = shown.get(orderid) ?? shown.get(user) ?? Infinity;
    return Number(amount) > price ? [`${user} paid ${amount} for ${orderid}, and was shown ${price}`] : [];
  });
}
