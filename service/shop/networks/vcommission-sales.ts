import { VC_OFF } from '../../../contract/shop.ts';
import { execute, fetch_value } from '../../database/sql.ts';
import { now, today } from '../../frame/clock.ts';
import { own, text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { cl_get, cl_put } from '../kept.ts';
import { cl_pay_ready } from '../payouts.ts';
import { cl_store_txn, click_in, WAITING } from '../sales.ts';
import { store_in, vc_page } from './vcommission.ts';
import { in_rupees } from './vcommission-words.ts';

/** Any other word is pending. */
const STATUSES = { approved: 'payable', cancelled: 'rejected', rejected: 'rejected' };

const PAGE = 1000;
const MOST_PAGES = 30;

async function vc_txn_id(oid: string): Promise<number> {
  const known = () => fetch_value<number>('SELECT id FROM vc_ids WHERE oid = ?', [oid]);
  // Every read meets every sale again, and an insert that is ignored would still use up a number.
  const id = await known();
  if (id) return id;
  await execute('INSERT IGNORE INTO vc_ids (oid) VALUES (?)', [oid]);
  return (await known())!;
}

async function record(conversion: unknown): Promise<void> {
  const text = (field: string) => text_in(conversion, field);
  await cl_store_txn({
    id: await vc_txn_id(cut(text('_id'), 60)),
    campaign_id: store_in(conversion, 'campaign_id'),
    campaign_name: text('campaign_name'),
    status: own(STATUSES, text('status').toLowerCase()) ?? 'pending',
    user_commission: in_rupees(conversion) ? text('payout') : null,
    order_id: text('txn_id'),
    sub_id: text('p1'),
    transaction_date: text('created').slice(0, 10),
  });
}

/** From the first day to the last, both counted from today. The network answers for at most 31 days at a time. */
function windows(first: number, last: number): Array<{ start: string; end: string }> {
  const day = (from_today: number) => today(Date.now() + from_today * 86_400_000);
  const all = [];
  for (let start = first; start <= last; start += 28)
    all.push({ start: day(start), end: day(Math.min(start + 27, last)) });
  return all;
}

/** In days. Some stores take months to confirm; after half a year no word is expected any more. */
const longest_wait = async (): Promise<number> =>
  Number(
    await fetch_value(
      `SELECT COALESCE(DATEDIFF(CURDATE(), MIN(t.txn_date)), 0) FROM cl_txn t
       WHERE ${WAITING} AND t.campaign_id >= ${VC_OFF} AND t.txn_date >= CURDATE() - INTERVAL 180 DAY`,
    ),
  );

async function read_conversions(days: number, over?: AbortSignal): Promise<{ seen: number; whole: boolean }> {
  let [seen, pages] = [0, 0];
  // A day more, as the network may date a sale in another time zone. New sales come first: the run may end early.
  const earlier = windows(-(await longest_wait()) - 1, -days - 1);
  for (const window of [...windows(-days, 1), ...earlier])
    for (let page = 1, more = true; more && page <= MOST_PAGES; page++) {
      if (pages++ > 0 && over?.aborted) return { seen, whole: false };
      const query = { ...window, limit: PAGE, page };
      const { entries, beside } = await vc_page('/publishers/conversions', query, 'conversions');
      for (const ours of entries.filter((one) => text_in(one, '_id') && click_in(text_in(one, 'p1')))) {
        await record(ours);
        seen += 1;
      }
      const size = Number(beside('pagination.perPage'));
      more = entries.length >= PAGE && !(size > 0 && page * size >= Number(beside('pagination.total')));
    }
  return { seen, whole: true };
}

/** A sale is approved weeks after it was made, and the network tells no changes: every read looks at all of them. */
export async function vc_sync_txns(over?: AbortSignal): Promise<{ seen: number; paid: number }> {
  const { seen, whole } = await read_conversions((await cl_get('vc_txn_at')) ? 45 : 90, over);
  if (whole) {
    await cl_put('vc_txn_at', now());
    await cl_put('vc_err', '');
  }
  return { seen, paid: await cl_pay_ready() };
}
