import { createHmac } from 'node:crypto';
import { local_config } from './config.ts';
import {
  is_home_away,
  kept_secret,
  known_secret,
  read_private,
  read_settings,
  save_failed,
} from './data-files.ts';
import { same_text } from './passwords.ts';
import { gateway } from './site.ts';

/** Keys that the administrator may type in the console. */
export const ADMIN_SECRET_KEYS = ['nsdl_status_key', 'razorpay_webhook_secret'] as const;

const filled = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** A key or token: from the private configuration, the gateways' settings, or the console. Empty: not set. */
export async function secret(key: string): Promise<string> {
  for (const source of [local_config(), await gateway(), read_settings('secrets.json')])
    if (filled(source[key])) return source[key];
  return '';
}

/** The key in the address that the scheduler calls. Empty when there is none yet, unless it may be made now. */
export async function cron_token(create = false): Promise<string> {
  const known = (await secret('cron_token')) || read_private('cron_token.txt');
  if (known || !create) return known;
  const failed = save_failed('Could not save the cron key (folder not writable).', 'SERVER');
  return kept_secret('cron_token.txt', 20).catch(failed);
}

const CALLBACKS = ['cb_pepper', 24] as const;

const callback_key = (base: string, api_id: number): string =>
  createHmac('sha256', base).update(`provider-callback:${api_id}`).digest('hex').slice(0, 32);

/** The key for a provider's callback address, to be given to him. */
export const callback_key_for = async (api_id: number): Promise<string> =>
  callback_key((await secret('callback_key')) || (await kept_secret(...CALLBACKS, { shortest: 32 })), api_id);

/** Whether a callback carries the key that its provider was given, or the one that all may carry. */
export async function is_callback_key(key: string, api_id: number): Promise<boolean> {
  if (key === '') return false;
  const shared = await secret('callback_key');
  if (shared && same_text(key, shared)) return true;
  // Nobody was given one yet. Whoever was, and comes while it cannot be read, must come again.
  if (!shared && read_private(CALLBACKS[0]) === '' && !is_home_away()) return false;
  return same_text(key, callback_key(shared || known_secret(CALLBACKS[0], 16), api_id));
}
