import { paise } from '../../contract/money.ts';
import { operator_words } from '../../contract/recharge.ts';
import type { Condition } from '../database/conditions.ts';
import { atomic, changes_row, type Row } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { log } from '../frame/log.ts';
import { capitalised, cut } from '../frame/text.ts';
import { notify_recharge } from '../messaging/inbox.ts';
import { partner_notify_recharge } from '../messaging/partner-callback.ts';
import { write_to } from '../messaging/templates.ts';
import type { Sale } from '../money/commission.ts';
import { commission_key, operator_row } from '../money/operators.ts';
import type { FinalState } from '../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order } from '../money/order-life.ts';
import { sale_words } from '../money/sale-words.ts';
import { complaint_after, fail_pending, paid_recharge, succeed_pending } from './moves.ts';
import { is_disputed, type Order, thing_sold } from './orders.ts';
import { end_remark, told_reference, told_words } from './told.ts';

/** The order as those above the seller see it; null when it belongs to no operator with a rate. */
export async function sale_of(order: Order): Promise<Sale | null> {
  const operator = await operator_row(order.operator_id);
  if (!operator) return null;
  const { number, amount } = order;
  return {
    number,
    operator: order.operator,
    amount: paise(amount),
    column: await commission_key(operator, order.operator),
    type: operator.amount_type,
  };
}

export const order_words = ({ number, operator, amount }: Pick<Order, 'number' | 'operator' | 'amount'>) =>
  sale_words(number, operator, paise(amount));

const refund_words = (order: Order) => `${thing_sold(order)} refund, Refund ${order_words(order)}`;

/**
 * Gives an order the end that somebody brings from its provider: a callback, the scheduled check, a resend,
 * an administrator. Any of them may come late or twice; the money moves once. Tells what happened.
 * Where an administrator has overruled a failure, the provider's word is known: only a decision `at_desk` counts.
 * A second success is no news: it is what the seller disputes, so it ends no dispute unless it is about the complaint.
 */
export async function settle_recharge(
  order: Order,
  to: FinalState,
  opid: string,
  message: string,
  { at_desk = false, complaint_over = false } = {},
): Promise<string> {
  if (order.overruled && !at_desk) return OVERRULED;
  const owner = await account_by_id(order.user_id);
  if (!owner) return 'user not found';
  const end = { ref_id: cut(opid, 60), remark: cut(end_remark(message, to, order), 200) };
  const disputed = is_disputed(order);
  // He may also overrule it while the provider is being asked.
  const row: Condition = ['id = ? AND (? OR NOT overruled)', order.id, Number(at_desk)];

  switch (`${order.status.toLowerCase()} ${to}`) {
    case 'pending success':
      if (!(await succeed_pending(order, end, owner, await sale_of(order)))) return ALREADY_PROCESSED;
      partner_notify_recharge(owner, order, { status: to, opid, msg: told_words(message, to, order) });
      await tell_owner(owner, { ...order, ...end }, to);
      return 'pending -> success';
    case 'pending failed':
      if (!(await fail_pending(order, end, owner, refund_words(order)))) return ALREADY_PROCESSED;
      partner_notify_recharge(owner, order, { status: to, opid, msg: told_words(message, to, order) });
      await tell_owner(owner, order, to);
      return 'pending -> failed, refunded';
    case 'success failed':
      if (!(await take_back(order, row, end, owner))) return ALREADY_PROCESSED;
      await tell_owner(owner, order, to);
      return disputed
        ? 'dispute accepted: refunded and commissions reversed'
        : 'success -> failed: refunded and commissions reversed';
    case 'success success':
      if (!disputed || !(at_desk || complaint_over)) return NO_CHANGE;
      if (!(await reject_dispute(row))) return ALREADY_PROCESSED;
      await tell_owner(owner, order, to, 'confirmed');
      return 'dispute rejected: the recharge is really successful';
    case 'failed success':
      // Only the administrator can charge the seller again, so he has to hear of it.
      log('recharge', `${order.order_id} was refunded, but its provider now says that it succeeded`);
      return NO_CHANGE;
    default:
      return NO_CHANGE;
  }
}

export const NO_CHANGE = 'nothing to change';
const OVERRULED = 'nothing to change, the administrator has decided this order';

/** The member reads how his order ended in the inbox and as a text message. */
async function tell_owner(
  owner: Account,
  order: Order,
  state: FinalState,
  news: FinalState | 'confirmed' = state,
): Promise<void> {
  const { number, operator, amount } = order;
  await notify_recharge(owner.id, news, order, told_reference(order));
  const words = {
    OPERATOR: capitalised(operator_words(operator)),
    STATUS: state,
    NUMBER: number,
    AMOUNT: amount,
  };
  after_response(() => write_to(owner, 'TRANSACTION_UPDATA', words));
}

/** The provider stands by its word. In a transaction, which tries again when somebody at the desk is in its way. */
const reject_dispute = ([row, ...values]: Condition): Promise<boolean> =>
  atomic(() =>
    changes_row(`UPDATE recharges SET is_dispute = 'Rejected' WHERE ${row} AND is_dispute = 'Yes'`, values),
  );

/** A recharge that was reported as done and was not: the seller gets his money, those above him give theirs back. */
const take_back = (order: Order, row: Condition, end: Row, owner: Account): Promise<boolean> =>
  fail_order(paid_recharge(order, owner), {
    from: 'success',
    set: { ...end, is_dispute: complaint_after('failed') },
    only: row,
    refund: refund_words(order),
    about: order_words(order),
  });
