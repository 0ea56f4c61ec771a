/*
 * Offers the recharge actions of the app: look-ups, prices, buying from the wallet or through a
 * gateway, and what happened to an order. Handlers find the user from the session, read their
 * parameters and leave the work to the modules beside this one. Paid look-ups pass through
 * may_look_up first, and prices for quote and pay_methods come from asked_price. Buying from the
 * wallet keeps a strict order of limit, validation, PIN and execution.
 */
import { minus, NOTHING, rupees } from '../../contract/money.ts';
import { fetch_one } from '../database/sql.ts';
import { ApiException, bad_input, found, listed, out } from '../frame/answer.ts';
import { seconds_since } from '../frame/clock.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, param_int, raw_param, require_params } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { verify_pin } from '../frame/pin.ts';
import { auth_user, require_active } from '../frame/session.ts';
import { require_service } from '../frame/switches.ts';
import { operator_row } from '../money/operators.ts';
import { member_dispute } from '../routing/disputes.ts';
import { hrc_codes } from '../routing/hubble/recharge.ts';
import { type Order, was_disputed } from '../routing/orders.ts';
import { WAITS } from '../routing/times.ts';
import { told_order } from '../routing/told.ts';
import { RPAY_TTL } from './at-gateway/intent.ts';
import { rpay_create, rpay_gateways } from './at-gateway/start.ts';
import { rpay_cancel, rpay_status } from './at-gateway/status.ts';
import { face_value, look_throttle, need_mobile, recharge_validate } from './check.ts';
import { plan_dth_info, plan_dth_offers, plan_dth_refresh } from './dth-customer.ts';
import { plan_dth_plans } from './dth-plans.ts';
import { order_history, recent_numbers, team_members } from './history.ts';
import { plan_detect_operator, plan_mobile_plans, plan_roffer } from './mobile-lookups.ts';
import { offered_operators } from './operators.ts';
import { recharge_duplicate, recharge_execute, recharge_waiting } from './order.ts';
import { price_of } from './price.ts';

/** Look-ups cost money: a switched-off service makes none, and nobody makes them without end. */
async function may_look_up(service?: 'mobile' | 'dth'): Promise<void> {
  // The switch comes before the session and the limit, so asking for a switched-off service does
  // not use up the account's look-ups. Operator detection names no service and meets just the
  // limit.
  if (service) require_service(service);
  await look_throttle(await auth_user());
}

/** A look-up about one DTH customer. */
async function dth_look_up(ask: (number: string, operator: string) => Promise<unknown>) {
  await may_look_up('dth');
  // Both parameters must be there before the provider is asked, since that request costs money.
  require_params('number', 'operator');
  return found(await ask(param('number'), param('operator')));
}

/** The asker's price of an amount, whether or not it could be sold now. */
async function asked_price() {
  const user = await auth_user({ kyc: false });
  const operator = await operator_row(param('operator'));
  if (!operator) throw bad_input('Invalid input');
  // The bounds of face_value hold here too: zero, a negative amount, unreadable text or more than
  // 100,000 is refused. Whether the operator is active is left to recharge_validate.
  const amount = face_value(param('amount'));
  return { operator, amount, ...(await price_of(user, operator, amount)) };
}

/**
 * The columns that may_be_disputed needs, plus the id. The SELECT in dispute must name the same
 * ones, because the compiler does not compare this type with the SQL text.
 */
type Disputable = Pick<Order, 'id' | 'status' | 'time' | 'is_dispute'>;

/** A member complains once about an order. */
const may_be_disputed = (order: Disputable): boolean =>
  order.status.toLowerCase() === 'success' &&
  seconds_since(order.time) > WAITS.delivery &&
  !was_disputed(order);

