import type { HttpResult } from '../frame/http.ts';
import { log_exchange, NO_REPLY, NOT_SENT } from './order-log.ts';
import type { Provider, ProviderResult } from './providers.ts';

type Named = Pick<Provider, 'api_name'>;

const note = (
  order_id: string,
  provider: Named,
  outcome: 'unsent' | 'silent',
  why: string,
): Promise<number> => {
  const sent = { unsent: NOT_SENT, silent: NO_REPLY }[outcome];
  return log_exchange(order_id, { provider, what: 'Recharge', sent, came: `Failed: ${why}`, outcome });
};

/** What came of an order that was never sent, as its story tells it: another provider may get it, and this one later. */
export async function not_sent(
  order_id: string,
  provider: Named,
  message: string,
  why = message,
): Promise<ProviderResult> {
  await note(order_id, provider, 'unsent', why);
  return { status: 'Failed', message, opid: '', txnid: order_id, unsent: true };
}

/**
 * The same of an order whose provider did not answer. One that surely never left counts as refused: the backup may try,
 * or the money goes back at once. Any other may have been carried out.
 */
export async function unanswered(
  order_id: string,
  provider: Named,
  { error, connected }: Pick<HttpResult, 'error' | 'connected'>,
): Promise<ProviderResult> {
  const message = `Curl Error: ${error}`;
  if (!connected) return not_sent(order_id, provider, message, error);
  await note(order_id, provider, 'silent', error);
  return { status: 'Pending', message, opid: '', txnid: order_id };
}
