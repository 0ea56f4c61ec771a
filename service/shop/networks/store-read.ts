// A read of all stores of one network. None leaves the shop before the last page has come.

import { execute, fetch_all } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { cut } from '../../frame/text.ts';
import { cl_put } from '../kept.ts';
import { OF_NETWORK } from '../stores.ts';

/**
 * The most characters kept of each text. The keys are also the column names, and their order sets
 * that of the values in `save`.
 */
const TEXTS = {
  name: 120,
  url: 300,
  domain: 120,
  image: 400,
  category: 80,
  campaign_type: 20,
  payout_type: 30,
  payout: 20,
  access_status: 20,
};

/** A store as its network lists it. */
export type Listed = Record<keyof typeof TEXTS, string> & {
  id: number;
  cashback_ok: boolean;
  deeplink_ok: boolean;
};

/**
 * The last three must stand in the same order as the values that `save` puts after the texts. With
 * the id that makes 13 values a store.
 */
const COLUMNS = [...Object.keys(TEXTS), 'cashback_ok', 'deeplink_ok', 'updated_at'];

async function save(stores: Listed[], at: string): Promise<void> {
  // A list of no rows would not be valid SQL.
  if (stores.length === 0) return;
  // One statement writes the whole page. `in_api = 1` brings back a store that had gone.
  await execute(
    `INSERT INTO cl_campaigns (id, ${COLUMNS}) VALUES ${stores.map(() => `(?, ${COLUMNS.map(() => '?')})`)}
     ON DUPLICATE KEY UPDATE in_api = 1, ${COLUMNS.map((column) => `${column} = VALUES(${column})`)}`,
    stores.flatMap((store) => [
      store.id,
      ...Object.entries(TEXTS).map(([column, most]) => cut(store[column as keyof typeof TEXTS], most)),
      Number(store.cashback_ok),
      Number(store.deeplink_ok),
      at,
    ]),
  );
}

const MOST_PAGES = 12;
const TIME_KEYS = { cl: 'campaigns_at', vc: 'vc_campaigns_at' };

export async function read_stores(
  network: 'cl' | 'vc',
  read_page: (page: number) => Promise<{ stores: Listed[]; more: boolean }>,
): Promise<{ seen: number; new: number }> {
  const began = now();
  // Read before anything is saved, as it decides below what is new and what has gone.
  const before = await fetch_all<{ id: number; in_api: number }>(
    `SELECT id, in_api FROM cl_campaigns c WHERE ${OF_NETWORK[network]}`,
  );
  const seen = new Set<number>();
  for (let page = 1, more = true; more && page <= MOST_PAGES; page++) {
    const read = await read_page(page);
    await save(read.stores, began);
    for (const { id } of read.stores) seen.add(id);
    more = read.more;
  }
  // With 1, 2 and 3 listed before and 2, 3 and 4 seen now, 1 goes and 4 counts as new. A page that
  // throws never gets here, so no store is marked and the time stays old.
  const gone = before.filter(({ id, in_api }) => in_api && !seen.has(id));
  if (gone.length > 0)
    await execute(
      `UPDATE cl_campaigns SET in_api = 0 WHERE id IN (${gone.map(() => '?')})`,
      gone.map(({ id }) => id),
    );
  await cl_put(TIME_KEYS[network], began);
  return { seen: seen.size, new: seen.difference(new Set(before.map(({ id }) => id))).size };
}
