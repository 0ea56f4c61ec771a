// A customer applies a code before he pays, and holds one live claim for each service until an order uses it.

import { rupees } from '../../../contract/money.ts';
import {
  type PromoApplied,
  type PromoCode,
  type PromoOffer,
  promoBenefitText,
  USUAL_CLAIM_MINUTES,
} from '../../../contract/promo.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, fetch_all, fetch_one, fetch_value, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { cut } from '../../frame/text.ts';
import { lock_user } from '../ledger.ts';
import { is_open_to, type PromoOrder, promo_verdict } from './rule.ts';

/** In SQL. No job ends a claim: one that is past its time can only be earned by an order that was made before. */
export const live_at = (time: string): string => `live = 1 AND expires_at > ${time}`;

export async function promo_apply(
  customer: Account,
  text: string,
  order: PromoOrder & { number: string },
): Promise<PromoApplied> {
  const code = await fetch_one<PromoCode>('SELECT * FROM promo_codes WHERE code = ? AND active = 1', [text]);
  if (!code) throw new ApiException('This promo code is not valid.', 'NOT_ELIGIBLE');
  const { bonus, why } = await promo_verdict(code, customer, order);
  if (why) throw new ApiException(why, 'NOT_ELIGIBLE');

  const whose = { promo_id: code.id, user_id: customer.id, service: order.service };
  const claim = {
    amount: rupees(order.amount),
    method: cut(order.method, 60),
    operator: cut(order.operator, 60),
    number: cut(order.number, 60),
    bonus: rupees(bonus),
    created_at: now(),
    expires_at: now(Date.now() + (code.claim_minutes || USUAL_CLAIM_MINUTES) * 60_000),
  };
  await atomic(async () => {
    await lock_user(customer);
    // The box asks again at every change of the order, which is no new application.
    const same = await fetch_value(
      `SELECT id FROM promo_claims WHERE promo_id = ? AND user_id = ? AND service = ? AND ${live_at('?')}`,
      [...Object.values(whose), now()],
    );
    const columns = Object.keys(claim).map((column) => `${column} = ?`);
    if (same)
      return execute(`UPDATE promo_claims SET ${columns.join()} WHERE id = ?`, [
        ...Object.values(claim),
        same,
      ]);
    await promo_clear(customer, order.service);
    return insert(...insertion('promo_claims', { ...whose, ...claim }));
  });
  return { code: code.code, bonus: claim.bonus };
}

export const promo_clear = ({ id }: Account, service: string): Promise<number> =>
  execute(
    `UPDATE promo_claims SET state = IF(expires_at > ?, 'dropped', 'expired'), live = NULL
     WHERE user_id = ? AND service = ? AND live = 1`,
    [now(), id, service],
  );

/** The public codes that the customer can use on this service now. */
export async function promo_offers(customer: Account, service: string): Promise<PromoOffer[]> {
  const codes = await fetch_all<PromoCode>(
    `SELECT * FROM promo_codes WHERE active = 1 AND is_public = 1 AND FIND_IN_SET(?, services)
     ORDER BY sort DESC, id`,
    [service],
  );
  const offers: PromoOffer[] = [];
  for (const code of codes)
    if (await is_open_to(code, customer, service))
      offers.push({ code: code.code, title: code.title, benefit: promoBenefitText(code) });
  return offers;
}
