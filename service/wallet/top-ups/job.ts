import { paise, short_rupees } from '../../../contract/money.ts';
import { fetch_all } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import { failure_line, in_time } from '../../frame/cron.ts';
import { log } from '../../frame/log.ts';
import type { AfterCredit } from './credit.ts';
import { is_open, TOP_UPS, type TopUp } from './order.ts';
import { type Settled, settle_top_up } from './settle.ts';

function in_words({ top_up, changed }: Settled): string {
  if (is_open(top_up)) return 'still pending';
  if (top_up.status !== 'success') return 'failed';
  return changed ? `credited ${short_rupees(paise(top_up.amount))}` : 'already credited';
}

/**
 * Asks about some open top-ups whose members have had time to pay, all at once so that a silent gateway holds up
 * no other, and closes those that nobody paid in three days.
 */
export async function job_wallet_orders(after_credit: AfterCredit, over: AbortSignal, limit = 10) {
  const due = await fetch_all<TopUp>(
    `${TOP_UPS} AND status = 'process'
     AND date_time BETWEEN NOW() - INTERVAL 3 DAY AND NOW() - INTERVAL 180 SECOND ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  const lines = await Promise.all(
    Array.from(in_time(due, over), async (top_up) => {
      const done = await settle_top_up(top_up, after_credit).then(in_words, (error) => {
        log('addmoney', error, `status check of ${top_up.orderid}:`);
        return failure_line(error);
      });
      return `${top_up.orderid}: ${done}`;
    }),
  );
  await in_steps(
    `UPDATE paymentreq SET status = 'failed', remark = 'Payment not completed'
     WHERE mode = 'ONLINE' AND status = 'process' AND date_time < NOW() - INTERVAL 3 DAY`,
  );
  return lines;
}