export const recharge = endpoint({
  async operators() {
    await auth_user({ kyc: false });
    return found(await offered_operators(param('type', 'MOBILE').toUpperCase()));
  },

  async detect_operator() {
    await may_look_up();
    const number = param('number');
    const type = param('type', 'MOBILE').toUpperCase();
    if (type === 'MOBILE') need_mobile(number);
    else if (!number) throw bad_input('Number is required.');
    // Types other than DTH are looked up as MOBILE, though the ten-digit rule above applies to
    // MOBILE itself and the others just need some number.
    const detected = await plan_detect_operator(number, type === 'DTH' ? 'DTH' : 'MOBILE');
    // An unknown operator is an answer and not an exception, so whatever else was detected still
    // reaches the app.
    return detected.operator ? found(detected) : out(false, 'Operator not found', detected);
  },

  async plans() {
    await may_look_up('mobile');
    need_mobile(param('number'));
    return found(await plan_mobile_plans(param('operator'), param('circle_code')));
  },

  async roffer() {
    await may_look_up('mobile');
    need_mobile(param('number'));
    return found(await plan_roffer(param('number'), param('operator')));
  },

  async dth_plans() {
    await may_look_up('dth');
    return found(await plan_dth_plans(param('operator')));
  },

  dth_offers: () => dth_look_up(plan_dth_offers),
  dth_info: () => dth_look_up(plan_dth_info),
  dth_refresh: () => dth_look_up(plan_dth_refresh),

  /** What a recharge would cost, while the shop still types, and whether the number can have another one now. */
  async quote() {
    const { operator, amount, total, margin } = await asked_price();
    const is_charge = operator.amount_type.toLowerCase().startsWith('charge');
    const number = param('number');
    // The same margin is told as a commission or as a charge, with the other at zero. A margin of
    // 2.99 gives commission 2.99 and charge 0, or the reverse where amount_type begins with
    // "charge". The repeated flag is left out when there is no duplicate, while waiting is part of
    // every quote.
    return found({
      amount: rupees(amount),
      pay: rupees(total),
      commission: rupees(is_charge ? NOTHING : margin),
      charge: rupees(is_charge ? margin : NOTHING),
      ...((await recharge_duplicate(number)) && { repeated: true }),
      waiting: await recharge_waiting(number),
    });
  },

  async submit() {
    const user = await auth_user();
    // Counts attempts before they are checked, so refused orders and wrong PINs use up the limit
    // as well.
    await throttle(`rsub:${user.id}`, 20, 60);
    const checked = await recharge_validate(user, param('number'), param('operator'), param('amount'));
    // Must stand between validation and execution: what cannot be sold is refused without asking
    // about the PIN, and nothing is executed until the PIN holds. Execution gets the checked
    // values, not the raw parameters.
    await verify_pin(user, raw_param('t_pin'));
    const { ok, message, data } = await recharge_execute(user, checked);
    return out(ok, message, data);
  },

  async pay_methods() {
    const { amount, total } = await asked_price();
    // RPAY_TTL is in seconds, so 600 would be told as 10 minutes. An amount of 199 at a total of
    // 196.01 shows a commission of 2.99.
    return found({
      pay: rupees(total),
      ttl_minutes: RPAY_TTL / 60,
      methods: await rpay_gateways(amount, total),
      commission: rupees(minus(amount, total)),
    });
  },

  async pay_create() {
    const user = await auth_user();
    // Stands before rpay_create, so an account that fails this test starts no payment.
    require_active(user);
    const gateway = param('gateway').toLowerCase();
    return rpay_create(user, param('number'), param('operator'), param('amount'), gateway);
  },

  async pay_cancel() {
    await rpay_cancel(await auth_user(), param('intent_id'));
    // The state is the one that rpay_cancel hands to rpay_set; it is not read back from the
    // intent.
    return out(true, 'Cancelled', { state: 'expired' });
  },

  async pay_status() {
    // More than a read: for an awaiting intent this can settle the top-up and start the recharge.
    return found(await rpay_status(await auth_user({ kyc: false }), param('intent_id')));
  },

  async status() {
    const user = await auth_user({ kyc: false });
    const order = await fetch_one<Order>(
      `SELECT order_id, number, operator, operator_type, amount, debit_amt, ref_id, remark, status, date_time
       FROM recharges WHERE order_id = ? AND user_id = ?`,
      [param('order_id'), user.id],
    );
    // The query asks for the user's id too, so somebody else's order gets the same answer as one
    // that does not exist.
    if (!order) throw new ApiException('Order not found.', 'NOT_FOUND');
    if (order.status.toLowerCase() !== 'success') return found(told_order(order));
    // Codes are fetched just for an order that succeeded; for other states the request ends above
    // without that extra step.
    return found({ ...told_order(order), codes: await hrc_codes(order.order_id, user.id) });
  },

  async team_members() {
    return found(await team_members(await auth_user({ kyc: false })));
  },

  async recent_numbers() {
    return found(await recent_numbers(await auth_user({ kyc: false }), param('type')));
  },

  async history() {
    const { rows, limit, offset } = await order_history(await auth_user({ kyc: false }));
    return listed(rows, { limit, offset });
  },

  async dispute() {
    const user = await auth_user();
    // Takes the row's id, as told by history, and not the order_id that status takes.
    const order = await fetch_one<Disputable>(
      'SELECT id, status, time, is_dispute FROM recharges WHERE id = ? AND user_id = ?',
      [param_int('id'), user.id],
    );
    if (!order) throw new ApiException('Transaction not found.', 'NOT_FOUND');
    // The order must have succeeded, be older than WAITS.delivery and carry no earlier dispute.
    // This judges the row as it was read, so taps at the same moment can all pass; keeping them to
    // one complaint falls to member_dispute.
    if (!may_be_disputed(order))
      throw new ApiException('This Transaction Not Eligible for Dispute!!', 'NOT_ELIGIBLE');
    const message = await member_dispute(order.id);
    return out(true, message, { status: 'Pending', message });
  },
});
