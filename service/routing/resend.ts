import { setTimeout as sleep } from 'node:timers/promises';
import { paise } from '../../contract/money.ts';
import type { RechargeState } from '../../contract/recharge.ts';
import { LongLocks } from '../database/locks.ts';
import { execute, fetch_all } from '../database/sql.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { db_credentials } from '../frame/config.ts';
import { job_lock } from '../frame/cron.ts';
import { log } from '../frame/log.ts';
import { operator_row } from '../money/operators.ts';
import { provider_recharge } from './dispatch.ts';
import { has_received, resend_mark } from './order-log.ts';
import { no_such_order, type Order, order_by_row, UNDER_PROCESS } from './orders.ts';
import { api_definition, NO_ANSWER, type Provider, SENDS_NOWHERE } from './providers.ts';
import { settle_recharge } from './settlement.ts';
import {
  BEING_PROCESSED,
  is_being_processed,
  may_be_forgotten,
  recharge_status_from_provider,
} from './status.ts';

/** Bills need details that the order row does not keep. */
const RSD_TYPES = ['MOBILE', 'PREPAID', 'DTH', 'GOOGLEPLAY'];

/** Why the order cannot be sent through another provider; empty when it can. */
export function rsd_block(order: Order): string {
  if (order.status.toLowerCase() !== 'pending') return 'Only a pending recharge can be sent again.';
  if (!RSD_TYPES.includes(order.operator_type.toUpperCase()))
    return 'Only mobile, DTH and Google Play recharges can be sent again.';
  return is_being_processed(order) ? BEING_PROCESSED : '';
}

/** True when the order's provider never heard of it, so that it cannot be carried out there. */
export const rsd_never_sent = (provider: Provider | undefined): boolean =>
  !provider || SENDS_NOWHERE.includes(provider.api_name);

type Choice = { api_id: number; name: string; code: string };

/** The providers through which the order may still be sent. */
export async function rsd_choices(order: Order): Promise<Choice[]> {
  const operator = await operator_row(order.operator_id);
  if (!operator) return [];
  const live = await fetch_all<Provider & { code: string }>(
    `SELECT a.*, TRIM(c.operator_id) AS code FROM apis a JOIN api_operator c ON c.api_id = a.api_id
     WHERE a.status = '1' AND c.operator_name = ? AND c.operator_type = ? AND TRIM(c.operator_id) <> ''
     ORDER BY a.api_name`,
    [operator.operator_name, operator.operator_type],
  );
  return live
    .filter(
      (provider) =>
        provider.api_id !== order.api_id &&
        !rsd_never_sent(provider) &&
        provider.api_url.trim() !== '' &&
        // It would refuse the order as a repetition, and the refusal would look like a failure.
        !has_received(order, provider),
    )
    .map(({ api_id, api_name, code }) => ({ api_id, name: api_name, code }));
}

export const order_changed = () =>
  new ApiException('This order changed just now. Reload and look again.', 'BUSY');

type Outcome = { state: RechargeState; message: string };

/** Sends a pending order through another provider. Without a clear refusal by the old one, somebody must accept the risk. */
export async function rsd_send(id: number, api_id: number, risk_accepted: boolean): Promise<Outcome> {
  const locks = new LongLocks(db_credentials());
  try {
    const until = Date.now() + 15_000;
    // The scheduled check must not settle the order through its old provider meanwhile.
    while (!(await locks.take(job_lock('recharge')))) {
      if (Date.now() > until)
        throw new ApiException('The status check is running. Please try again in a minute.', 'BUSY');
      await sleep(200);
    }
    return await send_locked(id, api_id, risk_accepted);
  } finally {
    await locks.end();
  }
}

async function send_locked(id: number, api_id: number, risk_accepted: boolean): Promise<Outcome> {
  const order = await order_by_row(id);
  if (!order) throw no_such_order();
  const reason = rsd_block(order);
  if (reason) throw new ApiException(reason, 'NOT_ELIGIBLE');
  const choice = (await rsd_choices(order)).find((one) => one.api_id === api_id);
  if (!choice) throw bad_input('This API cannot be used for this order.');

  if (!rsd_never_sent(await api_definition(order.api_id))) {
    const { status, opid, message } = await recharge_status_from_provider(order);
    if (status === 'success') {
      const settled = await settle_recharge(order, 'success', opid, message);
      return {
        state: 'success',
        message: `The old provider says it is already successful, so nothing was sent again. (${settled})`,
      };
    }
    const refused = status === 'failed' && !may_be_forgotten(order);
    if (!refused && !risk_accepted)
      throw new ApiException(
        'The old provider has not said it failed. Tick the risk box to send anyway.',
        'CONFIRM',
      );
  }
  const provider = await api_definition(api_id);
  if (!(await move(order, api_id))) throw order_changed();
  return attempt(order, choice, provider);
}

/** From here on the old provider's late answers no longer match the order. */
const move = async (order: Order, api_id: number): Promise<boolean> =>
  (await execute(
    `UPDATE recharges SET api_id = ?, txn_id = order_id, time = NOW(), remark = ?,
       request_log = CONCAT_WS('\\n', NULLIF(request_log, ''), ?)
     WHERE id = ? AND status = 'pending' AND api_id <=> ?`,
    [api_id, UNDER_PROCESS, resend_mark(order.api_id, api_id), order.id, order.api_id],
  )) === 1;

async function attempt(
  order: Order,
  { api_id, name, code }: Choice,
  provider: Provider | undefined,
): Promise<Outcome> {
  const { order_id, number, operator_id } = order;
  const errand = { order_id, number, operator_id, code, amount: paise(order.amount), optional: [number] };
  const answer = await provider_recharge(provider, errand).catch((error) => {
    log('resend', error, order_id);
    return NO_ANSWER;
  });
  const state = answer.status.toLowerCase() as RechargeState;
  if (state === 'pending') {
    await execute(
      "UPDATE recharges SET remark = 'Sent again by admin' WHERE id = ? AND status = 'pending' AND api_id = ?",
      [order.id, api_id],
    );
    return {
      state,
      message: `Sent to ${name}. It is still pending and will be checked automatically.`,
    };
  }
  const settled = await settle_recharge({ ...order, api_id }, state, answer.opid, answer.message);
  return {
    state,
    message: `${name}: Recharge ${state === 'success' ? 'successful' : 'failed'} (${settled})`,
  };
}
