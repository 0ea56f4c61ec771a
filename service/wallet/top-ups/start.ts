// The actions that begin a top-up. Each writes its row only when the gateway has taken the order.

import { maybe_paise, NOTHING, type Paise, paise, rupees } from '../../../contract/money.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, out } from '../../frame/answer.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { param, param_float } from '../../frame/input.ts';
import { text_in, value_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { random_digits } from '../../frame/passwords.ts';
import { auth_user, require_active } from '../../frame/session.ts';
import { gateway } from '../../frame/site.ts';
import { payment_page } from '../gateways/gateway.ts';
import { payu_order } from '../gateways/payu.ts';
import { phonepe_order } from '../gateways/phonepe.ts';
import { checkout_order, razorpay_order } from '../gateways/razorpay.ts';
import { smartupi_order } from '../gateways/smartupi.ts';
import { tez_order } from '../gateways/tez.ts';
import { upi_qr_order } from '../gateways/upi-qr.ts';
import { upigateway_create, upigateway_session_id } from '../gateways/upigateway.ts';
import { require_pay2new } from '../pay2new/client.ts';
import {
  add_money_methods,
  method_of,
  older_choice,
  require_method,
  require_top_ups,
  top_ups_on,
} from './methods.ts';
import { open_top_up, receipt_id, unused_id } from './order.ts';
import { razorpay_address } from './razorpay-page.ts';

/**
 * These two are only reported by `add_money_config`. The actions below check against the limits of
 * the chosen method, which may go higher: PayU takes up to 5000.
 */
const ADD_MONEY_MIN = 100;
const ADD_MONEY_MAX = 2000;

/**
 * Reads the amount from the request and compares in paise, both limits included: with a minimum of
 * 100, Rs. 99.99 is 9999 against 10000 and is refused. An amount that cannot be read counts as
 * nothing. Zero is refused by itself, so a minimum of 0 in the settings would not let it through.
 */
function amount_within({ min, max }: { min: number; max: number }, refusal: string): Paise {
  const amount = maybe_paise(param_float('amount')) ?? NOTHING;
  if (amount <= 0 || amount < paise(min) || amount > paise(max))
    throw new ApiException(refusal, 'BAD_AMOUNT');
  return amount;
}

async function active_member(): Promise<Account> {
  const user = await auth_user();
  require_active(user);
  return user;
}

/**
 * Methods are listed only while top-ups are on, because `add_money_methods` does not look at that
 * switch itself.
 */
export async function add_money_config() {
  await auth_user();
  const settings = await gateway();
  const active = await top_ups_on();
  // `native` names the older single choice if it is one of these three; with Smart UPI chosen, for
  // example, it is null.
  return out(true, 'Successfully', {
    active,
    gateway: text_in(settings, 'mobile_add_gateway'),
    native: ['upigateway', 'razorpay', 'tez'].find((id) => id === older_choice(settings)) ?? null,
    methods: active ? await add_money_methods() : [],
    min: ADD_MONEY_MIN,
    max: ADD_MONEY_MAX,
    fallback_url: null,
  });
}

/** UPI Gateway, the one method that an account may use before it is activated. */
export async function add_money_create() {
  const user = await auth_user();
  // The method comes before the amount, since it brings the limits.
  const method = await require_method('upigateway');
  await require_top_ups();
  const amount = amount_within(method, `Amount must be between ${method.min} and ${method.max}`);
  // Counted after the amount is checked, so a mistyped amount does not use up one of the 10 tries
  // an hour.
  await throttle(`addmoney:${user.id}`, 10, 3600);
  // For account 57 this may be "482913M57". Six random digits can repeat for the same account, so
  // the id is checked against the ledger.
  const order_id = await unused_id(() => `${random_digits(6)}M${user.id}`);
  // The gateway finds it under its day alone, and midnight may come before the answer.
  const date_time = now();
  const created = await upigateway_create(user, order_id, amount);
  // Read before the row is written, so an error thrown here leaves no order in the ledger.
  const payment_url = payment_page(created, {
    gateway: 'UPI Gateway',
    yes: 'status',
    address: 'data.payment_url',
    why: 'msg',
  });
  // The columns given here replace the usual ones; without `date_time` the row would carry the
  // time of the insert instead of the one taken before the request.
  await open_top_up(user, 'UPIGATEWAY', order_id, amount, {
    date_time,
    balance: 0,
    remark: 'Process from Payment Gateway',
  });
  return out(true, 'Order created', {
    order_id,
    payment_url,
    amount: rupees(amount),
    session_id: upigateway_session_id(created),
    gateway_fields: Object.keys(value_in(created, 'data') ?? {}),
  });
}

export async function razorpay_create() {
  const user = await active_member();
  const method = await require_method('razorpay');
  await require_top_ups();
  const amount = amount_within(method, `Min Rs.${method.min} Max Rs.${method.max} Allowed!`);
  await throttle(`rzp:${user.id}`, 15, 3600);
  const receipt = await receipt_id(user);
  const reference = await razorpay_order(receipt, amount);
  // `orderid` keeps our receipt, while `reference` becomes Razorpay's id. The payment page, the
  // proof and the later check all find the order by that id, so it must not be left at its usual
  // value, the receipt.
  await open_top_up(user, 'Razorpay', receipt, amount, { reference });
  const pay_url = await razorpay_address('rzp_page', reference);
  return out(true, 'Order created', { ...(await checkout_order(user, reference, amount)), pay_url });
}

export async function tez_create() {
  const user = await active_member();
  const method = await require_method('tez');
  await require_top_ups();
  const amount = amount_within(method, `Min ₹${method.min} Max ₹${method.max}`);
  await throttle(`tez:${user.id}`, 15, 3600);
  // The id holds no account, so all members who start within one second share the same 1000
  // endings; `unused_id` draws again when one is taken.
  const order_id = await unused_id(() => `TZ${unix_time()}${random_digits(3)}`);
  const links = await tez_order(user, order_id, amount);
  // `method_of` and `is_tez` know the order by "tez" in this label. `reference` stays equal to the
  // id, and it is what the gateway is asked about later.
  await open_top_up(user, 'TezGateway', order_id, amount, { remark: null });
  return out(true, 'Order created', { order_id, ...links });
}

export async function atm_create() {
  const user = await active_member();
  await require_top_ups();
  // This method is not in the catalogue: its limits come from the Pay2New settings, and it is
  // refused while those are not ready.
  const method = await require_method('upiqr');
  const refusal = `Amount must be in multiples of Rs.100, from Rs.${method.min} to Rs.${method.max}.`;
  const amount = amount_within(method, refusal);
  // Both sides are in paise: Rs. 250 is 25000, which leaves 5000 over 10000 and is refused, while
  // Rs. 300 leaves 0.
  if (amount % paise(100) !== 0) throw new ApiException(refusal, 'BAD_AMOUNT');
  const mobile = param('customer_mobile');
  if (!is_mobile(mobile)) throw new ApiException('Enter a valid 10-digit mobile number.', 'FORM');
  await require_pay2new();
  await throttle(`atmqr:${user.id}`, 30, 3600);
  const draw = () => `UQ${unix_time()}${random_digits(4)}U${user.id}`;
  // Looked up among the request ids of `p2n_topups`, not in the ledger as with the other methods.
  const order_id = await unused_id(draw, 'p2n_topups WHERE request_id = ?');
  const qr = await upi_qr_order(user, order_id, amount, mobile);
  // In lower case this label is the key in `CHECKS`, and `method_of` compares it with the method's
  // name. Changed here alone, new orders could no longer be checked.
  await open_top_up(user, 'UPI QR Pay', order_id, amount);
  return out(true, 'QR ready', { order_id, gateway: 'upiqr', ...qr, amount: rupees(amount) });
}

type Hosted = {
  /** Stands in its orders, and tells their method later: its id, with whatever capitals. */
  label: string;
  /**
   * Stands before the account's id in the order's id, which ends in "S57" for account 57 at
   * SmartUPI.
   */
  letter: string;
  /**
   * Places the order under our id. What it returns goes to the app as part of the answer.
   */
  order(payer: Account, id: string, amount: Paise): Promise<object>;
};

/** Gateways that take the payment on a page of their own. */
const HOSTED: Hosted[] = [
  { label: 'PayU', letter: 'P', order: payu_order },
  { label: 'PhonePE', letter: 'P', order: phonepe_order },
  { label: 'SmartUPI', letter: 'S', order: smartupi_order },
];

/**
 * One action for the gateways in `HOSTED`; the request names which.
 */
export async function gw_create() {
  const user = await active_member();
  await require_top_ups();
  const unavailable = 'This payment method is not available.';
  const method = await require_method(param('gateway').toLowerCase(), unavailable);
  const amount = amount_within(method, `Min Rs.${method.min} Max Rs.${method.max} Allowed!`);
  await throttle(`gw:${user.id}`, 15, 3600);
  // Labels are matched through `method_of`, so "PhonePE" finds the id "phonepe".
  const hosted = HOSTED.find(({ label }) => method_of(label) === method.id);
  // Reached by a method that is offered but has an action of its own, such as Razorpay. It is
  // refused before an id is drawn or a gateway asked.
  if (!hosted) throw new ApiException(unavailable, 'SERVICE_DOWN');
  const order_id = await receipt_id(user, hosted.letter);
  const page = await hosted.order(user, order_id, amount);
  await open_top_up(user, hosted.label, order_id, amount);
  // `page` is spread last, so a field of the gateway's answer replaces one of the same name before
  // it.
  return out(true, 'Order created', { order_id, gateway: method.id, amount: rupees(amount), ...page });
}
