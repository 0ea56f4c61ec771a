/*
 * Sets an order to success or failed at an administrator's word and brings the money into line
 * with it. The status change, the deletion of claims and the wallet movements share one
 * transaction, so an error in any of them undoes the rest. Towards failed, the charge goes back
 * and commissions are reversed; towards success, what is missing is debited and commissions are
 * paid. The owner is notified after that.
 */
import { minus, NOTHING, type Paise, paise, short_rupees } from '../../contract/money.ts';
import { atomic, changes_row } from '../database/sql.ts';
import { account_by_id } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { cut, first_capital } from '../frame/text.ts';
import { notify_recharge } from '../messaging/inbox.ts';
import { distribute_commission } from '../money/commission.ts';
import { lock_user, type Owner, wallet_move } from '../money/ledger.ts';
import { order_net_charge, refund_charge, reverse_commission } from './charges.ts';
import { forget_claims } from './claims.ts';
import type { Order } from './orders.ts';
import { order_words, sale_of } from './settlement.ts';
import { BEING_PROCESSED, is_being_sent } from './status.ts';

/** An administrator gives the order an end, from whatever state it is in. Tells what that did to the money. */
export async function admin_force_recharge(order: Order, to: string, note: string): Promise<string> {
  const from = order.status.toLowerCase();
  if ((to !== 'success' && to !== 'failed') || !['pending', 'success', 'failed'].includes(from))
    throw bad_input('Choose success or failed.');
  if (to === from) throw new ApiException(`This transaction is already ${to}.`, 'NO_CHANGE');
  if (is_being_sent(order)) throw new ApiException(BEING_PROCESSED, 'NOT_ELIGIBLE');
  const owner = await account_by_id(order.user_id);
  if (!owner) throw new ApiException('The user of this transaction was not found.', 'NOT_FOUND', 404);

  // An empty note leaves no colon behind: "Recharge Failed (set by admin)", but with a note
  // "Recharge Failed (set by admin): wrong number".
  const reason = cut(note.trim(), 100);
  const remark = `Recharge ${to === 'success' ? 'Success' : 'Failed'} (set by admin)${reason && `: ${reason}`}`;
  // The update compares before it writes, so of two decisions at once the second matches no row
  // and stops before money moves. `<=>` lets an api_id of NULL equal NULL, which `=` would not.
  const done = await atomic(async () => {
    // A pending order may also have moved to another provider since the administrator looked.
    const changed = await changes_row(
      `UPDATE recharges SET status = ?, remark = ?, is_dispute = IF(is_dispute = 'Yes', 'Success', is_dispute)
       WHERE id = ? AND status = ? AND (status <> 'pending' OR api_id <=> ?)`,
      [to, remark, order.id, from, order.api_id],
    );
    if (!changed)
      throw new ApiException(
        'This transaction was changed by someone else just now. Reload the list and look again.',
        'CHANGED',
      );
    // Without a `last`, every claim about the order goes, so that claimed_state finds no earlier
    // word against this decision.
    await forget_claims(order);
    return to === 'failed' ? make_failed(order, owner, from) : make_successful(order, owner);
  });

  await notify_recharge(owner.id, to, order.number, order.operator, paise(order.amount), order.ref_id);
  const notes = done.length > 0 ? `: ${done.join(', ')}` : '';
  return `${first_capital(from)} -> ${to}${notes}.`;
}

async function make_failed(order: Order, owner: Owner, from: string): Promise<string[]> {
  const done: string[] = [];
  const returned = await refund_charge(owner, order, `Recharge refund (admin), ${order_words(order)}`);
  if (returned > 0) done.push(`refunded Rs.${short_rupees(returned)}`);
  // An order that was still pending skips this and gets its refund alone.
  if (from === 'success') {
    await reverse_commission(order.order_id, order.number, order.operator, paise(order.amount));
    done.push('commissions taken back');
  }
  return done;
}

async function make_successful(order: Order, owner: Owner): Promise<string[]> {
  const done: string[] = [];
  const charged = await charge_again(order, owner);
  if (charged > 0) done.push(`charged Rs.${short_rupees(charged)}`);
  const sale = await sale_of(order);
  if (sale) {
    await distribute_commission(owner, sale, { again: true });
    done.push('commissions paid');
  }
  return done;
}

/** A refunded order is paid for once more; one that was never refunded costs nothing again. */
async function charge_again(order: Order, owner: Owner): Promise<Paise> {
  // The lock comes before the sum: otherwise two callers could both read the same net and both
  // debit.
  await lock_user(owner);
  const { net, rows, mode } = await order_net_charge(order.order_id, owner.username);
  // With a debit_amt of 98, a full refund leaves net 0 and 98 is missing; a refund of 40 leaves
  // net 58 and 40 is missing. A negative net counts as zero, so the debit never exceeds debit_amt.
  const missing = rows === 0 ? NOTHING : minus(paise(order.debit_amt), net > 0 ? net : NOTHING);
  if (missing <= 0) return NOTHING;
  // Under this reference order_net_charge counts the new debit, so a later refund gives it back.
  await wallet_move(owner, {
    type: 'debit',
    amount: missing,
    mode,
    reference: `TXN${order.order_id}`,
    remark: `Recharge charged again (admin), ${order_words(order)}`,
    order_id: order.order_id,
  });
  return missing;
}
