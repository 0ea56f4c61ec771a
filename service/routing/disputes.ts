import { after_response } from '../frame/answer.ts';
import { log } from '../frame/log.ts';
import { adapter_of } from './adapters.ts';
import { log_exchange, NOT_TAKEN } from './order-log.ts';
import { mark_disputed, order_by_row } from './orders.ts';
import { api_definition, type Untaken } from './providers.ts';

/** What the seller reads, wherever the complaint went: from now on the office looks after it. */
const RAISED = 'Dispute raised. We will look into it.';

/**
 * The seller of a successful order says that the customer did not get it. The mark shows the office the complaint, so
 * he need not wait until its provider has heard of it. Of two taps the second finds the mark.
 */
export async function member_dispute(id: number): Promise<string> {
  if (await mark_disputed(id)) after_response(() => tell_provider(id));
  return RAISED;
}

async function tell_provider(id: number): Promise<void> {
  const order = await order_by_row(id);
  if (!order) return;
  const provider = await api_definition(order.api_id);
  const failed = (error: unknown): Untaken => {
    log('dispute', error, `${order.order_id}:`);
    return 'The complaint could not be made';
  };
  const untaken = provider
    ? await adapter_of(provider).dispute(order, provider).catch(failed)
    : 'No such provider';
  if (!untaken) return;
  const asked = { provider: provider ?? { api_name: 'Provider' }, what: 'Dispute' } as const;
  await log_exchange(order.order_id, { ...asked, sent: NOT_TAKEN, came: untaken });
}
