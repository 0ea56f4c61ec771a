/*
 * Pages through the changed sales, stores each one, then writes the new mark and pays what is
 * ready. A page that fails throws out of the loop, so the mark stays and the next run covers the
 * same span again. Meeting a sale twice is therefore normal here.
 */
import { now, today } from '../../frame/clock.ts';
import { cl_get, cl_put } from '../kept.ts';
import { cl_pay_ready } from '../payouts.ts';
import { cl_store_txn } from '../sales.ts';
import { number_in, type Query } from './call.ts';
import { cl_page } from './cuelinks.ts';

const MOST_PAGES = 20;
const OVERLAP_MS = 600_000;
const FIRST_READ_MS = 60 * 86_400_000;

const utc = (at: number) => new Date(at).toISOString().replace(/\.\d+Z$/, 'Z');

/**
 * A mark of 2020-01-01T00:00:00Z asks from 2019-12-31T23:50:00Z, ten minutes earlier; without a
 * mark the last 60 days are read.
 */
const period = (since: string): Query =>
  since
    ? { updated_since: utc(Date.parse(since) - OVERLAP_MS) }
    : { start_date: today(Date.now() - FIRST_READ_MS), end_date: today() };

/** Reads the sales that have changed since the mark, which moves when all pages have come, and pays what is ready. */
export async function cl_sync_txns(): Promise<{ seen: number; paid: number }> {
  // Taken before the first page, so a sale that changes during the run falls after the new mark.
  const [since, began] = [await cl_get('txn_since'), utc(Date.now())];
  let seen = 0;
  for (let page = 1, more = true; more && page <= MOST_PAGES; page++) {
    const query = { sort: 'updated_at', order: 'asc', page, ...period(since) };
    const read = await cl_page('/transactions', query);
    for (const sale of read.entries.filter((entry) => number_in(entry, 'id', Number.MAX_SAFE_INTEGER))) {
      await cl_store_txn(sale);
      seen += 1;
    }
    more = read.more;
  }
  await cl_put('txn_since', began);
  await cl_put('txn_at', now());
  return { seen, paid: await cl_pay_ready() };
}
