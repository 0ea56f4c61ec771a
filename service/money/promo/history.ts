// What a customer has bought and what a code has paid: the facts that its limits are measured against.

import { MKBILL_TYPE } from '../../../contract/bills.ts';
import { type Paise, paise } from '../../../contract/money.ts';
import { PROMO_SERVICES, type PromoService } from '../../../contract/promo.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_one, fetch_value } from '../../database/sql.ts';
import type { Owner } from '../ledger.ts';
import { GOOGLE_PLAY_OPERATOR } from '../operators.ts';
import { own_ledger } from '../own-ledger.ts';

/** In SQL, the service of a row of `recharges`. A bill of the catalogue belongs to none. */
export const SERVICE_OF_RECHARGE = `CASE WHEN operator_id = '${GOOGLE_PLAY_OPERATOR}' THEN 'googleplay'
  WHEN operator_type IN ('MOBILE', 'DTH', 'GOOGLEPLAY') THEN LOWER(operator_type)
  WHEN COALESCE(operator_type, '') = '' THEN 'mobile' WHEN operator_type <> '${MKBILL_TYPE}' THEN 'bills' END`;

async function orders_of({ id, username }: Owner, service: string, but: string): Promise<Condition> {
  if (service === 'giftcards') return ['gift_orders WHERE user_id = ? AND order_id <> ?', id, but];
  if (service !== 'addmoney')
    return [`recharges WHERE user_id = ? AND order_id <> ? AND ${SERVICE_OF_RECHARGE} = ?`, id, but, service];
  // A payment for a recharge adds no money: that order counts by itself.
  return [
    `${await own_ledger()} WHERE user = ? AND mode = 'ONLINE' AND type = 'credit' AND COALESCE(NULLIF(orderid, ''), reference) <> ?
       AND NOT EXISTS (SELECT 1 FROM recharge_intents WHERE pay_order = orderid)`,
    username,
    but,
  ];
}

/** Whether he has so many successful orders of these services, `but` that one. It counts no further than it must. */
export async function has_orders(
  customer: Owner,
  wanted: number,
  but: string,
  services = Object.keys(PROMO_SERVICES) as PromoService[],
): Promise<boolean> {
  let missing = wanted;
  for (const service of services) {
    if (missing <= 0) break;
    const [orders, ...values] = await orders_of(customer, service, but);
    const counted = `SELECT COUNT(*) FROM (SELECT 1 FROM ${orders} AND status = 'success' LIMIT ?) few`;
    missing -= Number(await fetch_value(counted, [...values, missing]));
  }
  return missing <= 0;
}

/** How often a code has paid and how much: to one customer or to all, since a time or ever. */
export async function uses_of(
  promo_id: number,
  { user_id, since }: { user_id?: number; since?: string },
): Promise<{ times: number; given: Paise }> {
  const [where, ...values] = all_of([
    ['promo_id = ?', promo_id],
    user_id ? ['user_id = ?', user_id] : ['TRUE'],
    since ? ['created_at >= ?', since] : ['TRUE'],
  ]);
  const sums = await fetch_one(
    `SELECT COUNT(*) AS times, SUM(bonus) AS given FROM promo_uses WHERE ${where}`,
    values,
  );
  return { times: Number(sums?.times), given: paise(sums?.given ?? 0) };
}
