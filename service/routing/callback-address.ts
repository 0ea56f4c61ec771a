import { callback_key_for, is_callback_key } from '../frame/secrets.ts';
import { api_public_base } from '../frame/site.ts';
import { can_be_asked } from './adapters.ts';
import { hrc_row_is } from './hubble/recharge.ts';
import { hubble_hook_url } from './hubble/store.ts';
import type { Order } from './orders.ts';
import type { Provider } from './providers.ts';

/** Whom a key belongs to. Orders that go to another host may go to another company, which gets one of its own. */
const key_holder = ({ api_id, hosts_before }: Pick<Provider, 'api_id' | 'hosts_before'>): string =>
  hosts_before ? `${api_id}:${hosts_before}` : `${api_id}`;

/** The address that a provider calls at an order's end. Who cannot be asked proves his word with a key. */
export async function callback_url_for(provider: Provider): Promise<string> {
  if (hrc_row_is(provider)) return hubble_hook_url();
  const address = `${api_public_base()}/callback.php/${provider.api_id}`;
  return can_be_asked(provider) ? address : `${address}/${await callback_key_for(key_holder(provider))}`;
}

/** Which orders somebody with this key may speak for; nothing when it is none. The host before this one keeps its own. */
export async function orders_under(
  key: string,
  { api_id, hosts_before, host_since }: Provider,
): Promise<((order: Pick<Order, 'time'>) => boolean) | undefined> {
  if (await is_callback_key(key, key_holder({ api_id, hosts_before }))) return () => true;
  const is_former =
    hosts_before > 0 && (await is_callback_key(key, key_holder({ api_id, hosts_before: hosts_before - 1 })));
  return is_former ? ({ time }) => time <= host_since! : undefined;
}
