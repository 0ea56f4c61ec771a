import { sale_history } from '../../contract/recharge.ts';
import type { Condition } from '../database/conditions.ts';
import { changes_row, fetch_one } from '../database/sql.ts';
import { ApiException } from '../frame/answer.ts';
import { seconds_since } from '../frame/clock.ts';
import { has_older_portal } from '../frame/config.ts';
import type { OrderKind } from '../money/order-kind.ts';

/** A row of `recharges`: one recharge or bill payment. */
export type Order = {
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
  /** 1 once an administrator has made it successful after it had failed. */
  overruled: number;
  /** 1 in what we sold; null in what an older portal on the same database did. */
  ours: number | null;
  request_log: string;
  response_log: string;
  /** When it was sold, and the day of that; `time` moves when it is sent again. */
  date_time: string;
  date: string;
  time: string;
};

/** Bills stand in the same table; each is debited under its bare id and under its category as mode. */
export const RECHARGES: OrderKind = {
  table: 'recharges',
  owner: 'user_id',
  price: 'debit_amt',
  words: { pending: ['pending'], success: ['success'], failed: ['failed'] },
  mode: 'RECHARGE',
  prefix: { debit: 'TXN', shares: 'TXN' },
};

/** The remark of an order until the request that sends it has heard from the provider. */
export const UNDER_PROCESS = 'Recharge Under Process';

/** The same for a bill. */
export const PAYMENT_PROCESSING = 'Payment Processing...';

/** What was sold, as a sentence about it begins. */
export const thing_sold = ({ operator_type }: Pick<Order, 'operator_type'>): 'Recharge' | 'Bill payment' =>
  sale_history(operator_type) === 'bills' ? 'Bill payment' : 'Recharge';

export const order_by_row = (id: number): Promise<Order | undefined> =>
  fetch_one<Order>('SELECT * FROM recharges WHERE id = ?', [id]);

/** Holds while the order is with whom the caller knows it, be it nobody: an older portal writes 0 for that. */
export const held_by = (api_id: number | null): Condition => ['NULLIF(api_id, 0) <=> ?', api_id];

const A_DAY = 86_400;

/**
 * Sold by an older portal on the same database, which asks about it and gives its money back: if both did, it would come
 * twice. What that portal has left open for a day we ask about too, where we know its provider.
 */
export const is_theirs = ({ ours, api_id, time }: Pick<Order, 'ours' | 'api_id' | 'time'>): boolean =>
  has_older_portal() && ours === null && (api_id === null || seconds_since(time) < A_DAY);

export const no_such_order = () => new ApiException('Transaction not found.', 'NOT_FOUND', 404);

export const is_disputed = ({ is_dispute }: Pick<Order, 'is_dispute'>): boolean =>
  is_dispute.toLowerCase() === 'yes';

/** A complaint is open, accepted or rejected; an order has one at most. */
const COMPLAINTS = ['Yes', 'Success', 'Rejected'];

export const was_disputed = ({ is_dispute }: Pick<Order, 'is_dispute'>): boolean =>
  COMPLAINTS.some((mark) => mark.toLowerCase() === is_dispute.toLowerCase());

/** The same in SQL. */
export const WAS_DISPUTED = `is_dispute IN ('${COMPLAINTS.join("', '")}')`;

/** The seller says that the customer did not get it. False when the order was disputed before, or is not successful. */
export const mark_disputed = (id: number): Promise<boolean> =>
  changes_row(
    `UPDATE recharges SET is_dispute = 'Yes' WHERE id = ? AND status = 'success' AND (${WAS_DISPUTED}) IS NOT TRUE`,
    [id],
  );
