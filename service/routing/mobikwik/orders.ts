/*
 * Pays recharges and bills through MobiKwik and later asks what became of them. mk_pay_order
 * builds the body, mk_pay sends and logs it, and mk_pay_result turns the answer into Success,
 * Failed or Pending. mk_status_order asks about an order later, under the same mk_reqid that the
 * payment carried, so that name must stay the same for a given order_id. On both paths an unclear
 * answer leaves the order open.
 */
import { createHash } from 'node:crypto';
import { digits_of } from '../../../contract/digits.ts';
import { type Paise, rupees } from '../../../contract/money.ts';
import { with_long_lock } from '../../database/locks.ts';
import { exists, fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { may_be_about_us } from '../../frame/company-words.ts';
import { db_credentials } from '../../frame/config.ts';
import { write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { log_exchange } from '../order-log.ts';
import type { Order } from '../orders.ts';
import { type Errand, type ProviderResult, type StatusCheckResult, still_open } from '../providers.ts';
import { not_sent } from '../unanswered.ts';
import { type MkAnswer, mk_call } from './client.ts';
import { MOBIKWIK, mk_agent, mk_cfg } from './settings.ts';
import { NO_SUCH_PAYMENT, read_payment } from './wire.ts';

const provider = { api_name: MOBIKWIK };

/** The provider's name for an order: at most 20 letters and digits. */
const mk_reqid = (order_id: string): string =>
  /^[A-Za-z0-9]{1,20}$/.test(order_id)
    ? order_id
    : createHash('sha256').update(order_id).digest('hex').slice(0, 20);

type Remitter = Pick<Account, 'owner_name' | 'username' | 'mobile_no'>;

/**
 * The amount is in paise, and payment_body writes it in rupees. The order_id may have any form:
 * one of 24 characters, or one with a hyphen, goes out as the first 20 hex digits of its SHA-256.
 */
type Payment = { cn: string; op: string; amount: Paise; order_id: string; by: Remitter; mode: string };

/** What every payment says, in the provider's order. */
export const payment_body = ({ cn, op, amount, order_id, by, mode }: Payment) => ({
  cn,
  op,
  cir: '',
  amt: rupees(amount),
  reqid: mk_reqid(order_id),
  remitterName: by.owner_name || by.username,
  customerMobile: digits_of(by.mobile_no ?? ''),
  paymentRefID: mk_reqid(order_id),
  paymentMode: mode,
  paymentAccountInfo: 'Cash Payment',
});

export async function mk_pay(body: object, order_id: string): Promise<MkAnswer> {
  const answer = await mk_call('retailerPayment', body, order_id);
  // Until the provider names a transaction, our own order_id stands in for it.
  const txn_id = cut(read_payment(answer.data).txnid, 100) || order_id;
  if (answer.unsent) await not_sent(order_id, provider, answer.message, answer.unsent);
  // An unsent answer has an empty came, so it is noted by not_sent alone. A log that fails here
  // must not throw: the payment may be made, and the caller still needs its answer.
  if (answer.came)
    await log_exchange(order_id, {
      provider,
      what: 'Recharge',
      sent: write_json(body),
      came: answer.came,
      txn_id,
      outcome: answer.http === 0 ? 'silent' : 'answered',
    }).catch((error) => log('mobikwik', error, `${order_id} was not logged:`));
  return answer;
}

export function mk_pay_result(
  { ok, pending, data, message, unsent }: MkAnswer,
  order_id: string,
): ProviderResult {
  const { word, txnid, opid, description } = read_payment(data);
  const as = (status: ProviderResult['status'], usual: string): ProviderResult => ({
    status,
    message: message || description || usual,
    opid: cut(opid, 100),
    txnid: cut(txnid, 100) || order_id,
    ...(unsent && { unsent: true }),
  });
  // The word outranks the flags: a success counts even when ok is false or pending is true.
  if (word === 'RECHARGESUCCESS') return as('Success', 'Payment Successful');
  // Failed needs certainty, because a failed order gets its money back. A refusal with code 500 is
  // pending and stays Pending; an unsent call is not pending and becomes Failed. An accepted
  // answer without a known word stays Pending too.
  const refused = !pending && (word === 'RECHARGEFAILURE' || !ok);
  return refused ? as('Failed', 'Payment Failed') : as('Pending', 'Payment Pending');
}

/** A biller's further fields, as the provider names them. */
export const further_fields = (optional: string[] = []): Record<string, string> =>
  Object.fromEntries(optional.flatMap((value, at) => (value ? [[`ad${at + 1}`, value]] : [])));

/** A recharge or bill whose operator is routed here. */
export async function mk_pay_order({
  order_id,
  number,
  code,
  amount,
  optional,
  bill,
}: Errand): Promise<ProviderResult> {
  // The order's row must already be stored, since payment_body reads the remitter without a check.
  const by = await fetch_one<Remitter>(
    `SELECT u.owner_name, u.username, u.mobile_no FROM recharges o JOIN loginusers u ON u.id = o.user_id
     WHERE o.order_id = ?`,
    [order_id],
  );
  // Further fields keep their position: for a bill, an empty first value and a second one of B12
  // give only ad2.
  const body = {
    ...payment_body({ cn: number, op: code, amount, order_id, by: by!, mode: await mk_cfg('paymode') }),
    ...(await mk_agent()),
    // A recharge only repeats its number there.
    ...(bill && further_fields(optional)),
  };
  return mk_pay_result(await mk_pay(body, order_id), order_id);
}

/** Asked sooner or more often, the provider may not know a payment yet and call it invalid. */
const MINUTES_BETWEEN = 15;

const too_soon = () => still_open(`MobiKwik is asked every ${MINUTES_BETWEEN} minutes`);

/**
 * logged_post writes its row before it sends, so a question still under way counts as well. One
 * that got no token leaves no such row and does not hold up the next.
 */
const was_asked_lately = (order_id: string): Promise<boolean> =>
  exists(
    `mk_log WHERE order_id = ? AND endpoint = 'retailerStatus' AND created_at > NOW() - INTERVAL ${MINUTES_BETWEEN} MINUTE`,
    [order_id],
  );

export async function mk_status_order(order: Order): Promise<StatusCheckResult> {
  const { id, order_id, time } = order;
  // An order 899 seconds old is still too young; from 900 on the log decides. This look comes
  // before the lock, to spare taking it for nothing.
  if (seconds_since(time) < MINUTES_BETWEEN * 60 || (await was_asked_lately(order_id))) return too_soon();
  // Looked up again under the lock, as another worker may have asked since the first look.
  const once = async () => ((await was_asked_lately(order_id)) ? too_soon() : ask(order));
  // The lock is for this one order; whoever does not get it answers too_soon instead of asking as
  // well.
  return with_long_lock(db_credentials(), `kavro_mk_status_${id}`, 0, once, too_soon);
}

/** An error of the question says nothing about the payment. */
async function ask(order: Order): Promise<StatusCheckResult> {
  const { order_id } = order;
  const body = { txId: mk_reqid(order_id) };
  const { data, message, pending, came, http } = await mk_call('retailerStatus', body, order_id);
  if (came) await log_exchange(order_id, { provider, what: 'Status', sent: write_json(body), came });
  const { word, opid, description } = read_payment(data);
  const said = description || message || word;
  if (word === 'RECHARGESUCCESS') return { status: 'success', opid, message: said };
  // Of a delivered one this says only that it was forgotten.
  const is_unknown = message.trim() === NO_SUCH_PAYMENT && order.status.toLowerCase() === 'pending';
  // Everything else keeps the order open, including a call that was never sent or whose token was
  // refused.
  if (word !== 'RECHARGEFAILURE' && !is_unknown) return still_open(said);
  // A failure is doubtful when the answer itself was unclear or its words may concern our account
  // and not this payment. An unknown payment is not marked so.
  const doubtful = !is_unknown && (pending || may_be_about_us(said, http));
  return { status: 'failed', opid: '', message: said, doubtful };
}
