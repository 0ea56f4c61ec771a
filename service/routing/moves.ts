import { atomic, changes_row } from '../database/sql.ts';
import { cut } from '../frame/text.ts';
import { commission_shares, pay_commissions, type Sale } from '../money/commission.ts';
import type { Owner } from '../money/ledger.ts';
import { refund_charge } from './charges.ts';
import type { Order } from './orders.ts';

export type FinalState = 'success' | 'failed';

/** A pending order as the caller knows it. */
type Pending = Pick<Order, 'order_id' | 'api_id' | 'debit_amt'>;

/** What the order says at its end; without a reference it keeps the one it has. */
type End = { ref_id?: string; remark: string };

/**
 * Of all who learn the end of an order at once, one changes its row and goes on to move the money.
 * A provider that no longer holds the order has nothing to say.
 */
const leave_pending = ({ order_id, api_id }: Pending, to: FinalState, { ref_id, remark }: End) =>
  changes_row(
    `UPDATE recharges SET status = ?, remark = ?, ref_id = COALESCE(?, ref_id)
     WHERE order_id = ? AND status = 'pending' AND api_id <=> ?`,
    [to, cut(remark, 500), ref_id === undefined ? null : cut(ref_id, 100), order_id, api_id],
  );

/** Pays those above the seller; a sale without a rate column pays nobody. Tells whether it was this call that moved the order. */
export async function succeed_pending(
  order: Pending,
  end: End,
  seller: Owner,
  sale: Sale | null,
): Promise<boolean> {
  const shares = sale ? await commission_shares(seller, sale) : [];
  return atomic(async () => {
    if (!(await leave_pending(order, 'success', end))) return false;
    if (sale) await pay_commissions(shares, sale);
    return true;
  });
}

/** Gives the money back, with the words for the wallet's history. */
export const fail_pending = (order: Pending, end: End, owner: Owner, words: string): Promise<boolean> =>
  atomic(async () => {
    if (!(await leave_pending(order, 'failed', end))) return false;
    await refund_charge(owner, order, words);
    return true;
  });
