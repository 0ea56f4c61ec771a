// Every member sees the same stores, and to rank thousands of them takes longer than he should wait.

import { createHash } from 'node:crypto';
import { fetch_all, fetch_one, type Value } from '../database/sql.ts';
import { per_request } from '../frame/request.ts';

const MOST_LISTS = 200;

let remembered = { checksum: '', lists: new Map<string, unknown[]>() };

/** Changes with any store, whichever worker or job wrote it. */
const checksum_now = () =>
  per_request('stores', async () => String((await fetch_one('CHECKSUM TABLE cl_campaigns'))?.Checksum));

/** The rows of a statement that reads nothing but the stores. They are shared: change none. */
export async function of_stores<Row>(sql: string, args: Value[] = []): Promise<readonly Row[]> {
  const checksum = await checksum_now();
  if (remembered.checksum !== checksum || remembered.lists.size >= MOST_LISTS)
    remembered = { checksum, lists: new Map() };
  const { lists } = remembered;
  // In place of what was asked for, which may be a megabyte long.
  const key = createHash('sha256')
    .update(JSON.stringify([sql, args]))
    .digest('hex');
  const rows = (lists.get(key) as Row[] | undefined) ?? (await fetch_all<Row>(sql, args));
  lists.set(key, rows);
  return rows;
}
