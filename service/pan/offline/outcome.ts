import { atomic, fetch_all } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { lines_about } from '../../frame/cron.ts';
import { cut } from '../../frame/text.ts';
import { margin_shares } from '../../money/margins.ts';
import { type FinalState, order_with_buyer } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order } from '../../money/order-life.ts';
import { APPLICATION_COLUMNS, type Application, OFFLINE_APPLICATIONS } from './applications.ts';
import { paam_docs_forget } from './files.ts';
import { paam_configured } from './paam/key.ts';
import { paam_probe } from './paam/later-calls.ts';
import { paam_price_for, paam_settings } from './settings.ts';

/** What came with the end; what is missing stays as it is. */
export type News = Partial<Record<'ack_no' | 'ack_pdf' | 'prefill_url' | 'remark' | 'response_log', string>>;

/** Ends a pending application and tells what happened; null when it had ended before. */
export async function paam_settle(
  application: Application,
  state: FinalState,
  news: News = {},
): Promise<string | null> {
  const order = await order_with_buyer(OFFLINE_APPLICATIONS, application);
  const about = `${application.name} - ${order.order_id}`;
  const set = {
    ...news,
    ack_no: news.ack_no && cut(news.ack_no, 40),
    remark: cut(news.remark || (state === 'success' ? 'Application submitted' : 'Failed'), 250),
    updated_at: now(),
  };
  if (state === 'failed') {
    const moved = await atomic(async () => {
      const failed = await fail_order(order, { set, refund: `PAN application REFUND: ${about}` });
      // Megabytes that cost nobody anything would fill the disk. Whoever applies again sends them again.
      if (failed) await paam_docs_forget(order.order_id);
      return failed;
    });
    return moved ? 'pending -> failed, refunded' : null;
  }
  const shares = await margin_shares(order.owner, {
    parents: 5,
    price: (account) => paam_price_for(account, application.kind),
    paid: order.price,
    // The income report knows the service by these words.
    remark: () => `PAN application Commission: ${about}`,
  });
  return (await succeed_order(order, { set, shares })) ? 'pending -> success, commissions paid' : null;
}

/** Asks PAAM about a pending application. Only the administrator can fail one that PAAM does not know. */
export async function confirm_with_paam(application: Application): Promise<string> {
  if (application.status !== 'Pending') return ALREADY_PROCESSED;
  const found = await paam_probe(application);
  if (!found) return 'still pending';
  const done = await paam_settle(application, 'success', {
    ack_no: found.ack_no,
    prefill_url: cut(found.link, 500),
    remark: 'Confirmed by PAAM',
  });
  return done ?? ALREADY_PROCESSED;
}

/** Every question may cost a form's fee, so the job asks only where the desk has allowed it. */
export async function job_paam_apps(limit: number, over: AbortSignal): Promise<string[]> {
  if (!(await paam_configured())) return ['PAAM key is not set'];
  if (!paam_settings().auto_probe) return ['auto check is off'];
  const waiting = await fetch_all<Application>(
    `SELECT ${APPLICATION_COLUMNS} FROM paam_apps
     WHERE status = 'Pending' AND date_time BETWEEN ? - INTERVAL 10 DAY AND ? - INTERVAL 600 SECOND
     ORDER BY RAND() LIMIT ?`,
    [now(), now(), limit],
  );
  return lines_about(waiting, over, confirm_with_paam);
}
