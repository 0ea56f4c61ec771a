// Money that comes, goes and is handed down.

import { fetch_value } from '../../database/sql.ts';
import type { Errand } from './town.ts';

/**
 * The receiver's id is looked up when the errand runs, so a newcomer must have joined before that.
 */
export const transfer =
  (leader: string, to: string, amount: number): Errand =>
  ({ member }) =>
    member(leader).ask('team', 'transfer', { user_id: member(to).id, amount });

/** Without a method he leaves the checkout unpaid. */
export const top_up =
  (shop: string, amount: number, method?: 'upi' | 'card'): Errand =>
  async ({ member, control }) => {
    const { order_id } = await member(shop).ask('addmoney', 'razorpay_create', { amount });
    if (!method) return;
    // The payment has to come between the two requests: it needs the order id from the first, and
    // the second asks what became of it.
    await control('/pay', { order: order_id, method, report: '0' });
    await member(shop).ask('addmoney', 'order_status', { order_id });
  };

export const payout =
  (shop: string, amount: number): Errand =>
  ({ member }) =>
    member(shop).ask('wallet', 'payout_request', { amount });

export const payout_paid: Errand = async ({ office }) => {
  // Expects a payout that is still in process. The diary has Ravi ask for one the day before, and
  // his request on the last day is left for the office.
  const id = await fetch_value("SELECT id FROM paymentreq WHERE mode = 'PAYOUT' AND status = 'process'");
  await office('payout_decide', { id, decision: 'approve', utr: '436012785521' });
};
