/*
 * Looks up the credited top-up and its payer and asks `promo_settle` for the bonus, which comes
 * back as a function that pays it when called. One `try` spans all steps, so a failure is logged
 * and the credit stands.
 */
import type { Paise } from '../../../contract/money.ts';
import { account_by_username } from '../../frame/account.ts';
import { log } from '../../frame/log.ts';
import { promo_settle } from '../../money/promo/bonus.ts';
import { method_of } from './methods.ts';
import { top_ups_named } from './order.ts';

/** Pays the promotion's bonus of a top-up that has been credited. It never throws. */
export async function promo_after_credit(id: string, paid: Paise): Promise<void> {
  try {
    // An id may name several rows; with no credited one among them there is no bonus.
    const top_up = (await top_ups_named(id)).find(({ status }) => status === 'success');
    const payer = top_up && (await account_by_username(top_up.user));
    if (!top_up || !payer) return;
    const pay = await promo_settle(payer, {
      service: 'addmoney',
      order_id: top_up.orderid || top_up.reference,
      amount: paid,
      method: method_of(top_up.bank),
      operator: '',
      made_at: top_up.date_time,
    });
    // Without a bonus due there is nothing to call.
    await pay?.();
  } catch (error) {
    log('promo', error, `bonus of ${id}:`);
  }
}
