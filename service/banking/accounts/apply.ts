/*
 * Charges a member for opening a customer's bank account, then asks IMB for the page where the
 * customer goes on. The debit and the check for an earlier request run together under one lock,
 * and the call to IMB follows once that lock's work is done. A good answer stores the link on the
 * order, which stays pending; a bad one ends the order through `fail_request`. Because the order
 * can be decided elsewhere during the call, its state is read again before a failure is reported.
 */
import { type Paise, rupees } from '../../../contract/money.ts';
import { with_lock } from '../../database/locks.ts';
import { exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { is_page_of } from '../../frame/http.ts';
import { return_url } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { new_order_id } from '../../money/order-id.ts';
import { change_order, state_now } from '../../money/order-life.ts';
import { type NewOrder, pay_for_order } from '../../money/pay-order.ts';
import { imb_call, imb_data, imb_message, imb_refused, imb_store } from './imb.ts';
import { fail_request } from './outcome.ts';
import { ACCOUNT_REQUESTS, type Customer, full_name } from './requests.ts';
import { imb_settings } from './settings.ts';

/**
 * Used both when the query finds an earlier request and as the last argument of `with_lock`, so
 * the two give the same DUPLICATE code.
 */
function refuse_repeat(): never {
  throw new ApiException('An account request for this PAN is already open or completed.', 'DUPLICATE');
}

/** Two agents can send the same customer at once, so the lock is the customer's. */
function pay_once(member: Account, customer: Customer, price: Paise): Promise<NewOrder> {
  const { pancard, account_type, phone } = customer;
  const pay = async () => {
    // AND binds tighter than OR, so the six hours apply to Pending alone: a success blocks for
    // good, a request pending for seven hours does not, and a failed one never does.
    const earlier = `imb_accounts WHERE pancard = ? AND account_type = ?
      AND (status = 'Success' OR status = 'Pending' AND date_time > NOW() - INTERVAL 6 HOUR)`;
    // This has to run inside the lock, together with the payment. Outside it, two calls could both
    // find nothing and both debit.
    if (await exists(earlier, [pancard, account_type])) refuse_repeat();
    return pay_for_order(ACCOUNT_REQUESTS, member, {
      order_id: () => new_order_id('BNKACC'),
      price,
      remark: `Bank account opening: ${full_name(customer)} - ${phone}`,
      row: ({ old_balance, balance }) => ({
        ...customer,
        username: member.username,
        old_balance: rupees(old_balance),
        new_balance: rupees(balance),
        date_time: now(),
        updated_at: now(),
      }),
    });
  };
  // The lock is named after the same pair the query looks for, so one PAN can still apply for two
  // account types at once.
  return with_lock(`kavro_bank_${pancard}_${account_type}`, 10, pay, refuse_repeat);
}

/** A request that goes on has the link to the bank's page, unless it was opened by hand meanwhile. */
export type Applied = { order: NewOrder } & ({ redirect: string } | { failure: string });

/** Pays for an account and asks for its e-KYC link. Without one the customer cannot go on, so silence refunds too. */
export async function apply_for_account(
  member: Account,
  agent_id: string,
  customer: Customer,
  price: Paise,
): Promise<Applied> {
  // Paying comes first because the return address needs the order id. If something throws after
  // this, the row stays Pending without a request id, and `job_imb_accounts` picks it up later.
  const order = await pay_once(member, customer, price);
  const sent = {
    ...customer,
    return_url: return_url('bank', { o: order.order_id }),
    [imb_settings().agent_field]: agent_id,
  };
  const answer = await imb_call('POST', '/create', sent);
  const response = imb_store(answer, sent);
  // Both are empty unless the answer was a success, so the test below also covers failed calls.
  const [redirect, request_id] = [imb_data(answer, 'redirect_url'), cut(imb_data(answer, 'request_id'), 160)];
  let failure = 'The request was closed before the bank answered.';
  if (request_id && is_page_of(outside('imb'), redirect)) {
    const remark = 'Waiting for the customer e-KYC';
    const set = { request_id, redirect_url: cut(redirect, 500), response, remark, updated_at: now() };
    // False means the order was no longer pending, so the link is not handed out and the state
    // decides below.
    if (await change_order(order, 'pending', { set })) return { order, redirect };
  } else {
    failure = imb_refused(answer)
      ? imb_message(answer, 'The request was not accepted.')
      : 'Bank service did not answer. Please try again in a moment.';
    await fail_request(order, customer, { remark: failure, response });
  }
  return (await state_now(order)) === 'success' ? { order, redirect: '' } : { order, failure };
}
