import { host_of } from '../../contract/routing-desk.ts';
import { now } from '../frame/clock.ts';
import { read_list, write_json } from '../frame/json.ts';
import { callback_key_for, is_callback_key } from '../frame/secrets.ts';
import { api_public_base } from '../frame/site.ts';
import { can_be_asked } from './adapters.ts';
import { hrc_row_is } from './hubble/recharge.ts';
import { hubble_hook_url } from './hubble/store.ts';
import type { Order } from './orders.ts';
import type { Provider } from './providers.ts';

type FormerHost = { host: string; until: string };

const former_hosts = (provider: Provider) => read_list<FormerHost>(provider.former_hosts);

/** The list of them once the provider has this address. */
export function hosts_before(provider: Provider, address: string | undefined): string | null {
  const host = host_of(provider.api_url);
  // Whoever takes the address out may write another company's in later.
  if (!host || address === undefined || host_of(address) === host) return provider.former_hosts;
  return write_json([...former_hosts(provider), { host, until: now() }]);
}

/**
 * Whom a key belongs to. Orders that go to another host may go to another company, which gets one of its own. Whoever is
 * led to again has his old one: the address in between may have been mistyped.
 */
function key_holder(provider: Provider, host = host_of(provider.api_url)): string {
  const [first] = former_hosts(provider);
  return first && first.host !== host ? `${provider.api_id}:${host}` : `${provider.api_id}`;
}

/** The address that a provider calls at an order's end. Who cannot be asked proves his word with a key. */
export async function callback_url_for(provider: Provider): Promise<string> {
  if (hrc_row_is(provider)) return hubble_hook_url();
  const address = `${api_public_base()}/callback.php/${provider.api_id}`;
  return can_be_asked(provider) ? address : `${address}/${await callback_key_for(key_holder(provider))}`;
}

/** Which orders somebody with this key may speak for; nothing when it is none. Each host before this one keeps its own. */
export async function orders_under(
  key: string,
  provider: Provider,
): Promise<((order: Pick<Order, 'time'>) => boolean) | undefined> {
  if (await is_callback_key(key, key_holder(provider))) return () => true;
  for (const { host, until } of former_hosts(provider).toReversed())
    if (await is_callback_key(key, key_holder(provider, host))) return ({ time }) => time <= until;
  return undefined;
}
