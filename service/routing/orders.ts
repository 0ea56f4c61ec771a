import { execute, fetch_one, type Row } from '../database/sql.ts';
import { ApiException } from '../frame/answer.ts';
import { now } from '../frame/clock.ts';
import { cut } from '../frame/text.ts';

/** A row of `recharges`: one recharge or bill payment. */
export type Order = Row & {
  id: number;
  order_id: string;
  user_id: number;
  number: string;
  operator_id: string;
  operator: string;
  operator_type: string;
  amount: string;
  debit_amt: string;
  status: string;
  remark: string;
  ref_id: string;
  txn_id: string;
  /** The provider that holds the order now; null before the first attempt. */
  api_id: number | null;
  is_dispute: string;
  request_log: string;
  response_log: string;
  time: string;
};

/** The remark of an order until the request that sends it has heard from the provider. */
export const UNDER_PROCESS = 'Recharge Under Process';

export const order_by_row = (id: number): Promise<Order | undefined> =>
  fetch_one<Order>('SELECT * FROM recharges WHERE id = ?', [id]);

export const no_such_order = () => new ApiException('Transaction not found.', 'NOT_FOUND', 404);

/** A provider may answer with a whole error page; the log keeps its beginning. */
const LONGEST_LOG = 20_000;

/** A stuck order is asked about every few minutes for ten days; the log of one that is full takes no more. */
const FULL_LOGS = 1_000_000;

/** The time stands above each piece of both logs, so that an order's story can be told in order of time. */
const log_entry = (said: string): string => `[${now()}]\n${cut(said, LONGEST_LOG)}`;

/** Appends what was sent to a provider and what came back, each as a line of its own. A purchase always finds room. */
export const log_exchange = (
  order_id: string,
  request: string,
  response: string,
  txn_id: string | null = null,
): Promise<number> =>
  execute(
    `UPDATE recharges SET txn_id = COALESCE(?, txn_id), request_log = CONCAT_WS('\\n', NULLIF(request_log, ''), ?),
       response_log = CONCAT_WS('\\n', NULLIF(response_log, ''), ?)
     WHERE order_id = ? AND (? IS NOT NULL OR LENGTH(request_log) + LENGTH(response_log) < ${FULL_LOGS})`,
    [txn_id, log_entry(request), log_entry(response), order_id, txn_id],
  );

/** The provider was told that the customer did not get what it reported as done. */
export const mark_disputed = ({ id }: Pick<Order, 'id'>): Promise<number> =>
  execute("UPDATE recharges SET is_dispute = 'Yes' WHERE id = ? AND status = 'success'", [id]);
