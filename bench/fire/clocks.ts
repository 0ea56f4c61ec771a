import { execute, fetch_all } from '../../service/database/sql.ts';
import type { Payment } from '../../simulators/gateways/till.ts';
import type { Stage } from './stage.ts';

/** The times by which the jobs decide whether to look at a row. */
const TIMES: Array<[table: string, column: string, which?: string]> = [
  // An intent finds its order only among those that are younger.
  ['recharge_intents', 'created_at'],
  ['recharges', 'time', "status = 'pending'"],
  ['recharge_intents', 'updated_at', "state = 'running'"],
  ['activation_orders', 'created_at'],
  ['mk_log', 'created_at'],
  ['gift_orders', 'created_at'],
  ['gift_orders', 'asked_at'],
  ['gift_orders', 'updated_at'],
  ['ekycpancard', 'date_time'],
  ['paam_apps', 'date_time'],
  ['couponreq', 'date_time'],
  ['imb_accounts', 'date_time'],
  ['partner_orders', 'created_at'],
  ['partner_psa', 'created_at'],
  ['paymentreq', 'date_time', "mode = 'INSURANCE'"],
];

/** How often an hour was skipped. It counts from the moment at which the workers are killed for it. */
export const skipped = { hours: 0 };

/** For a recharge whose customer has his answer: now its shop may complain, and the office send it again. */
export const make_old = (order_id: string) =>
  execute('UPDATE recharges SET time = time - INTERVAL 10 MINUTE WHERE order_id = ?', [order_id]);

/** Makes what happened before the moment more than an hour old, once: the longest that any job waits. */
export async function set_times_back(moment: string): Promise<void> {
  const set_back = (table: string, column: string, to: string, which = 'TRUE') =>
    execute(
      `UPDATE ${table} SET ${column} = ${to} WHERE ${which} AND ${column} < ? AND ${column} > ? - INTERVAL 1 HOUR`,
      [moment, moment],
    );
  for (const [table, column, which] of TIMES)
    await set_back(table, column, `${column} - INTERVAL 65 MINUTE`, which);
  await execute(
    `UPDATE loginusers SET psanew_vle_req_response = JSON_SET(psanew_vle_req_response, '$.time', ? - INTERVAL 1 HOUR)
     WHERE psanew_vle_id_status = 'pending' AND JSON_VALUE(psanew_vle_req_response, '$.time') < ?`,
    [moment, moment],
  );
  // One gateway finds an order only under its own day.
  const earlier_that_day = 'GREATEST(date_time - INTERVAL 65 MINUTE, DATE(date_time))';
  await set_back('paymentreq', 'date_time', earlier_that_day, "mode = 'ONLINE' AND status = 'process'");
}

const DAYS_AWAY = 4;

/** The scheduler stays away for days, and some pay meanwhile: they still get their money when it comes back. */
export async function let_scheduler_stay_away({ outside, simulators }: Stage): Promise<void> {
  const open = "mode = 'ONLINE' AND status = 'process'";
  const top_ups = await fetch_all(`SELECT orderid, bank FROM paymentreq WHERE ${open}`);
  const waiting = top_ups.map(({ orderid }) => orderid);
  // PayU hears of an order from its payer's browser, and that may have been cut off.
  for (const [at, { orderid: order, bank }] of top_ups.entries())
    if (at % 20 === 0 && bank !== 'PayU') await simulators.control('/pay', { order, report: '0' });
  await execute(`UPDATE paymentreq SET date_time = date_time - INTERVAL ${DAYS_AWAY} DAY WHERE ${open}`);
  // This gateway finds an order only under its own day.
  for (const payment of outside.book<Payment[]>('upigateway-payments'))
    if (waiting.includes(payment.order))
      payment.at = new Date(Date.parse(payment.at) - DAYS_AWAY * 86_400_000).toISOString();
}
