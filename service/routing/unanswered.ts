import type { HttpResult } from '../frame/http.ts';
import { log_exchange, NO_REPLY, NOT_SENT } from './order-log.ts';
import type { Provider, ProviderResult } from './providers.ts';

/**
 * What came of an order whose provider did not answer, as its story tells it. One that surely never left counts as
 * refused: the backup may try, or the money goes back at once. Any other may have been carried out.
 */
export async function unanswered(
  order_id: string,
  provider: Pick<Provider, 'api_name'>,
  { error, connected }: Pick<HttpResult, 'error' | 'connected'>,
): Promise<ProviderResult> {
  const sent = connected ? NO_REPLY : NOT_SENT;
  await log_exchange(order_id, { provider, what: 'Recharge', sent, came: `Failed: ${error}` });
  const told = { message: `Curl Error: ${error}`, opid: '', txnid: order_id };
  return connected ? { status: 'Pending', ...told } : { status: 'Failed', ...told, unsent: true };
}
