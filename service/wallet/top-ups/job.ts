import { paise, short_rupees } from '../../../contract/money.ts';
import { fetch_all } from '../../database/sql.ts';
import { seconds_since } from '../../frame/clock.ts';
import { by_chance, lines_by_company, MOST_ASKED } from '../../frame/cron.ts';
import { log } from '../../frame/log.ts';
import { failed, PENDING } from '../gateways/gateway.ts';
import type { AfterCredit } from './credit.ts';
import { is_open, SECOND_CHANCE, TOP_UPS, type TopUp } from './order.ts';
import { apply_check, job_check_online_order, type Settled } from './settle.ts';

/** So many failed orders of a gateway are asked about in one run. */
const FAILED_ONES = 40;

/** So long may an order stay unpaid. */
const DAYS_TO_PAY = 3;

type Due = TopUp & { order_id: string; place: number };

/** Four open ones for each failed one: a slow gateway answers about few before the run is over. */
const turn = ({ place, status }: Due) => (status === 'failed' ? place * 4 : place);

/** By chance, and so many of each gateway: most open orders are pages that nobody ever paid. */
const drawn = (which: string, most: number) =>
  fetch_all<Due>(
    `SELECT *, COALESCE(NULLIF(orderid, ''), reference) AS order_id FROM (
       SELECT t.*, ROW_NUMBER() OVER (PARTITION BY bank ORDER BY ${by_chance('date_time')}) AS place
       FROM (${TOP_UPS} AND ${which}) t) drawn
     WHERE place <= ?`,
    [most],
  );

function in_words({ top_up, changed }: Settled): string | undefined {
  if (is_open(top_up)) return 'still pending';
  if (top_up.status !== 'success') return changed ? 'failed' : undefined;
  return changed ? `credited ${short_rupees(paise(top_up.amount))}` : 'already credited';
}

/** Asks the gateway, for an order that had its time to be paid once more before it is closed. */
async function look(top_up: TopUp, after_credit: AfterCredit): Promise<string | undefined> {
  const is_late = is_open(top_up) && seconds_since(top_up.date_time) > DAYS_TO_PAY * 86_400;
  const check = await job_check_online_order(top_up).catch((error) => {
    if (!is_late) throw error;
    log('addmoney', error, `last look at ${top_up.orderid}:`);
    return PENDING;
  });
  const is_over = is_late && check.state === 'pending';
  return in_words(await apply_check(top_up, is_over ? failed('Payment not completed') : check, after_credit));
}

/**
 * Asks about open top-ups whose members have had time to pay, until the run is over, and about some that have failed:
 * their members may have tried again.
 */
export async function job_wallet_orders(after_credit: AfterCredit, over: AbortSignal): Promise<string[]> {
  const open = await drawn(`status = 'process' AND date_time <= NOW() - INTERVAL 180 SECOND`, MOST_ASKED);
  const failed_ones = await drawn(
    `status = 'failed' AND failed_at_gateway = 1 AND date_time > NOW() - INTERVAL ${SECOND_CHANCE} HOUR`,
    FAILED_ONES,
  );
  return lines_by_company(
    [...failed_ones, ...open].sort((one, other) => turn(one) - turn(other)),
    ({ bank }) => bank,
    over,
    (top_up) => look(top_up, after_credit),
  );
}
