/*
 * Ends an order by hand as success or failed and makes the money follow. Refusals come first. Then
 * the sale, the commission shares, the promotion and the provider are read while no transaction is
 * open. Inside one transaction `force_order` changes the order and its claims are dropped or
 * renewed, so these stand or fall together. The partner and the user are told only after that.
 */
import { all_of, any_of } from '../database/conditions.ts';
import { atomic } from '../database/sql.ts';
import { account_by_id } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { cut } from '../frame/text.ts';
import { notify_recharge } from '../messaging/inbox.ts';
import { partner_notify_recharge } from '../messaging/partner-callback.ts';
import { commission_shares } from '../money/commission.ts';
import { changeable_state } from '../money/order-kind.ts';
import { by_now, force_order } from '../money/order-life.ts';
import { promo_after_recharge } from '../money/promo/bonus.ts';
import { forget_claims, keep_asking } from './claims.ts';
import { hrc_row_is } from './hubble/recharge.ts';
import { complaint_after, paid_recharge } from './moves.ts';
import { held_by, type Order, RECHARGES, thing_sold } from './orders.ts';
import { order_words, sale_of } from './outcome.ts';
import { api_definition } from './providers.ts';
import { BEING_PROCESSED, is_being_sent } from './status.ts';
import { told_reference } from './told.ts';

/** An administrator gives the order an end, from whatever state it is in. Tells what that did to the money. */
export async function admin_force_recharge(order: Order, to: string, note: string): Promise<string> {
  // `to` arrives as free text; past this check only the two end states are left, and every choice
  // below relies on that.
  if (to !== 'success' && to !== 'failed') throw bad_input('Choose success or failed.');
  const from = changeable_state(RECHARGES, order.status);
  if (to === from) throw new ApiException(`This transaction is already ${to}.`, 'NO_CHANGE');
  if (is_being_sent(order)) throw new ApiException(BEING_PROCESSED, 'NOT_ELIGIBLE');
  const owner = await account_by_id(order.user_id);
  if (!owner) throw new ApiException('The user of this transaction was not found.', 'NOT_FOUND', 404);

  // With an empty note the part after the colon vanishes, so the remark ends at "(set by admin)".
  const reason = cut(note.trim(), 100);
  const thing = thing_sold(order);
  const remark = `${thing} ${to === 'success' ? 'Success' : 'Failed'} (set by admin)${reason && `: ${reason}`}`;
  // Only a success is a sale, so for a failure the shares and the promotion below stay undefined
  // as well.
  const sale = to === 'success' ? await sale_of(order) : null;
  const paid = paid_recharge(order, owner);
  const shares = sale ? await commission_shares(paid, sale) : undefined;
  const before_shares = to === 'success' ? await promo_after_recharge(owner, order.order_id) : undefined;
  const about = order_words(order);
  // Hubble may still be working on it, and its report of the code may get lost.
  const holder = to === 'success' ? await api_definition(order.api_id) : undefined;
  // Stays falsy for a failure, for an order whose provider is not found and for any provider but
  // Hubble.
  const owes_code = holder && hrc_row_is(holder);
  const done = await atomic(async () => {
    // The condition guards against what happened between reading and writing: a row that is still
    // pending must be held by the same provider as in `order`, while a row in another status
    // passes without that test. `overruled` becomes 1 only when a failed order is being turned
    // into a success.
    const forced = await force_order(paid, {
      from,
      to,
      set: { remark, is_dispute: complaint_after(to), overruled: Number(from === 'failed') },
      // A pending order may also have moved to another provider since the administrator looked.
      only: all_of([['id = ?', order.id], any_of([["status <> 'pending'"], held_by(order.api_id)])]),
      shares,
      before_shares,
      about,
      refund: `${thing} refund (admin), ${about}`,
      charge: `${thing} charged again (admin), ${about}`,
    });
    // Throwing inside the transaction leaves it before any claim is touched.
    if (!forced)
      throw new ApiException(
        `This transaction was changed by someone else just now. Reload the list and look again. It ${await by_now(paid)}.`,
        'CHANGED',
      );
    // The old claims go first, so that the asking begun on the next line is not wiped out with
    // them.
    await forget_claims(order);
    if (owes_code) await keep_asking(order);
    return forced;
  });

  // Reached only once the transaction has succeeded, so nobody hears of an end that was not kept.
  const reference = told_reference(order);
  const told = { status: to, opid: reference, msg: remark } as const;
  partner_notify_recharge(owner, order, told);
  await notify_recharge(owner.id, to, order, reference, from === 'failed');
  return done;
}
