import { throttle } from '../frame/limits.ts';
import { adapter_of } from './adapters.ts';
import { order_by_row } from './orders.ts';
import { api_definition, type DisputeResult } from './providers.ts';

/** Tells the provider of a successful order that the customer did not get it. */
async function provider_dispute(id: number): Promise<DisputeResult> {
  const order = await order_by_row(id);
  if (!order) return { status: 'Failed', message: 'Order not found' };
  const provider = await api_definition(order.api_id);
  if (!provider) return { status: 'Pending', message: 'Dispute URL not configured for this API' };
  return adapter_of(provider).dispute(order, provider);
}

/** The same for the order's owner. The mark that it was disputed comes only with the provider's answer. */
export async function member_dispute(id: number): Promise<DisputeResult> {
  await throttle(`dispute:${id}`, 1, 60);
  return provider_dispute(id);
}
