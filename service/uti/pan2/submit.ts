/*
 * Sells an application: takes the payment, sends the form to the provider, stores what came back
 * and answers the seller from the stored row. Payment comes first, so each later step must leave
 * the order either refunded or pending with the money held. The office can settle the same order
 * during the provider call, so writes after it are conditional on the order still being pending,
 * and the reply is built from a fresh read.
 */
import { randomInt } from 'node:crypto';
import { type Paise, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { AO_FIELDS, applicant_name, NO_PAN2_PRICE, type Pan2Form } from '../../../contract/uti.ts';
import { update_of } from '../../database/insertion.ts';
import { atomic, execute, exists, fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { return_url } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { order_state } from '../../money/order-kind.ts';
import { change_order, fail_order } from '../../money/order-life.ts';
import { type NewOrder, pay_for_order } from '../../money/pay-order.ts';
import { agreed, first_state_in, type RechpayAnswer, rechpay } from '../../pan/rechpay.ts';
import { number_said } from '../../pan/said.ts';
import { NO_ANSWER } from '../answers.ts';
import { numbers_in, PAN2, type Pan2, refund_words } from './orders.ts';
import { card_column, EPAN_COST, pan2_rate, pancard_commission } from './prices.ts';

export async function application_price(seller: Account, { app_mode }: Pan2Form): Promise<Paise> {
  const price = await pan2_rate(seller, card_column(app_mode));
  // An e-PAN priced at 69 is refused because it costs 70. The other mode has no such cost floor.
  if (price <= paise(NO_PAN2_PRICE) || (app_mode === 'E' && price < EPAN_COST))
    throw new ApiException('Invalid service rate. Contact support.', 'NO_RATE');
  return price;
}

export async function refuse_repeat({ aadhaar_number }: Pan2Form): Promise<void> {
  // Reads the number out of the stored form, so request_log must keep it under this name. Failed
  // applications do not count, so one that was refused can be sent again at once.
  const lately = `pancard WHERE created_at >= NOW() - INTERVAL 1800 SECOND
    AND status IN ('Pending', 'Success', 'Objection') AND JSON_VALUE(request_log, '$.aadhaar_number') = ?`;
  if (await exists(lately, [aadhaar_number]))
    throw new ApiException(
      'An application for this Aadhaar was already submitted in the last 30 minutes. Check History before trying again.',
      'DUPLICATE',
    );
}

/**
 * The order number is ORD, the time and four digits from 1000 to 9999, the upper bound being
 * excluded.
 */
const draw_id = () => `ORD${unix_time()}${randomInt(1000, 10_000)}`;

/**
 * Drops the AO fields that are empty; other empty fields are sent as they are.
 */
const is_sent = ([field, text]: [string, string]) => text !== '' || !AO_FIELDS.some((ao) => ao === field);

/** Sells one application. It stays pending until the job has asked about it, unless the provider refuses it now. */
export async function submit_application(seller: Account, form: Pan2Form, price: Paise): Promise<Answer> {
  const name = applicant_name(form);
  const order = await pay_for_order(PAN2, seller, {
    order_id: draw_id,
    price,
    remark: `Rs.${short_rupees(price)} Has Been Debit From Wallet for PAN 2.0 Application ${name}`,
    // Handed to the payment rather than called beforehand, so that of several taps at the same
    // moment one is sold and the others are refused.
    check: () => refuse_repeat(form),
    row: ({ old_balance, balance }) => ({
      username: seller.username,
      type: '49A',
      mode: form.app_mode,
      name,
      dob: form.dob,
      old_balance: rupees(old_balance),
      new_balance: rupees(balance),
      request_log: write_json(form),
      created_at: now(),
    }),
  });
  const form_data = Object.fromEntries(Object.entries(form).filter(is_sent));
  const answer = await rechpay('pancard', { redirect_url: return_url('uti'), form_data });
  // Must be finished before the reply is built, because as_it_stands reads the row that this
  // changes.
  await take_answer(order, form, answer);
  return as_it_stands(order, answer);
}

const number_in = (answer: RechpayAnswer) => number_said(text_in(answer, 'results.order_id'));

/** Nothing while the provider may have the application or not. */
const state_after = (answer: RechpayAnswer) => first_state_in(answer, number_in(answer));

async function take_answer(order: NewOrder, form: Pan2Form, answer: RechpayAnswer): Promise<void> {
  const name = applicant_name(form);
  // Stored before anything is decided, so the provider's words are kept whichever way the order
  // goes.
  await execute(...update_of('pancard', order.id, { response_log: write_json(answer) }));
  const state = state_after(answer);
  // An unclear answer must not refund, since the provider may be working on the form. The order
  // waits with a remark and the money stays held.
  if (!state) return void (await change_order(order, 'pending', { set: { remark: NO_ANSWER } }));
  if (state === 'failed')
    return void (await fail_order(order, { refund: refund_words(short_rupees(order.price), name) }));

  const numbers = numbers_in(answer);
  const txn_id = number_in(answer);
  // The birth date as the provider gives it wins over the typed one, cut to 30 characters.
  const set = { ...numbers, txn_id, dob: cut(text_in(answer, 'results.dob'), 30) || form.dob };
  // The provider's numbers and the shares are saved together or not at all.
  await atomic(async () => {
    const waits = await change_order(order, 'pending', { set });
    const sold = { mode: form.app_mode, application_no: numbers.application_no ?? '', name };
    // The shares are paid now although the row stays pending. When the job settles it later, these
    // accounts must not be paid again.
    if (waits && state === 'success') await pancard_commission(order, sold);
    // The office was faster. Without the provider's id nobody could ever ask about the application.
    if (!waits) await execute('UPDATE pancard SET txn_id = ? WHERE id = ?', [txn_id, order.id]);
  });
}

const HELD =
  'The provider did not answer in time. Your application is saved as Pending and the amount is held. Do NOT submit it again - check History in a few minutes.';

/** By its row, for the office may have decided it before the answer came. */
async function as_it_stands({ id, order_id }: NewOrder, answer: RechpayAnswer): Promise<Answer> {
  const row = (await fetch_one<Pan2>('SELECT * FROM pancard WHERE id = ?', [id]))!;
  const state = order_state(PAN2, row.status);
  if (state === 'failed') {
    // The provider's message is shown only if the provider itself refused. After a refund by the
    // office its answer may have been a good one, so the general words are used.
    const refused = state_after(answer) === 'failed';
    return out(false, (refused && company_reason(text_in(answer, 'message'))) || 'Application failed', {
      order_id,
      state,
    });
  }
  // Reported as not done, yet with the id and the pending state, so that the caller can find the
  // held order.
  if (state === 'pending' && !state_after(answer)) return out(false, HELD, { id, order_id, state });
  // An agreed answer is reported as success even while the row itself still waits for the job.
  const done = state === 'success' || agreed(answer);
  return out(
    true,
    done ? 'Application Submitted Successfully' : 'Application Submitted. It is being processed.',
    {
      id,
      order_id,
      provider_order_id: row.txn_id,
      txn_id: row.pay_ref_no,
      ref_id: row.application_no,
      dob: row.dob,
      state: done ? 'success' : 'pending',
      amount: row.amount,
    },
  );
}
