import { mode_title } from '../../contract/ledger-modes.ts';
import { order_page } from '../../contract/recharge.ts';
import { fetch_one } from '../database/sql.ts';
import { request } from '../frame/request.ts';
import { notify_user } from '../messaging/inbox.ts';
import type { PaidOrder } from './order-kind.ts';
import { history_of_mode } from './order-pages.ts';

/**
 * Tells the buyer that an order is done for which he was told to wait: he has promised his customer to call. Who asks
 * himself reads it on his screen; recharges tell every end of theirs, and refunds come with the money.
 */
export async function tell_late_success({ kind, order_id, owner }: PaidOrder): Promise<void> {
  const history = history_of_mode(kind.mode);
  if (!history || kind.mode === 'RECHARGE' || request().account === owner.id) return;
  const sale = await fetch_one<{ remark: string; day: string }>(
    'SELECT remark, DATE(date_time) AS day FROM paymentreq WHERE orderid = ?',
    [order_id],
  );
  if (!sale) return;
  // It names the customer. Some begin with the amount.
  const about = sale.remark.replace(/^Rs\.\S+ Has Been Debit From Wallet for /, '');
  const title = `${mode_title(kind.mode)} successful`;
  await notify_user(owner.id, 'success', title, about, order_page(history, order_id, sale.day));
}
