import { maybe_paise, rupees } from '../../contract/money.ts';
import { CONFIRMED_STATUSES, WAITING_STATUSES } from '../../contract/shop.ts';
import { changes_row, fetch_one } from '../database/sql.ts';
import { is_day } from '../frame/clock.ts';
import { text_in } from '../frame/json.ts';
import { cut } from '../frame/text.ts';
import { notify_user } from '../messaging/inbox.ts';

const status_in = (words: string[]) => `t.status IN (${words.map((word) => `'${word}'`).join()})`;

// About a row of `cl_txn` with the alias `t`.
export const CONFIRMED = status_in(CONFIRMED_STATUSES);
export const WAITING = `(t.credited = 0 AND ${status_in(WAITING_STATUSES)})`;
/** Those that the office has skipped need nobody any more. */
export const UNMATCHED = '(t.user_id IS NULL AND t.credited = 0)';

/** How a click travels through a network and comes back with its sale. */
export const sub_id_of = (click: number): string => `RC${click}`;

/** The click's number; 0 for a sub id that is not ours. */
export const click_in = (sub_id: string): number => Number(/^RC(\d{1,10})$/.exec(sub_id.trim())?.[1] ?? 0);

/** One absurd amount must not stop the read of all sales behind it. */
function cl_num(value: string): string | null {
  const amount = maybe_paise(value);
  return amount !== null && Math.abs(amount) < 1e12 ? rupees(amount) : null;
}

type Click = { id: number; user_id: number; shared: number };

/** Records a sale as Cuelinks writes one. What was paid, and to whom it belongs, no network changes. */
export async function cl_store_txn(sale: unknown): Promise<void> {
  const field = (name: string, most = 60) => cut(text_in(sale, name).trim(), most);
  const [store, status, day] = [
    field('campaign_name', 120),
    field('status', 20).toLowerCase(),
    field('transaction_date'),
  ];
  const click = await fetch_one<Click>(
    `SELECT id, user_id, EXISTS(SELECT 1 FROM cl_share_clicks WHERE click_id = k.id) AS shared
     FROM cl_clicks k WHERE id = ?`,
    [click_in(field('sub_id'))],
  );
  // An update counts as two rows, so of several reads that meet a new sale exactly one learns that it is new.
  const is_new = await changes_row(
    `INSERT INTO cl_txn (id, campaign_id, campaign_name, txn_date, status, sale_amount, commission, order_ref, sub_id,
       click_id, user_id, ready_at, seen_at, updated_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, IF(?, NOW(), NULL), NOW(), NOW())
     ON DUPLICATE KEY UPDATE campaign_id = VALUES(campaign_id), campaign_name = VALUES(campaign_name),
       txn_date = VALUES(txn_date), status = VALUES(status), sale_amount = VALUES(sale_amount),
       commission = VALUES(commission), order_ref = VALUES(order_ref), sub_id = VALUES(sub_id), updated_at = NOW(),
       click_id = COALESCE(click_id, VALUES(click_id)), user_id = COALESCE(user_id, VALUES(user_id)),
       ready_at = COALESCE(ready_at, VALUES(ready_at))`,
    [
      field('id'),
      /^\d{1,9}$/.test(field('campaign_id')) ? field('campaign_id') : 0,
      store,
      is_day(day) ? day : null,
      status,
      cl_num(field('sale_amount')),
      cl_num(field('user_commission')),
      field('order_id', 80) || field('merchant_reference_id', 80),
      field('sub_id'),
      click?.id ?? null,
      click?.user_id ?? null,
      Number(CONFIRMED_STATUSES.includes(status)),
    ],
  );
  if (is_new && click) await tell_member(click, store);
}

function tell_member({ user_id, shared }: Click, store: string): Promise<void> {
  const [title, what] = shared
    ? ['A purchase through your link', `Someone bought at ${store} through your link.`]
    : ['Your order is tracked', `Your order at ${store} is tracked.`];
  const body = `${what} Your cashback comes after the store confirms the order.`;
  return notify_user(user_id, 'info', title, body, '/user/shop');
}
