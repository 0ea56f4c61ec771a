// What the office may change while orders are under way, and how it takes that back a moment later.

import { setTimeout as sleep } from 'node:timers/promises';
import { SERVICE_KEYS } from '../../contract/services.ts';
import { execute } from '../../service/database/sql.ts';
import { as_request } from '../../service/frame/request.ts';
import { services_store } from '../../service/frame/switches.ts';
import type { Dice } from './dice.ts';

/**
 * Makes changes to accounts, settings, keys and service switches in shuffled order, and undoes
 * each after half a second plus a random wait, before the next begins. The ways back write fixed
 * values or reverse an edit; nothing remembers what stood there before.
 */
type Change = [change: () => Promise<unknown>, back: () => Promise<unknown>];

const by_sql = (change: string, back: string): Change => [() => execute(change), () => execute(back)];

const blocks = (whom: string) =>
  by_sql(
    `UPDATE loginusers SET status = 'blocked' WHERE ${whom}`,
    `UPDATE loginusers SET status = 'approved' WHERE ${whom}`,
  );

const switched = (on: boolean) => () =>
  as_request(() => services_store(Object.fromEntries(SERVICE_KEYS.map((key) => [key, on]))));

/**
 * A way back may run only after its change: 'abc' becomes 'xabc', and SUBSTRING from 2 gives 'abc'
 * again, but run alone it would cut a real first character. The shuffle therefore moves whole
 * pairs.
 */
const CHANGES: Change[] = [
  blocks("username LIKE 'XS%' AND id % 3 = 0"),
  blocks("username LIKE 'XD%' AND id % 2 = 0"),
  by_sql(
    "UPDATE settings SET status = 'inactive' WHERE id > 1",
    "UPDATE settings SET status = 'active' WHERE id > 1",
  ),
  // Keys with a slip in them.
  by_sql("UPDATE apis SET api_key = CONCAT('x', api_key)", 'UPDATE apis SET api_key = SUBSTRING(api_key, 2)'),
  by_sql(
    "UPDATE settings SET gateway_api = REPLACE(gateway_api, 'demo', 'demu') WHERE id = 1",
    "UPDATE settings SET gateway_api = REPLACE(gateway_api, 'demu', 'demo') WHERE id = 1",
  ),
  [switched(false), switched(true)],
];

export async function change_and_take_back({ shuffled, below }: Dice): Promise<void> {
  for (const [change, back] of shuffled(CHANGES)) {
    await change();
    await sleep(500 + below(1500));
    await back();
  }
}
