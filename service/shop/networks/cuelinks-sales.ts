import { now, today } from '../../frame/clock.ts';
import { cl_get, cl_put } from '../kept.ts';
import { cl_pay_ready } from '../payouts.ts';
import { cl_store_txn } from '../sales.ts';
import { number_in, type Query } from './call.ts';
import { cl_page } from './cuelinks.ts';

const PAGES_A_READ = 20;
const OVERLAP_MS = 600_000;
const FIRST_READ_MS = 60 * 86_400_000;

const utc = (at: number) => new Date(at).toISOString().replace(/\.\d+Z$/, 'Z');

const period = (since: string, began: string): Query =>
  since
    ? { updated_since: utc(Date.parse(since) - OVERLAP_MS) }
    : { start_date: today(Date.parse(began) - FIRST_READ_MS), end_date: today(Date.parse(began)) };

/** Where a read that did not reach the end of the list has stopped. It holds only for the list of its own mark. */
async function bookmark(since: string): Promise<{ first: number; began: string }> {
  const [of_mark, page, began] = (await cl_get('txn_next')).split('|');
  return began && of_mark === since ? { first: Number(page), began } : { first: 1, began: utc(Date.now()) };
}

/** Reads the sales that have changed since the mark, and pays what is ready. The mark moves when the list has ended. */
export async function cl_sync_txns(over?: AbortSignal): Promise<{ seen: number; paid: number }> {
  const since = await cl_get('txn_since');
  const { first, began } = await bookmark(since);
  let seen = 0;
  for (let page = first; ; page++) {
    const query = { sort: 'updated_at', order: 'asc', page, ...period(since, began) };
    const { entries, more } = await cl_page('/transactions', query);
    for (const sale of entries.filter((entry) => number_in(entry, 'id', Number.MAX_SAFE_INTEGER))) {
      await cl_store_txn(sale);
      seen += 1;
    }
    if (!more) {
      await cl_put('txn_since', began);
      await cl_put('txn_next', '');
      break;
    }
    // The next read begins with this page again: a sale that changes meanwhile moves to the end, and the rest move up.
    if (page - first + 1 >= PAGES_A_READ || (over?.aborted && page > first)) {
      await cl_put('txn_next', `${since}|${page}|${began}`);
      break;
    }
  }
  await cl_put('txn_at', now());
  return { seen, paid: await cl_pay_ready() };
}
