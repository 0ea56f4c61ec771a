// Which providers an order went to, and what came of it. These rows decide about refunds, further attempts and reports; the
// two logs of an order are only read.

import { execute, exists, fetch_all, insert } from '../database/sql.ts';
import type { Order } from './orders.ts';
import type { ProviderResult } from './providers.ts';

type Attempt = {
  api_id: number;
  /** Null while its provider thinks, and for good where the service stopped meanwhile. */
  outcome: 'unsent' | 'silent' | 'refused' | 'answered' | null;
  /** The provider's number of the order; our id when it gave none. */
  txn_id: string;
};

const attempts_of = (order_id: string): Promise<Attempt[]> =>
  fetch_all('SELECT api_id, outcome, txn_id FROM order_attempts WHERE order_id = ? ORDER BY id', [order_id]);

const note_attempt = (order_id: string, api_id: number): Promise<number> =>
  insert('INSERT INTO order_attempts (order_id, api_id, began_at) VALUES (?, ?, NOW())', [order_id, api_id]);

/**
 * For the transaction that gives the order to another provider, before anything is sent there. The first attempt has its
 * row only since it ended: where it never did, whoever held the order counts as having got it.
 */
export async function begin_attempt(order_id: string, from: number | null, to: number): Promise<number> {
  const known = await attempts_of(order_id);
  if (from !== null && !known.some(({ api_id }) => api_id === from)) await note_attempt(order_id, from);
  return note_attempt(order_id, to);
}

function outcome_of({ status, unsent, silent }: ProviderResult): Attempt['outcome'] {
  if (unsent) return 'unsent';
  if (silent) return 'silent';
  return status === 'Failed' ? 'refused' : 'answered';
}

/** Writes what came of an attempt; `begun` is the row of one that was not the first. */
export const end_attempt = (
  order_id: string,
  api_id: number,
  answer: ProviderResult,
  begun?: number,
): Promise<number> =>
  begun
    ? execute('UPDATE order_attempts SET outcome = ?, txn_id = ? WHERE id = ?', [
        outcome_of(answer),
        answer.txnid,
        begun,
      ])
    : insert(
        'INSERT INTO order_attempts (order_id, api_id, began_at, outcome, txn_id) VALUES (?, ?, NOW(), ?, ?)',
        [order_id, api_id, outcome_of(answer), answer.txnid],
      );

/** In SQL, whether nobody can deliver order `r`: each provider has refused it or never got it. */
export const WITH_NOBODY = `(SELECT MIN(COALESCE(a.outcome IN ('unsent', 'refused'), 0)) FROM order_attempts a
  WHERE a.order_id = r.order_id) = 1`;

export const is_with_nobody = ({ order_id }: Pick<Order, 'order_id'>): Promise<boolean> =>
  exists(`recharges r WHERE r.order_id = ? AND ${WITH_NOBODY}`, [order_id]);

/** Whether this provider has said something to the order itself. */
export const has_answered = (order_id: string, api_id: number): Promise<boolean> =>
  exists('order_attempts WHERE order_id = ? AND api_id = ? AND outcome IS NOT NULL', [order_id, api_id]);

/** All who have had the order, or may have. */
export const receivers = async (order_id: string): Promise<Set<number>> =>
  new Set(
    (await attempts_of(order_id)).filter(({ outcome }) => outcome !== 'unsent').map(({ api_id }) => api_id),
  );

/** An operator's backup may be its main provider with another code: that one knows attempts before its last. */
async function earlier_attempts({ order_id, api_id }: Order): Promise<Attempt[]> {
  const here = (await attempts_of(order_id)).filter((one) => one.api_id === api_id);
  return here.slice(0, -1).filter(({ outcome }) => outcome !== 'unsent');
}

/** Whether the provider speaks of an attempt before the last one: it calls it by that one's number. */
export const is_old_news = async (order: Order, txnid: string): Promise<boolean> =>
  !['', order.order_id, order.txn_id].includes(txnid) &&
  (await earlier_attempts(order)).some(({ txn_id }) => txn_id === txnid);

/** Whether a report is about the last attempt. Where there were more, a failure has to name that one's transaction. */
export const is_about_last = async (
  order: Order,
  { state, said }: { state: string; said: string },
): Promise<boolean> =>
  state === 'success' ||
  (order.txn_id !== order.order_id && said.includes(`"${order.txn_id}"`)) ||
  (await earlier_attempts(order)).length === 0;
