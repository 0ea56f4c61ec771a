// Whoever has paid his fee may have closed the page, and the webhook may not be set up, or get lost: then nobody but us
// asks about his order.

import { execute, fetch_all } from '../../database/sql.ts';
import { seconds_since } from '../../frame/clock.ts';
import { AT_ONCE, by_chance, lines_about, MOST_ASKED } from '../../frame/cron.ts';
import { error_text } from '../../frame/log.ts';
import { activation_settle, type Settlement } from './settle.ts';

type Open = { order_id: string; created_at: string };

const DAYS_TO_PAY = 3;

export const keep_asking_about = (order_id: string): Promise<number> =>
  execute('INSERT INTO activation_orders (order_id, created_at) VALUES (?, NOW())', [order_id]);

async function look({ order_id, created_at }: Open): Promise<string | undefined> {
  const is_late = seconds_since(created_at) > DAYS_TO_PAY * 86_400;
  const { unpaid, message } = await activation_settle(order_id).catch((error): Partial<Settlement> => {
    if (!is_late) throw error;
    return { message: error_text(error) };
  });
  if (unpaid && !is_late) return undefined;
  await execute('DELETE FROM activation_orders WHERE order_id = ?', [order_id]);
  return unpaid ? undefined : message;
}

export async function job_activations(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Open>(
    `SELECT order_id, created_at FROM activation_orders WHERE created_at <= NOW() - INTERVAL 3 MINUTE
     ORDER BY ${by_chance('created_at')} LIMIT ?`,
    [MOST_ASKED],
  );
  return lines_about(due, over, look, AT_ONCE);
}
