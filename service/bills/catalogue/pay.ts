/*
 * Pays a bill that was fetched earlier and kept under a token. pay_catalogue_bill loads the kept
 * bill, settles the amount, makes its checks and builds the request, and only then hands
 * everything to pay_bill_once, which gets send as the callback that calls MobiKwik. The helpers
 * below choose the payment mode, name the customer's values for the provider and add up the day's
 * payments. A refusal before pay_bill_once leaves no order behind.
 */
import type { Biller, BillerInput, CatalogueSettings } from '../../../contract/biller-desk.ts';
import { CATALOGUE_OPERATORS, charge_on, MKBILL_TYPE } from '../../../contract/bills.ts';
import { type Paise, paise, plus, rupees } from '../../../contract/money.ts';
import { fetch_value } from '../../database/sql.ts';
import { write_all } from '../../database/writes.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import { param, raw_param } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { verify_pin } from '../../frame/pin.ts';
import { require_funds } from '../../money/ledger.ts';
import { attempt_at } from '../../routing/attempts.ts';
import { mk_pay, mk_pay_result, payment_body } from '../../routing/mobikwik/orders.ts';
import { mk_api_id, mk_cfg, mk_ready } from '../../routing/mobikwik/settings.ts';
import { NO_ANSWER } from '../../routing/providers.ts';
import { chosen_amount } from '../amounts.ts';
import { type BillRecord, bill_expired, kept_bill } from '../bill-token.ts';
import { pay_bill_once } from '../payment.ts';
import { charge_of, shown_name, usable_biller } from './billers.ts';
import { mkbill_amount_rule, mkbill_limits } from './limits.ts';
import { mkbill_agent } from './settings.ts';
import { named_values, type Values } from './values.ts';

/** What a fetch keeps under its token; `mkb` is the biller's id. */
export type KeptBill = { mkb: number; values: Values; bill: BillRecord };

export async function pay_catalogue_bill(user: Account, settings: CatalogueSettings): Promise<Answer> {
  const token = param('bill_token');
  // The defaults let a kept entry without values or bill pass through the destructuring. An entry
  // without mkb counts as expired.
  const { mkb, values = {}, bill = {} } = await kept_bill<KeptBill>(user, token);
  if (!mkb) throw bill_expired();
  const biller = await usable_biller(mkb);
  // The amount is settled again from the biller and settings as they are now, not as they were
  // when the bill was fetched.
  const amount = chosen_amount(mkbill_amount_rule(biller, bill, mkbill_limits(biller, settings)));
  // One closure for two uses: it runs at once, to refuse early, and goes to pay_bill_once as well,
  // because other payments of the same day may come in between.
  const check = () => check_day_limit(user, amount, settings);
  await check();
  if (!(await mk_ready())) throw new ApiException('Bill payments are not configured yet.', 'CONFIG');
  await verify_pin(user, raw_param('t_pin'));

  // The charge is worked out on the amount and added to it: the customer needs funds for the
  // debit, while the biller is sent the amount alone.
  const charge = charge_on(charge_of(biller), amount);
  const debit = plus(amount, charge);
  require_funds(user, debit);
  const { account, body_of } = await mkbill_pay_body(user, biller, values, amount, settings);
  const api_id = await mk_api_id();
  return pay_bill_once(user, {
    token,
    type: MKBILL_TYPE,
    biller: shown_name(biller),
    account,
    customer: text_in(bill, 'customer_name'),
    amount,
    debit,
    words: `bill ${shown_name(biller)} ${account}`,
    row: {
      operator_id: mkbill_operator(biller),
      customer_mobile: user.mobile_no ?? '',
      api_id,
    },
    check,
    sale: null,
    async send(order_id) {
      try {
        // The attempt is written before the call goes out, so that a call which breaks off still
        // leaves its trace.
        if (api_id) await write_all([attempt_at(order_id, api_id)]);
        return { ...mk_pay_result(await mk_pay(body_of(order_id), order_id), order_id), api_id };
      } catch (error) {
        // An error is logged and answered with NO_ANSWER instead of being thrown: after a broken
        // call nobody knows whether the payment went through, so it must not look like a plain
        // refusal.
        log('mkbill', error, `pay error ${order_id}:`);
        return { ...NO_ANSWER, api_id };
      }
    },
    waiting: 'MobiKwik has received your bill payment. It may take up to 24 hours.',
    told: { charge: rupees(charge) },
  });
}

async function check_day_limit(
  { id }: Account,
  amount: Paise,
  { day_max }: CatalogueSettings,
): Promise<void> {
  // Pending payments count too, as everything but 'failed' does. SUM is null on a day without
  // payments, hence the 0 below.
  const so_far = await fetch_value(
    "SELECT SUM(amount) FROM recharges WHERE user_id = ? AND date = ? AND operator_type = ? AND status <> 'failed'",
    [id, today(), MKBILL_TYPE],
  );
  // Reaching the limit exactly is allowed: with a day_max of 200,000 and 150,000 so far, a payment
  // of 50,000 passes and one paisa more does not. The charge of the new payment is not counted.
  if (plus(paise(so_far ?? 0), amount) > paise(day_max))
    throw new ApiException(`Daily limit of Rs.${Math.round(day_max)} for bill payments reached.`, 'LIMIT');
}

async function mkbill_mode({ pay_modes }: Biller): Promise<string> {
  const taken = pay_modes.split(',').map((mode) => mode.trim());
  // The configured mode comes first and Cash second, and the first that the biller lists wins. The
  // names must agree in upper and lower case.
  const mode = [await mk_cfg('paymode'), 'Cash'].find((one) => taken.includes(one));
  if (mode) return mode;
  throw new ApiException(
    'This biller does not take Cash payments, so it cannot be paid here.',
    'BAD_OPERATOR',
  );
}

/** Any other name of the sheet could put a customer's text in the place of the amount. */
function pay_key({ pk, fk }: BillerInput): string {
  // A pk decides alone, and fk is then not looked at: "ad3" is kept, while "amt" gives an empty
  // name, so that named_values leaves the value out.
  if (pk) return /^(cn|ad[1-9])$/.test(pk) ? pk : '';
  return fk === '' || fk === 'cn' ? 'cn' : '';
}

/** The number that the customer has at the biller. */
export const mkbill_account = (biller: Biller, values: Values): string =>
  named_values(biller, values, pay_key).cn ?? '';

/** What stands for the biller in an order. */
export const mkbill_operator = ({ id }: Biller): string => String(CATALOGUE_OPERATORS + id);

/** Whatever speaks against the payment is found here, before the order and its id exist. */
async function mkbill_pay_body(
  by: Account,
  biller: Biller,
  values: Values,
  amount: Paise,
  settings: CatalogueSettings,
) {
  // Both may refuse the payment, the mode before the agent id.
  const [mode, agentId] = [await mkbill_mode(biller), await mkbill_agent(settings)];
  // The account is taken out of the named values, so that `further` holds just the additional
  // fields ad1 to ad9.
  const { cn, ...further } = named_values(biller, values, pay_key);
  if (!cn)
    throw new ApiException('The biller has no account field in the sheet. Tell the admin.', 'BAD_OPERATOR');
  return {
    account: cn,
    // A function, because the order id is not known until pay_bill_once calls send. `further` is
    // spread last and would replace a field of the same name, so the body relies on pay_key
    // letting no other names through.
    body_of: (order_id: string) => ({
      ...payment_body({ cn, op: biller.op_id, amount, order_id, by, mode }),
      agentId,
      ...further,
    }),
  };
}
