/*
 * Moves a pending order from one provider to another and sends it there. rsd_send takes the lock
 * of the scheduled check, send_locked tests the order and asks the old provider, move writes the
 * new holder into the row, and only then does attempt call the new provider. That order matters:
 * once the row names the new provider, an answer of the old one no longer matches it.
 */
import { paise } from '../../contract/money.ts';
import type { RechargeState } from '../../contract/recharge.ts';
import { with_long_lock } from '../database/locks.ts';
import type { Write } from '../database/writes.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { db_credentials } from '../frame/config.ts';
import { job_lock } from '../frame/cron.ts';
import { log } from '../frame/log.ts';
import { type Change, change_order } from '../money/order-life.ts';
import { adapter_of } from './adapters.ts';
import { attempt_at, had_before } from './attempts.ts';
import { provider_recharge } from './dispatch.ts';
import { resend_mark, with_entry } from './order-log.ts';
import { held_by, no_such_order, type Order, order_by_row, RECHARGES, UNDER_PROCESS } from './orders.ts';
import { settle_recharge } from './outcome.ts';
import { api_definition, NO_ANSWER, type Provider } from './providers.ts';
import { type Choice, rsd_block, rsd_choices, rsd_is_safe } from './resend-choices.ts';
import { recharge_status_from_provider } from './status.ts';

export const order_changed = () =>
  new ApiException('This order changed just now. Reload and look again.', 'BUSY');

/**
 * Where the order stands afterwards; success may also come from the old provider, with nothing
 * sent again.
 */
type Outcome = { state: RechargeState; message: string };

/** Sends a pending order through another provider. Without a clear refusal by the old one, somebody must accept the risk. */
export function rsd_send(id: number, api_id: number, risk_accepted: boolean): Promise<Outcome> {
  // Wrapped in a function so that the order is not even read before the lock is held.
  const send = () => send_locked(id, api_id, risk_accepted);
  // The scheduled check must not settle the order through its old provider meanwhile.
  return with_long_lock(db_credentials(), job_lock('recharge'), 15, send, () => {
    throw new ApiException('The status check is running. Please try again in a minute.', 'BUSY');
  });
}

async function send_locked(id: number, api_id: number, risk_accepted: boolean): Promise<Outcome> {
  const order = await order_by_row(id);
  if (!order) throw no_such_order();
  const reason = rsd_block(order);
  if (reason) throw new ApiException(reason, 'NOT_ELIGIBLE');
  // The choices are worked out again under the lock, because the list that somebody picked from
  // may be out of date by now.
  const choice = (await rsd_choices(order)).find((one) => one.api_id === api_id);
  const provider = choice && (await api_definition(api_id));
  if (!provider) throw bad_input('This API cannot be used for this order.');
  const { is_set_up, logged } = adapter_of(provider);
  // Checked before the row is moved, so that a missing key leaves the order where it was.
  if (!(await is_set_up(provider))) throw bad_input(`The ${logged.as} API key is not set.`);

  if (!(await rsd_is_safe(order))) {
    // A success found here is settled with the old provider and ends the matter; sending again
    // would buy twice.
    const { status, opid, message } = await recharge_status_from_provider(order);
    if (status === 'success') {
      const settled = await settle_recharge(order, 'success', opid, message);
      return {
        state: 'success',
        message: `The old provider says it is already successful, so nothing was sent again. (${settled})`,
      };
    }
    // Pending is no refusal: the old provider may still deliver, so going on takes the accepted
    // risk. A plain "failed" needs none.
    if (status !== 'failed' && !risk_accepted)
      throw new ApiException(
        'The old provider has not said it failed. Tick the risk box to send anyway.',
        'CONFIRM',
      );
  }
  // Whoever sold it, from now on we alone know where it is.
  const afresh: Change['set'] = { txn_id: ['order_id'], time: ['NOW()'], remark: UNDER_PROCESS, ours: 1 };
  const { order_id, api_id: from } = order;
  // An order without a provider has no earlier holder to write down.
  const rows = [...(from === null ? [] : [had_before(order_id, from)]), attempt_at(order_id, api_id)];
  // False when the order was settled or moved since it was read. Nothing has been sent yet, so
  // stopping costs nothing.
  if (!(await move(order, from, api_id, afresh, rows))) throw order_changed();
  return attempt(order, choice, provider);
}

/** From here on late answers of the provider who held the order no longer match it. */
const move = (
  { order_id }: Order,
  from: number | null,
  to: number | null,
  set: Change['set'],
  rows: Write[] = [],
): Promise<boolean> => {
  const log = with_entry('request_log', resend_mark(from, to));
  // The change applies only while the order is pending and still held by `from`; of two movers,
  // the second finds another holder.
  const change = { set: { ...set, api_id: to, request_log: log }, only: held_by(from) };
  return change_order({ kind: RECHARGES, order_id }, 'pending', change, rows);
};

/** The new provider has never heard of the order, and the old one may have carried it out: it is asked again. */
const move_back = (order: Order, from: number): Promise<boolean> => {
  // The order was read before the move, so these are the values that the move overwrote.
  const { api_id, txn_id, time, remark, ours } = order;
  return move(order, from, api_id, { txn_id, time, remark, ours });
};

async function attempt(order: Order, { api_id, name, code }: Choice, provider: Provider): Promise<Outcome> {
  const { order_id, number, operator_id } = order;
  const errand = { order_id, number, operator_id, code, amount: paise(order.amount), optional: [number] };
  // After an error the call may have arrived all the same, so it counts as pending and not as
  // failed.
  const answer = await provider_recharge(provider, errand).catch((error) => {
    log('resend', error, `${order_id} through ${name}, stays pending:`);
    return NO_ANSWER;
  });
  if (answer.unsent) {
    await move_back(order, api_id);
    throw new ApiException(
      `Nothing was sent to ${name} (${answer.message}). The order stays as it was.`,
      'PROVIDER',
    );
  }
  const state = answer.status.toLowerCase() as RechargeState;
  if (state === 'pending') {
    // A report may have settled the order in the meantime; then this remark is not written.
    const change = { set: { remark: 'Sent again by admin' }, only: held_by(api_id) };
    await change_order({ kind: RECHARGES, order_id }, 'pending', change);
    return {
      state,
      message: `Sent to ${name}. It is still pending and will be checked automatically.`,
    };
  }
  // The row in hand still names the old provider. Without the new api_id the settlement would not
  // match the order.
  const settled = await settle_recharge({ ...order, api_id }, state, answer.opid, answer.message);
  return {
    state,
    message: `${name}: Recharge ${state === 'success' ? 'successful' : 'failed'} (${settled})`,
  };
}
