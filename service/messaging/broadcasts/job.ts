import { fetch_all } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import { in_time } from '../../frame/cron.ts';
import { error_text } from '../../frame/log.ts';
import { ABANDONED, notice_deliver, notice_finish } from './delivery.ts';

const OLD_ROWS = ['created_at < NOW() - INTERVAL 90 DAY', 'deleted_at < NOW() - INTERVAL 7 DAY'];

/** Sends the broadcasts that are due, finishes those that a crash left half done, and tidies the inboxes. */
export async function job_notices(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<{ id: number; status: string }>(
    `SELECT id, status FROM app_notices WHERE (status = 'scheduled' AND send_at <= NOW()) OR (${ABANDONED})
     ORDER BY send_at, id LIMIT 5`,
  );
  const lines: string[] = [];
  for (const { id, status } of in_time(due, over)) {
    const delivery = status === 'scheduled' ? notice_deliver(id) : notice_finish(id);
    lines.push(`${id}: ${await delivery.then(({ recipients }) => `sent to ${recipients}`, error_text)}`);
  }
  let cleaned = 0;
  for (const old of OLD_ROWS) cleaned += await in_steps(`DELETE FROM app_notif WHERE ${old}`, [], over);
  return cleaned > 0 ? [...lines, `cleaned ${cleaned} old inbox rows`] : lines;
}
