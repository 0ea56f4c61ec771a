// The actions that ask what became of a top-up. The app knows only `order_status`; other clients ask by gateway.

import { rupees } from '../../../contract/money.ts';
import { type Account, account_by_id, available_balance } from '../../frame/account.ts';
import { type Answer, ApiException, bad_input, out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { auth_user } from '../../frame/session.ts';
import { fee_in, PENDING } from '../gateways/gateway.ts';
import { NO_REASON } from '../gateways/upigateway.ts';
import type { AfterCredit } from './credit.ts';
import { method_of } from './methods.ts';
import { find_top_up, is_open, is_payable, type TopUp, top_ups_named } from './order.ts';
import { apply_check, CHECKS, job_check_online_order, unless_failed } from './settle.ts';

/**
 * The account is read again because a credit may have raised the balance since `user` was loaded.
 * If it is gone, the earlier copy serves.
 */
export const balance_now = async (user: Account): Promise<string> =>
  rupees(available_balance((await account_by_id(user.id)) ?? user));

const not_found = () => new ApiException('Order not found.', 'NOT_FOUND');

/**
 * The username is part of the search, so another member's order gives the same "not found" as one
 * that does not exist.
 */
export async function own_top_up(user: Account, column: 'orderid' | 'reference', id: string): Promise<TopUp> {
  const top_up = await find_top_up(`${column} = ? AND user = ?`, id, user.username);
  if (!top_up) throw not_found();
  return top_up;
}

export async function order_status(after_credit: AfterCredit): Promise<Answer> {
  const user = await auth_user({ kyc: false });
  const id = param('order_id');
  if (!id || id.length > 80) throw bad_input('Invalid order.');
  // One id may name rows of several members; only the asker's own will do.
  let top_up = (await top_ups_named(id)).find(
    (row) => row.user.toLowerCase() === user.username.toLowerCase(),
  );
  if (!top_up) throw not_found();
  // Taken before the check, since a credit overwrites the row's amount and may replace its
  // reference. For 1000 paid by card, `requested` stays 1000.00 while `amount` below becomes
  // 980.00.
  const order = {
    order_id: top_up.orderid || top_up.reference,
    gateway: top_up.bank,
    requested: top_up.amount,
  };
  if (is_payable(top_up)) {
    // Only questions that go on to a gateway count towards the limit; a settled order can be asked
    // about freely.
    await throttle(`ostat:${user.id}`, 90, 120);
    // A gateway that fails to answer leaves the order waiting, and the client can simply ask
    // again.
    const check = await job_check_online_order(top_up).catch((error) => {
      log('order_status', error);
      return PENDING;
    });
    ({ top_up } = await apply_check(top_up, check, after_credit));
  }
  if (is_open(top_up)) return out(true, 'Waiting for the payment', { ...order, state: 'pending' });
  // The question itself was answered, so this is a true answer with the state "failed"; `state_of`
  // gives a false one.
  if (top_up.status !== 'success')
    return out(true, 'Payment failed', { ...order, state: 'failed', message: top_up.remark ?? '' });
  return out(true, 'Payment received', {
    ...order,
    state: 'success',
    amount: top_up.amount,
    fee: fee_in(top_up.remark),
    balance: await balance_now(user),
  });
}

type Words = { pending: string; success: string; failed?: string };

/**
 * The shared ending of the actions that ask by gateway. It judges by the row, not by the gateway's
 * verdict, and reads the balance only after a success.
 */
async function state_of(top_up: TopUp, user: Account, words: Words): Promise<Answer> {
  if (is_open(top_up)) return out(true, words.pending, { state: 'pending' });
  if (top_up.status !== 'success') return out(false, words.failed ?? 'Payment failed', { state: 'failed' });
  return out(true, words.success, { state: 'success', balance: await balance_now(user) });
}

const EARLIER = { pending: 'Pending', success: 'Already Success!' };
const JUST_NOW = { pending: 'Pending', success: 'Thank You For Your Wallet Recharge!' };

export async function add_money_status(after_credit: AfterCredit): Promise<Answer> {
  const user = await auth_user();
  const id = param('order_id');
  // Six digits, an M and the asker's own number: member 42 may ask for 123456M42, while 123456M43
  // is refused before any search.
  if (!new RegExp(`^\\d{6}M${user.id}$`).test(id)) throw bad_input('Invalid order.');
  const asked = await own_top_up(user, 'orderid', id);
  if (!is_payable(asked)) return state_of(asked, user, EARLIER);
  // An error is not caught here: it ends the request before anything is applied to the order.
  const check = await CHECKS.upigateway(asked);
  // Where the gateway gives no `utr`, the order's id becomes the reference and the message says
  // N/A.
  const credit = { ...check, reference: check.utr || id, sms: { RRN: check.utr || 'N/A' } };
  const { top_up, changed } = await apply_check(asked, credit, after_credit);
  // The placeholder for a missing reason is not shown; `state_of` then says "Payment failed".
  const failed = check.state === 'failed' && check.remark !== NO_REASON ? check.remark : undefined;
  // When another call credited the order in the meantime, `changed` is false and the member reads
  // "Already Success!".
  return state_of(top_up, user, { ...(changed ? JUST_NOW : EARLIER), failed });
}

export async function tez_status(after_credit: AfterCredit): Promise<Answer> {
  const user = await auth_user();
  let top_up = await own_top_up(user, 'reference', param('order_id'));
  if (is_payable(top_up)) {
    const check = unless_failed(await CHECKS.tez(top_up));
    // `sms: false` holds back the text message; the notice in the inbox still goes out.
    ({ top_up } = await apply_check(top_up, { ...check, sms: false }, after_credit));
  }
  return state_of(top_up, user, { pending: 'PENDING', success: 'SUCCESS' });
}

export async function gw_status(after_credit: AfterCredit): Promise<Answer> {
  const user = await auth_user();
  const asked = await own_top_up(user, 'orderid', param('order_id'));
  if (!is_payable(asked)) return state_of(asked, user, EARLIER);
  // The name sent must be one of these three, which also makes it a valid key of `CHECKS`.
  const gateway = (['smartupi', 'phonepe', 'payu'] as const).find(
    (id) => id === param('gateway').toLowerCase(),
  );
  // Another gateway's word about an order of the same id must not pay for this one.
  if (!gateway || method_of(asked.bank) !== gateway) throw bad_input('Unknown gateway.');
  const check = await CHECKS[gateway](asked);
  // A `utr` puts its number in the remark in place of the gateway's own words.
  const remark =
    check.utr === undefined ? check.remark : `Received from Payment Gateway - UPI BankRRN:${check.utr}`;
  const { top_up } = await apply_check(asked, { ...check, remark }, after_credit);
  return state_of(top_up, user, JUST_NOW);
}
