import { paise } from '../../contract/money.ts';
import { all_of, type Condition } from '../database/conditions.ts';
import type { Write } from '../database/writes.ts';
import { commission_shares, type Sale } from '../money/commission.ts';
import type { Owner } from '../money/ledger.ts';
import type { FinalState, OrderKind, PaidOrder } from '../money/order-kind.ts';
import { fail_order, succeed_at_once, succeed_order } from '../money/order-life.ts';
import { no_recharge_claim, promo_after_recharge } from '../money/promo/bonus.ts';
import { held_by, type Order, RECHARGES, WAS_DISPUTED } from './orders.ts';

/** A pending order as the caller knows it. */
type Pending = Pick<Order, 'order_id' | 'api_id' | 'debit_amt'> & { ours?: Order['ours'] };

export type Moved = false | 'moved' | 'moved with bonus';

/** What the order says at its end; without a reference it keeps the one it has. */
type End = { ref_id?: string; remark: string };

/** An older portal may have paid the chain when it sold the order. */
const THEIRS: OrderKind = { ...RECHARGES, early_shares: true };

export const paid_recharge = ({ order_id, debit_amt, ours }: Pending, owner: Owner): PaidOrder => ({
  kind: ours === null ? THEIRS : RECHARGES,
  order_id,
  owner,
  price: paise(debit_amt),
});

/**
 * A complaint is over when its order gets another end, also one that came after the row was read, and says what the
 * money says: accepted once the order has failed, rejected when it counts as successful again.
 */
export const complaint_after = (end: FinalState): Condition => [
  `IF(${WAS_DISPUTED}, ?, is_dispute)`,
  end === 'failed' ? 'Success' : 'Rejected',
];

/** A provider that no longer holds the order has nothing to say. */
const by_its_provider = ({ api_id }: Pending, { ref_id, remark }: End) => ({
  set: { remark, ref_id },
  only: held_by(api_id),
});

/**
 * Pays the seller's bonus and those above him; a sale without a rate column pays nobody. With the notice for a
 * seller who waits for his answer, all of it is one statement, unless he has claimed a promotion. Tells whether it
 * was this call that moved the order, and whether a bonus may have changed his wallet.
 */
export async function succeed_pending(
  order: Pending,
  end: End,
  seller: Owner,
  sale: Sale | null,
  notice?: Write[],
): Promise<Moved> {
  const paid = paid_recharge(order, seller);
  const { set, only } = by_its_provider(order, end);
  const shares = sale ? await commission_shares(paid, sale) : [];
  if (notice) {
    const without_bonus = all_of([only, no_recharge_claim(seller)]);
    if (await succeed_at_once(paid, { set, only: without_bonus }, shares, notice)) return 'moved';
  }
  const before_shares = await promo_after_recharge(seller, order.order_id);
  const moved = await succeed_order(paid, { set, only, shares, before_shares }, notice);
  return moved && (before_shares ? 'moved with bonus' : 'moved');
}

/** Gives the money back, with the words for the wallet's history. */
export const fail_pending = (order: Pending, end: End, owner: Owner, refund: string): Promise<boolean> =>
  fail_order(paid_recharge(order, owner), { ...by_its_provider(order, end), refund });
