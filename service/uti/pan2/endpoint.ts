/*
 * Answers a shop's requests about PAN 2.0, from activation and prices to new applications and what
 * follows them. Selling goes through `seller`, which first requires the service to be on. History,
 * receipt and tracking skip that switch, so earlier applications can still be followed while
 * selling is off. Actions on one application find it through `named`, hand it to the functions of
 * `follow.ts` and wrap the outcome with `told` or `mark`.
 */
import { money, rupees } from '../../../contract/money.ts';
import { is_pin_code } from '../../../contract/numbers.ts';
import type { Pan2Status } from '../../../contract/uti.ts';
import { fetch_all } from '../../database/sql.ts';
import { ApiException, bad_input, found, listed, out } from '../../frame/answer.ts';
import { asked_rows } from '../../frame/asked-rows.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param, param_int, raw_param, report_page } from '../../frame/input.ts';
import { is_record, text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { master } from '../../frame/site.ts';
import { require_service } from '../../frame/switches.ts';
import { attach_balances } from '../../money/balances.ts';
import { order_state } from '../../money/order-kind.ts';
import { agreed, type RechpayAnswer, rechpay, require_rechpay } from '../../pan/rechpay.ts';
import { pan2_activate } from './activation.ts';
import {
  confirmed_application,
  documents_page,
  no_application,
  objection_page,
  pan2_receipt,
  pan2_track,
  set_objection,
} from './follow.ts';
import { read_form } from './form.ts';
import { PAN2 } from './orders.ts';
import { epan_rate, pan2_rate } from './prices.ts';
import { application_price, refuse_repeat, submit_application } from './submit.ts';

function seller() {
  require_service('utipan');
  return auth_user();
}

/**
 * The signed-in user goes along with the id, so the application is looked up for him. `kyc: false`
 * drops a demand that `seller` leaves in place.
 */
const named = async () => confirmed_application(param_int('id'), await auth_user({ kyc: false }));

function named_while_on() {
  require_service('utipan');
  return named();
}

async function mark(on: boolean, message: string) {
  // A false answer means that the objection was not set or cleared, and the shop is told the same
  // as for an application that does not exist.
  if (!(await set_objection(await named_while_on(), on))) throw no_application();
  return out(true, message);
}

const told = ([message, results]: readonly [string, object]) => out(true, message, results);

/**
 * An empty list counts as a failure even when the provider agreed, and the provider's own message
 * goes out with it.
 */
const looked_up = (answer: RechpayAnswer, list: unknown[]) =>
  out(agreed(answer) && list.length > 0, text_in(answer, 'message'), list);

/**
 * An entry is either plain text or a record that may hold the name under one of three keys. The
 * first that is not blank wins: `{ district_name: ' ', name: 'Pune ' }` gives "Pune". Without any
 * it gives empty text, which `districts` filters out.
 */
const district_name = (entry: unknown): string =>
  (typeof entry === 'string'
    ? [entry]
    : ['district_name', 'name', 'district'].map((key) => text_in(entry, key))
  )
    .map((name) => name.trim())
    .find(Boolean) ?? '';

export const utipan = endpoint({
  async status() {
    const user = await seller();
    // `service_on` can be a constant: with the service off, `seller` has thrown before this line.
    return found({
      service_on: true,
      active: user.pancard_active === 'YES',
      activation_fee: money((await master()).pancard_charge),
      paper_pan_rate: rupees(await pan2_rate(user, 'p_pan_card')),
      epan_rate: rupees(await epan_rate(user)),
    } satisfies Pan2Status);
  },

  async activate() {
    const user = await seller();
    // Comes before the PIN and the payment, so a failure here costs the shop nothing.
    await require_rechpay();
    await verify_pin(user, raw_param('t_pin'));
    await pan2_activate(user);
    return out(true, 'Service activated', { active: true });
  },

  async districts() {
    await throttle(`utidist:${(await seller()).id}`, 60, 600);
    const state = param('state');
    if (!/^\d+$/.test(state)) throw bad_input('Select a valid state.');
    const answer = await rechpay('pancard_district', { state });
    // Anything but a list becomes an empty one, which `looked_up` then reports as a failure.
    const entries = Array.isArray(answer.results) ? answer.results : [];
    return looked_up(answer, entries.map(district_name).filter(Boolean));
  },

  /** Older releases of the app ask for it. */
  async ao_codes() {
    await throttle(`utiao:${(await seller()).id}`, 60, 600);
    const [state, pin_code] = [param('state'), param('pin_code')];
    if (!/^\d+$/.test(state) || !is_pin_code(pin_code))
      throw bad_input('Select the state and enter a 6-digit PIN code.');
    const answer = await rechpay('pancard_aodetails', { state, pin_code });
    // Takes one record as well as a list of them: `{…}` becomes `[{…}]`, and a list stays as it
    // is. What is not a record is dropped.
    return looked_up(answer, [answer.results].flat().filter(is_record));
  },

  async submit() {
    const user = await seller();
    if (user.pancard_active !== 'YES') throw new ApiException('Service Not Active', 'NOT_ACTIVE');
    // Everything that can refuse the application comes before `submit_application`. The throttle
    // stands last, so a bad form, a repeat or a wrong PIN uses up none of the shop's allowance.
    const form = read_form(param);
    const price = await application_price(user, form);
    await refuse_repeat(form);
    await require_rechpay();
    await verify_pin(user, raw_param('t_pin'));
    await throttle(`utipan:${user.id}`, 20, 3600);
    return submit_application(user, form, price);
  },

  async history() {
    const user = await auth_user({ kyc: false });
    const status = param('status');
    // The condition on `user_id` holds whatever is asked, so a shop finds its own rows alone. A
    // status that `order_state` does not know gives `false`, which adds no condition.
    const [where, ...values] = asked_rows(
      'created_at',
      ['order_id', 'txn_id', 'application_no', 'name'],
      ['user_id = ?', user.id],
      order_state(PAN2, status) !== undefined && ['status = ?', status],
    );
    const { limit, offset } = report_page();
    const rows = await fetch_all(
      `SELECT id, order_id, txn_id, pay_ref_no, application_no, type, mode, name, dob, amount, old_balance, new_balance,
         status, refund, created_at FROM pancard WHERE ${where} ORDER BY created_at DESC, id DESC LIMIT ? OFFSET ?`,
      [...values, limit, offset],
    );
    // Tells `attach_balances` which columns of the row hold the balances before and after.
    const stored = { opening: 'old_balance', closing: 'new_balance' };
    return listed(await attach_balances(rows, user.username, 'order_id', stored));
  },

  receipt: async () => told(await pan2_receipt(await named())),
  track: async () => told(await pan2_track(await named())),
  // These two, like the marks below, need the service to be on; receipt and tracking do not.
  upload_docs: async () => told(await documents_page(await named_while_on())),
  objection_upload: async () => told(await objection_page(await named_while_on())),
  mark_objection: () => mark(true, 'Marked Objection Successfully'),
  clear_objection: () => mark(false, 'Clear Objection Successfully'),
});
