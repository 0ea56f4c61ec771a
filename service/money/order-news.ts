import { mode_title } from '../../contract/ledger-modes.ts';
import { order_page } from '../../contract/recharge.ts';
import { fetch_one } from '../database/sql.ts';
import { request } from '../frame/request.ts';
import { notify_user } from '../messaging/inbox.ts';
import type { PaidOrder } from './order-kind.ts';
import { history_of_mode } from './order-pages.ts';

type Sold = Pick<PaidOrder, 'kind' | 'order_id'> & { owner: { id: number } };

/**
 * Tells the buyer what has become of an order for which he was told to wait: he has promised his customer to call. Who
 * asks himself reads it on his screen; recharges tell every end of theirs, and refunds come with the money.
 */
export async function tell_buyer(
  { kind, order_id, owner }: Sold,
  news: 'successful' | 'ready' | 'on hold' | 'has an objection',
  reason = '',
): Promise<void> {
  const history = history_of_mode(kind.mode);
  if (!history || kind.mode === 'RECHARGE' || request().account === owner.id) return;
  const sale = await fetch_one<{ remark: string; day: string }>(
    'SELECT remark, DATE(date_time) AS day FROM paymentreq WHERE orderid = ?',
    [order_id],
  );
  if (!sale) return;
  // It names the customer. Some begin with the amount.
  const about = sale.remark.replace(/^Rs\.\S+ Has Been Debit From Wallet for /, '');
  await notify_user(
    owner.id,
    ['successful', 'ready'].includes(news) ? 'success' : 'alert',
    `${mode_title(kind.mode)} ${news}`,
    [about, reason].filter(Boolean).join('. '),
    order_page(history, order_id, sale.day),
  );
}
