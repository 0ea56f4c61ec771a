// Which providers an order went to, and what came of it. These rows decide about refunds, further attempts and reports; the
// two logs of an order are only read.

import { exists, fetch_all } from '../database/sql.ts';
import type { Write } from '../database/writes.ts';
import type { Order } from './orders.ts';

/** It never left, nothing came back, something did, or its provider refused it and the backup got it. */
export type Outcome = 'unsent' | 'silent' | 'answered' | 'refused';

type Attempt = {
  api_id: number;
  /** Null while its provider thinks, and for good where the service stopped meanwhile or nobody could read the answer. */
  outcome: Outcome | null;
  /** The provider's number of the order. */
  txn_id: string;
};

const attempts_of = (order_id: string): Promise<Attempt[]> =>
  fetch_all('SELECT api_id, outcome, txn_id FROM order_attempts WHERE order_id = ? ORDER BY id', [order_id]);

/** For the change that gives the order to a provider, before anything is sent there. The log writes what came of it. */
export const attempt_at = (order_id: string, api_id: number): Write => ({
  sql: 'INSERT INTO order_attempts (order_id, api_id, began_at) VALUES (?, ?, NOW())',
  values: [order_id, api_id],
});

/** For the same change after a clear refusal. */
export const refused_before = (order_id: string): Write => ({
  sql: "UPDATE order_attempts SET outcome = 'refused' WHERE order_id = ? AND COALESCE(outcome, '') <> 'unsent'",
  values: [order_id],
});

/** And when it is sent again: an older portal leaves no row where it has sent its orders. */
export const had_before = (order_id: string, api_id: number): Write => ({
  sql: `INSERT INTO order_attempts (order_id, api_id, began_at)
        SELECT ?, ?, NOW() FROM DUAL WHERE NOT EXISTS (SELECT 1 FROM order_attempts WHERE order_id = ?)`,
  values: [order_id, api_id, order_id],
});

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
