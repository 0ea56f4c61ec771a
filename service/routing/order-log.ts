// An order has two logs: what was sent to its providers, and what came back. provider-events.ts reads them.

import { fitting, width_of } from '../database/columns.ts';
import type { Condition } from '../database/conditions.ts';
import { execute } from '../database/sql.ts';
import { now } from '../frame/clock.ts';
import { cut } from '../frame/text.ts';
import type { Outcome } from './attempts.ts';
import type { Order } from './orders.ts';
import type { Provider } from './providers.ts';

/** A provider may answer with a whole error page; the log keeps its beginning. */
const LONGEST_ENTRY = 20_000;

/** A stuck order is asked about every few minutes for ten days; the log of one that is full takes no more. */
const FULL_LOGS = 1_000_000;

/** The time stands above each entry, so that the order's story can be told in order of time. */
const entry = (said: string): string => `[${now()}]\n${cut(said, LONGEST_ENTRY)}`;

type Exchange = {
  provider: Pick<Provider, 'api_name'>;
  /** Hubble's purchases are called "Order". */
  what: 'Recharge' | 'Order' | 'Status' | 'Dispute';
  sent: string;
  came: string;
  /** What the provider calls the order that it has just taken. */
  txn_id?: string | null;
  /** What came of a purchase. */
  outcome?: Outcome;
};

type Log = 'request_log' | 'response_log';

/** JSON leaves them as they are, and whoever looks for the beginning of a line finds one behind them. */
const without_odd_breaks = (text: string): string => text.replace(/[\u2028\u2029]/g, ' ');

/** In SQL, a log with one more entry. Where an older portal made the column, it may be short and keeps what fits. */
export const with_entry = (log: Log, text: string): Condition => [
  `LEFT(CONCAT_WS('\\n', NULLIF(${log}, ''), ?), ${width_of(`recharges.${log}`)})`,
  fitting(`recharges.${log}`, without_odd_breaks(text)),
];

/** Appends what was sent to a provider and what came back. A purchase always finds room. */
export function log_exchange(
  order_id: string,
  { provider: { api_name }, what, sent, came, txn_id = null, outcome }: Exchange,
): Promise<number> {
  const [request, ...asked] = with_entry('request_log', entry(`${api_name} ${what} Request - ${sent}`));
  const [response, ...told] = with_entry('response_log', entry(`${api_name} ${what} Response - ${came}`));
  const full = Math.min(FULL_LOGS, width_of('recharges.request_log') / 2);
  const attempt = outcome
    ? {
        row: 'LEFT JOIN order_attempts a ON a.order_id = r.order_id AND a.api_id = r.api_id AND a.outcome IS NULL',
        end: ", a.outcome = ?, a.txn_id = COALESCE(?, '')",
        values: [outcome, txn_id],
      }
    : { row: '', end: '', values: [] };
  return execute(
    `UPDATE recharges r ${attempt.row}
     SET r.txn_id = COALESCE(?, r.txn_id), request_log = ${request}, response_log = ${response} ${attempt.end}
     WHERE r.order_id = ? AND (? OR COALESCE(LENGTH(request_log), 0) + COALESCE(LENGTH(response_log), 0) < ?)`,
    [txn_id, ...asked, ...told, ...attempt.values, order_id, Number(outcome !== undefined), full],
  );
}

/** Adds a line about a report to the order's log, unless the log is long. */
export function log_heard({ id }: Pick<Order, 'id'>, line: string): Promise<number> {
  const [log, ...values] = with_entry('response_log', cut(line, 1500));
  return execute(
    `UPDATE recharges SET response_log = ${log} WHERE id = ? AND CHAR_LENGTH(COALESCE(response_log, '')) < 20000`,
    [...values, id],
  );
}

/** Writes a report as it came. */
export const log_report = (
  order: Pick<Order, 'id'>,
  { api_name }: Pick<Provider, 'api_name'>,
  said: string,
  at = now(),
): Promise<number> => log_heard(order, `[${at}][${api_name || 'api'}] callback received: ${said}`);

/** How the log tells that the first provider refused the order and the backup got it. */
export const backup_mark = (from: number, to: number): string => `[api ${from}] -> [backup api ${to}]`;

const resent = (api_id: number | null): string => `[resend api ${api_id ?? ''}]`;

/** How the log tells that an administrator sent the order to another provider. */
export const resend_mark = (from: number | null, to: number | null): string =>
  `${resent(from)} -> ${resent(to)} ${now()}`;

/** How the request of an order begins that never left. */
export const NOT_SENT = 'not sent';

/** And of one that left and got no answer. */
export const NO_REPLY = 'no reply';

/** The same of a complaint that its provider never got, or did not take. */
export const NOT_TAKEN = 'not taken';

/** Whether the office alone looks after an order's open complaint, as a column of `r`. */
export const DISPUTE_UNTAKEN = `IF(r.is_dispute = 'Yes', r.request_log LIKE '% Dispute Request - ${NOT_TAKEN}%', 0)`;
