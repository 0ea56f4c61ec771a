// A read of all stores of one network. None leaves the shop before the last page has come.

import { execute, fetch_all } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { cut } from '../../frame/text.ts';
import { cl_get, cl_put } from '../kept.ts';
import { OF_NETWORK } from '../stores.ts';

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

const COLUMNS = [...Object.keys(TEXTS), 'cashback_ok', 'deeplink_ok', 'updated_at'];

async function save(stores: Listed[], at: string): Promise<void> {
  if (stores.length === 0) return;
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

const LAST_PAGE = 12;
const TIME_KEYS = { cl: 'campaigns_at', vc: 'vc_campaigns_at' };

/** When a run is `over` before the list, the next read goes on from there, or a slow network would never be read. */
export async function read_stores(
  network: 'cl' | 'vc',
  read_page: (page: number) => Promise<{ stores: Listed[]; more: boolean }>,
  over?: AbortSignal,
): Promise<{ seen: number; new: number }> {
  const bookmark = `${network}_campaigns_next`;
  const [next, began_before] = over ? (await cl_get(bookmark)).split('|') : [];
  const began = began_before ?? now();
  const before = await fetch_all<{ id: number; in_api: number; updated_at: string | null }>(
    `SELECT id, in_api, updated_at FROM cl_campaigns c WHERE ${OF_NETWORK[network]}`,
  );
  const seen = new Set<number>();
  const counts = () => ({ seen: seen.size, new: seen.difference(new Set(before.map(({ id }) => id))).size });

  for (let page = Number(next) || 1; ; page++) {
    const { stores, more } = await read_page(page);
    await save(stores, now());
    for (const { id } of stores) seen.add(id);
    if (!more || page >= LAST_PAGE) break;
    if (over?.aborted) {
      await cl_put(bookmark, `${page + 1}|${began}`);
      return counts();
    }
  }

  const seen_in_earlier_run = (at: string | null) => began_before !== undefined && at !== null && at >= began;
  const gone = before.filter(
    (one) => one.in_api && !seen.has(one.id) && !seen_in_earlier_run(one.updated_at),
  );
  if (gone.length > 0)
    await execute(
      `UPDATE cl_campaigns SET in_api = 0 WHERE id IN (${gone.map(() => '?')})`,
      gone.map(({ id }) => id),
    );
  await cl_put(bookmark, '');
  await cl_put(TIME_KEYS[network], began);
  return counts();
}
