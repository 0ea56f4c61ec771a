import { out } from '../frame/answer.ts';
import type { Handler } from '../frame/endpoint.ts';
import { raw_param } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { log } from '../frame/log.ts';
import { same_text } from '../frame/passwords.ts';
import { client_network } from '../frame/request.ts';
import { secret } from './kept.ts';
import { cl_sync_txns } from './networks/cuelinks-sales.ts';

/** Cuelinks says that a sale has changed. What it says is not believed: we read the sales with our own key. */
export const shop_hook: Handler = async () => {
  const expected = await secret('hook_secret');
  if (!expected || !same_text(raw_param('secret'), expected)) {
    await throttle(`hook:deny:${client_network()}`, 20, 300);
    return out(false, 'Unauthorised', null, {}, 401);
  }
  await throttle('shop:hook', 120, 60);
  try {
    if (await secret('api_key')) await cl_sync_txns();
    return out(true, 'OK');
  } catch (error) {
    log('shop_hook', error);
    return out(false, 'Try again', null, {}, 500);
  }
};
