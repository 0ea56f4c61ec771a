import { paise } from '../../contract/money.ts';
import { ApiException } from '../frame/errors.ts';
import { write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { per_request } from '../frame/request.ts';
import type { Operator } from '../money/operators.ts';
import type { FinalState } from '../money/order-kind.ts';
import { type Change, change_order } from '../money/order-life.ts';
import { adapter_of, CONFIGURATION_MISSING, can_be_asked } from './adapters.ts';
import { attempt_at, refused_before } from './attempts.ts';
import { forget_claims, keep_claim } from './claims.ts';
import { backup_mark, with_entry } from './order-log.ts';
import { held_by, RECHARGES } from './orders.ts';
import {
  api_definition,
  type Errand,
  NO_ANSWER,
  type Provider,
  type ProviderResult,
  provider_and_code,
} from './providers.ts';

/** The row that stands for "nobody": never called as a backup. */
const NO_BACKUP = 6;

/** An answer, and the provider that holds the order after it: whoever settles must still find it there. */
export type Dispatched = ProviderResult & { api_id: number | null };

/** A provider that an operator's orders can go to, or why they go nowhere. */
type Route = { api_id: number; provider: Provider | undefined; code: string } | { refusal: string };

async function main_route(operator: Operator): Promise<Route> {
  const { api_id, api_operator_id: code_row } = operator;
  if (!api_id) return { refusal: 'Invalid operator.' };
  // Read once for a sale: before its payment, and kept for its sending.
  const { provider, code } = await per_request(`route:${api_id}:${code_row}`, () =>
    provider_and_code(api_id, code_row),
  );
  return code === null ? { refusal: 'Operator code missing for primary API.' } : { api_id, provider, code };
}

/** Without one, the main provider's refusal is the last word. */
async function backup_route(operator: Operator): Promise<Route | undefined> {
  const { backup_api_id: api_id, backup_api_operator_id: code_row } = operator;
  if (!api_id || !code_row || !(await api_definition(api_id))) return undefined;
  if (api_id === NO_BACKUP) return { refusal: 'Transaction Failed' };
  const { provider, code } = await provider_and_code(api_id, code_row);
  return code === null ? { refusal: 'Operator code missing for backup API.' } : { api_id, provider, code };
}

const is_set_up = async (route: Route | undefined): Promise<boolean> =>
  route !== undefined &&
  'provider' in route &&
  route.provider !== undefined &&
  adapter_of(route.provider).is_set_up(route.provider);

/** A sale asks this before the PIN, so that nothing is debited for an order that could go to nobody. */
export async function require_route(operator: Operator): Promise<void> {
  const main = await main_route(operator);
  if (await is_set_up(main)) return;
  if (!('refusal' in main) && (await is_set_up(await backup_route(operator)))) return;
  throw new ApiException('This operator is not configured yet. Please contact support.', 'CONFIG');
}

/** One attempt at one provider. */
export async function provider_recharge(
  provider: Provider | undefined,
  errand: Errand,
): Promise<ProviderResult> {
  if (!provider)
    return { status: 'Failed', message: CONFIGURATION_MISSING, opid: '', txnid: errand.order_id };
  const answer = await adapter_of(provider).recharge(errand, provider);
  if (!can_be_asked(provider)) await keep_answer(errand, provider, answer);
  return answer;
}

/** Who cannot be asked says it only once: whatever interrupts us now, the scheduled check finds his word. */
async function keep_answer({ order_id }: Errand, { api_id }: Provider, answer: ProviderResult) {
  const { status, opid, message, txnid, unsent } = answer;
  // Who never got the order has said nothing, and may get it later.
  if (status === 'Pending' || unsent) return;
  const claim = { state: status.toLowerCase() as FinalState, opid, message, said: write_json(txnid) };
  await keep_claim({ order_id, api_id }, claim).catch((error) =>
    log('recharge', error, `${order_id}: the answer "${status}" of provider ${api_id} was not kept:`),
  );
}

/**
 * The order names its provider before anything is sent, so one without a provider was never sent.
 * False when somebody settled it meanwhile: then nothing may be bought any more.
 */
const first_attempt = (order_id: string, api_id: number): Promise<boolean> =>
  change_order({ kind: RECHARGES, order_id }, 'pending', { set: { api_id }, only: held_by(null) }, [
    attempt_at(order_id, api_id),
  ]);

/** The refused attempt's transaction id goes: asked about it, a provider would speak of the wrong attempt. */
const second_attempt = (order_id: string, from: number, to: number): Promise<boolean> => {
  const log = with_entry('request_log', backup_mark(from, to));
  const change = {
    set: { api_id: to, txn_id: ['order_id'], request_log: log },
    only: held_by(from),
  } satisfies Change;
  return change_order({ kind: RECHARGES, order_id }, 'pending', change, [
    refused_before(order_id),
    attempt_at(order_id, to),
  ]);
};

/**
 * Sends a paid order to its operator's main provider, and after a clear refusal once to the backup.
 * It never throws: whatever happens on the way, the order may be alive.
 */
export async function dispatch_recharge(
  operator: Operator,
  order: Omit<Errand, 'code' | 'operator_id'>,
): Promise<Dispatched> {
  const { order_id } = order;
  const { operator_id } = operator;
  let api_id: number | null = null;
  const failed = (message: string): Dispatched => ({
    status: 'Failed',
    message,
    opid: '',
    txnid: order_id,
    api_id,
  });
  try {
    if (order.amount < paise(1)) return failed('Invalid amount.');
    const main = await main_route(operator);
    if ('refusal' in main) return failed(main.refusal);
    if (!(await first_attempt(order_id, main.api_id))) return failed('');
    api_id = main.api_id;
    const answer = await provider_recharge(main.provider, { ...order, operator_id, code: main.code });
    const backup = answer.status === 'Failed' ? await backup_route(operator) : undefined;
    if (!backup) return { ...answer, api_id };

    if ('refusal' in backup) return failed(backup.refusal);
    if (!(await second_attempt(order_id, main.api_id, backup.api_id))) return failed('');
    if (backup.api_id === main.api_id) await forget_claims(order);
    api_id = backup.api_id;
    const errand = { ...order, operator_id, code: backup.code };
    return { ...(await provider_recharge(backup.provider, errand)), api_id };
  } catch (error) {
    log('recharge', error, `dispatch error ${order_id}:`);
    return { ...NO_ANSWER, api_id };
  }
}
