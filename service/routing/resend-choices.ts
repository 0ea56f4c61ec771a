import { fetch_all } from '../database/sql.ts';
import { operator_row } from '../money/operators.ts';
import { receivers } from './attempts.ts';
import { mk_is } from './mobikwik/settings.ts';
import { is_theirs, type Order, thing_sold } from './orders.ts';
import { api_definition, type Provider, SENDS_NOWHERE } from './providers.ts';
import { BEING_PROCESSED, is_being_processed } from './status.ts';

/** Why the order cannot be sent through another provider; empty when it can. */
export function rsd_block(order: Order): string {
  if (order.status.toLowerCase() !== 'pending') return 'Only a pending recharge can be sent again.';
  // Bills need details that the order row does not keep.
  if (thing_sold(order) !== 'Recharge')
    return 'Only mobile, DTH and Google Play recharges can be sent again.';
  return is_being_processed(order) ? BEING_PROCESSED : '';
}

/** True when the order's provider never heard of it, so that it cannot be carried out there. */
export const rsd_never_sent = (provider: Provider | undefined): boolean =>
  !provider || SENDS_NOWHERE.includes(provider.api_name);

/** True when nobody else can carry the order out. */
export const rsd_is_safe = async (order: Order): Promise<boolean> =>
  !is_theirs(order) && rsd_never_sent(await api_definition(order.api_id));

export type Choice = { api_id: number; name: string; code: string };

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
  const had_it = await receivers(order.order_id);
  return live
    .filter(
      (provider) =>
        provider.api_id !== order.api_id &&
        !rsd_never_sent(provider) &&
        (provider.api_url.trim() !== '' || mk_is(provider)) &&
        // It would refuse the order as a repetition, and the refusal would look like a failure.
        !had_it.has(provider.api_id),
    )
    .map(({ api_id, api_name, code }) => ({ api_id, name: api_name, code }));
}
