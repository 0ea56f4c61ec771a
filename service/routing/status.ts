import { seconds_since } from '../frame/clock.ts';
import { failure_counts } from '../frame/company-words.ts';
import { adapter_of, can_be_asked } from './adapters.ts';
import { claimed_state } from './claims.ts';
import { type Order, PAYMENT_PROCESSING, UNDER_PROCESS } from './orders.ts';
import { api_definition, type StatusCheckResult, still_open } from './providers.ts';
import { WAITS } from './times.ts';

/** The member's own request may still be sending the order to its backup. */
export const is_being_processed = ({ status, time }: Pick<Order, 'status' | 'time'>): boolean =>
  status.toLowerCase() === 'pending' && seconds_since(time) < WAITS.sale;

/** True while the first answer is still on its way: what somebody decides now, it could prove wrong. */
export const is_being_sent = (order: Pick<Order, 'status' | 'time' | 'remark'>): boolean =>
  is_being_processed(order) && [UNDER_PROCESS, PAYMENT_PROCESSING].includes(order.remark);

export const BEING_PROCESSED = 'This order is still being processed. Try again after 2 minutes.';

/** By then every provider knows how an order ended, and some begin to forget it and call it failed. */
const REMEMBERED_SECONDS = 10 * 86_400;

export const may_be_forgotten = ({ time }: Pick<Order, 'time'>): boolean =>
  seconds_since(time) > REMEMBERED_SECONDS;

/**
 * A delivered order of that age is taken back by the office alone, also when the report carries a key or a signature:
 * whoever has them may have left us long ago.
 */
export const is_done_for_good = (order: Pick<Order, 'status' | 'time'>): boolean =>
  order.status.toLowerCase() === 'success' && may_be_forgotten(order);

export const TOO_OLD = 'Received. So old an order is changed by the office alone.';

/** Asks the order's provider what became of it; pending when nobody can tell. */
export async function recharge_status_from_provider(order: Order): Promise<StatusCheckResult> {
  if (is_being_processed(order)) return still_open(BEING_PROCESSED);
  const provider = await api_definition(order.api_id);
  if (!provider) return still_open('no status API');
  if (!can_be_asked(provider)) return (await claimed_state(order, provider)) ?? still_open('no status API');
  return counted(order, await adapter_of(provider).status(order, provider));
}

/** The answer as it counts for this order. */
function counted(order: Order, answer: StatusCheckResult): StatusCheckResult {
  if (answer.status !== 'failed') return answer;
  const delivered = order.status.toLowerCase() === 'success';
  // Nobody here knows under which id an older portal has sent it there, also when that portal is gone.
  const is_ours = order.ours !== null;
  const known = { delivered: delivered || !is_ours, age: seconds_since(order.time) };
  return (is_ours || !delivered) && failure_counts(known, answer.message, answer.doubtful)
    ? answer
    : { ...still_open(answer.message), uncounted: true };
}
