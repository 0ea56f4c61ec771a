import { callback_key_for } from '../frame/secrets.ts';
import { api_public_base } from '../frame/site.ts';
import { can_be_asked } from './adapters.ts';
import { hrc_row_is } from './hubble/recharge.ts';
import { hubble_hook_url } from './hubble/store.ts';
import type { Provider } from './providers.ts';

/** The address that a provider calls at an order's end. Who cannot be asked proves his word with a key. */
export async function callback_url_for(provider: Provider): Promise<string> {
  if (hrc_row_is(provider)) return hubble_hook_url();
  const address = `${api_public_base()}/callback.php/${provider.api_id}`;
  return can_be_asked(provider) ? address : `${address}/${await callback_key_for(provider.api_id)}`;
}
