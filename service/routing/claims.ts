import { execute, fetch_all, fetch_one, fetch_value, insert } from '../database/sql.ts';
import { throttle, within_limit } from '../frame/limits.ts';
import { cut } from '../frame/text.ts';
import type { FinalState, OrderState } from '../money/order-kind.ts';
import { backup_mark, has_received, log_heard, log_report, NOT_SENT } from './order-log.ts';
import type { Order } from './orders.ts';
import type { Provider, StatusCheckResult } from './providers.ts';

/**
 * What a provider says about the end of an order. `said` holds all fields of a report as a JSON object, and of
 * an answer, which the order's log has already, only the transaction.
 */
export type Claim = { state: FinalState; opid: string; message: string; said: string };

/**
 * An operator's backup may be its main provider with another code: that one knows two attempts at the order, unless the
 * first never left.
 */
function asked_twice({ api_id, request_log }: Order): boolean {
  const [first = '', second] = api_id === null ? [] : request_log.split(backup_mark(api_id, api_id));
  return second !== undefined && !first.includes(` Request - ${NOT_SENT}`);
}

/** A failure can be the old news of the first attempt, unless it names the transaction of the second. */
export const speaks_of_last_attempt = (
  order: Order,
  { state, said }: Pick<Claim, 'state' | 'said'>,
): boolean =>
  state === 'success' ||
  !asked_twice(order) ||
  (order.txn_id !== order.order_id && said.includes(`"${order.txn_id}"`));

/** True when an answer about the order names another transaction than the one of the last attempt. */
export const speaks_of_first_attempt = (order: Order, txnid: string): boolean =>
  asked_twice(order) && txnid !== '' && order.txn_id !== order.order_id && txnid !== order.txn_id;

/** What came back for the first attempt, without the reports that came since. */
const first_answer = ({ response_log }: Order): string =>
  (response_log.split(/^\[[-\d: ]+\]\n/m)[1] ?? '').replace(/^\[.* callback received: .*$/gm, '');

/** True for the transaction that was refused before the last attempt, where the answer to that one got lost. */
export const was_refused_before = (order: Order, txnid: string): boolean =>
  !['', order.order_id].includes(txnid) &&
  order.txn_id === order.order_id &&
  asked_twice(order) &&
  new RegExp(`(?<![\\w-])${RegExp.escape(txnid)}(?![\\w-])`).test(first_answer(order));

/**
 * Counts a report about an order that exists, once its proof holds where one is asked for. What strangers make up
 * counts by their address alone, or they could silence a provider.
 */
export async function count_report({ order_id }: Pick<Order, 'order_id'>, api_id: number): Promise<void> {
  await throttle(`cb:order:${api_id}:${order_id}`, 30, 3600);
  await throttle(`cb:api:${api_id}`, 1200, 60);
}

/**
 * Anybody may report, and a provider answers only so many questions. The scheduled check asks about the other orders:
 * about those that wait in any case, and about the others since somebody has denied how they ended.
 */
export const may_ask_at_once = async ({ order_id, api_id, status }: Order): Promise<boolean> =>
  (await within_limit(`cb:ask:${api_id}:${order_id}`, 1, 300)) &&
  (status.toLowerCase() === 'pending' || (await within_limit(`cb:ask:${api_id}`, 3, 60)));

/**
 * Whoever has lost the order to another provider may have delivered it all the same, and then we pay both. It moves no
 * money, but the order's story tells the office. False when the order never was there.
 */
export async function note_former_success(
  order_id: string,
  former: Pick<Provider, 'api_id' | 'api_name'>,
  line: string,
): Promise<boolean> {
  const order = await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [order_id]);
  if (!order || !has_received(order, former)) return false;
  await count_report(order, former.api_id);
  await log_heard(order, line);
  return true;
}

/** Keeps a proven claim for the scheduled check, whatever becomes of who hears it now. */
export const keep_claim = (
  { order_id, api_id }: Pick<Order, 'order_id' | 'api_id'>,
  { state, opid, message, said }: Omit<Claim, 'state'> & { state: OrderState },
): Promise<number> =>
  insert(
    `INSERT INTO callback_claims (order_id, api_id, state, opid, message, said, received_at)
     VALUES (?, ?, ?, ?, ?, ?, NOW())`,
    [order_id, api_id, state, cut(opid, 60), cut(message, 200), cut(said, 1500)],
  );

/**
 * Notes that somebody denies a success, or says that a refunded order was delivered after all. Anybody could: it is a
 * reason to ask the provider, and nothing else.
 */
export async function keep_doubt(order: Order, state: OrderState): Promise<void> {
  if (state === 'failed' || (state === 'success' && order.status.toLowerCase() === 'failed'))
    await keep_claim(order, { state, opid: '', message: '', said: '' });
}

/** Notes that a successful order has something to come from its provider, so that the scheduled check goes on asking. */
export const keep_asking = (order: Pick<Order, 'order_id' | 'api_id'>): Promise<number> =>
  keep_claim(order, { state: 'pending', opid: '', message: '', said: '' });

/** The last word that the order's provider sent about its last attempt; nothing when the order says the same. */
export async function claimed_state(order: Order, provider: Provider): Promise<StatusCheckResult | null> {
  const claims = await fetch_all<Claim & { received_at: string }>(
    `SELECT state, opid, message, said, received_at FROM callback_claims
     WHERE order_id = ? AND api_id = ? AND said <> '' ORDER BY id DESC`,
    [order.order_id, order.api_id],
  );
  const claim = claims.find((one) => speaks_of_last_attempt(order, one));
  if (!claim || claim.state === order.status.toLowerCase()) return null;
  const { state, opid, message, said, received_at } = claim;
  if (said.startsWith('{')) await log_report(order, provider, said, received_at);
  return { status: state, opid, message };
}

/** The latest claim about the order, in whatever words; 0 when there is none. */
export const last_claim = async ({ order_id }: Pick<Order, 'order_id'>): Promise<number> =>
  (await fetch_value<number | null>('SELECT MAX(id) FROM callback_claims WHERE order_id = ?', [order_id])) ??
  0;

/** Once somebody has decided about the order, earlier claims must not undo it; `last` is the latest that he knew. */
export const forget_claims = (
  { order_id }: Pick<Order, 'order_id'>,
  last = Number.MAX_SAFE_INTEGER,
): Promise<number> => execute('DELETE FROM callback_claims WHERE order_id = ? AND id <= ?', [order_id, last]);

/** After ten days no order waits for them any more. */
export const forget_old_claims = (): Promise<number> =>
  execute('DELETE FROM callback_claims WHERE received_at < NOW() - INTERVAL 11 DAY');
