// TezExchange takes few orders in a minute. Those for which there was no room wait here for a later one.

import { setTimeout as sleep } from 'node:timers/promises';
import { execute, exists, fetch_all, fetch_value } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import { seconds_since } from '../../frame/clock.ts';
import { at_stop } from '../../frame/cron.ts';
import type { Order } from '../orders.ts';
import { BUDGETS, has_budget } from './client.ts';

/** A customer stands in the shop. Until then nobody else decides about the order: it counts as being sent. */
const LONGEST_SECONDS = 100;

const ASK_AGAIN_MS = 1000;

/** Whoever has stopped asking died with his process. */
const WAITS = 'w.had_at IS NULL AND w.asked_at > NOW(3) - INTERVAL 5 SECOND';

export const is_line_empty = async (): Promise<boolean> => !(await exists(`tez_turns w WHERE ${WAITS}`));

/** An order for which there was room at once. */
export const note_turn = (order_id: string): Promise<number> =>
  execute(
    `INSERT INTO tez_turns (order_id, user_id, asked_at, had_at)
     VALUES (?, (SELECT user_id FROM recharges WHERE order_id = ?), NOW(3), NOW(3))
     ON DUPLICATE KEY UPDATE had_at = VALUES(had_at)`,
    [order_id, order_id],
  );

/** How many of the account's last turns brought nothing but a refusal. */
async function refused_in_a_row(user_id: number): Promise<number> {
  const ended = await fetch_all<Pick<Order, 'status'>>(
    `SELECT r.status FROM tez_turns h JOIN recharges r ON r.order_id = h.order_id
     WHERE h.user_id = ? AND h.had_at IS NOT NULL AND r.status <> 'pending' ORDER BY h.had_at DESC LIMIT ?`,
    [user_id, BUDGETS.order],
  );
  const delivered = ended.findIndex(({ status }) => status !== 'failed');
  return delivered < 0 ? ended.length : delivered;
}

const join_line = async ({ order_id, user_id }: Order): Promise<number> =>
  execute(
    `INSERT INTO tez_turns (order_id, user_id, refused, asked_at) VALUES (?, ?, ?, NOW(3))
     ON DUPLICATE KEY UPDATE refused = VALUES(refused), asked_at = VALUES(asked_at)`,
    [order_id, user_id, await refused_in_a_row(user_id)],
  );

/**
 * Where the order stands. However many orders somebody sends, each of the others has his turn between two of them. Among
 * those, whoever had none for the longest time is next. A refused order costs nothing, so a few accounts could fill the
 * line with them: after two in a row, a mistake is no longer likely, and the account stands behind all others for a while.
 */
const place_of = (order_id: string): Promise<number | undefined> =>
  fetch_value(
    `WITH waiting AS (
       SELECT w.order_id, w.id, w.refused, ROW_NUMBER() OVER (PARTITION BY w.user_id ORDER BY w.id) AS his_nth,
         (SELECT MAX(h.had_at) FROM tez_turns h WHERE h.user_id = w.user_id) AS last_turn
       FROM tez_turns w WHERE ${WAITS}),
     line AS (
       SELECT order_id, ROW_NUMBER() OVER (ORDER BY
         refused > 1 AND last_turn > NOW(3) - INTERVAL 5 * refused MINUTE, his_nth, last_turn, id) AS place
       FROM waiting)
     SELECT place FROM line WHERE order_id = ?`,
    [order_id],
  );

/**
 * Resolves when the order may be sent; false when it would wait too long, or the service stops. No more wait than go in a
 * minute: the last ones would wait in vain, and all of them ask the database where they stand.
 */
export async function has_turn(order: Order): Promise<boolean> {
  let place: number | undefined;
  do {
    await join_line(order);
    // At first so that its seller reads that it waits before he reads how it ended.
    await sleep(ASK_AGAIN_MS);
    place = await place_of(order.order_id);
    if (place === 1 && (await has_budget('order'))) {
      await execute('UPDATE tez_turns SET had_at = NOW(3) WHERE order_id = ?', [order.order_id]);
      return true;
    }
  } while (!at_stop.aborted && (place ?? 0) <= BUDGETS.order && seconds_since(order.time) < LONGEST_SECONDS);
  await execute('DELETE FROM tez_turns WHERE order_id = ?', [order.order_id]);
  return false;
}

/** Turns of an hour ago make no difference any more. */
export const forget_turns = (): Promise<unknown> =>
  in_steps('DELETE FROM tez_turns WHERE asked_at < NOW() - INTERVAL 1 HOUR');
