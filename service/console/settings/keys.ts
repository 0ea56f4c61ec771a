/*
 * Lets an admin store the keys on a fixed list, and shows which of them are set without giving
 * their values. It also hands out the complete cron address, which does carry its token, so that
 * action asks for confirmation and is logged.
 */
import type { TypedKey } from '../../../contract/sites.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import { change_settings, save_failed } from '../../frame/data-files.ts';
import { param, raw_param } from '../../frame/input.ts';
import { ADMIN_SECRET_KEYS, cron_token, secret } from '../../frame/secrets.ts';
import { api_public_base } from '../../frame/site.ts';

const LONGEST_KEY = 500;

/**
 * Built at each call, so the host is that of the present configuration. An address that cannot be
 * parsed gives null and the words 'no address yet'.
 */
const labels = (): Record<(typeof ADMIN_SECRET_KEYS)[number], string> => ({
  nsdl_status_key: `NSDL e-KYC status key (${URL.parse(outside('nsdl_status'))?.hostname ?? 'no address yet'})`,
  razorpay_webhook_secret: 'Razorpay webhook secret (letters and digits)',
});

export async function secrets_state() {
  const keys: TypedKey[] = [];
  for (const key of ADMIN_SECRET_KEYS)
    keys.push({ key, label: labels()[key], set: (await secret(key)) !== '' });
  return found(keys);
}

export async function secret_set() {
  const admin = await confirmed();
  // Only a listed key is found; 'cron_token', for one, is refused.
  const [key, value] = [ADMIN_SECRET_KEYS.find((known) => known === param('key')), raw_param('value').trim()];
  if (!key) throw bad_input('This key cannot be set here.');
  if (!value || value.length > LONGEST_KEY) throw bad_input(`A key has 1 to ${LONGEST_KEY} characters.`);
  // The other keys in the file are kept, and 0o600 leaves it readable to its owner alone.
  await change_settings('secrets.json', (others) => ({ ...others, [key]: value }), 0o600).catch(
    save_failed('Could not save the key.'),
  );
  // The log gets the key's name, not its value.
  await admin_log(admin, 'secret_set', key);
  return out(true, 'Saved.');
}

export async function cron_info() {
  const admin = await confirmed();
  const query = new URLSearchParams({ token: await cron_token(true), job: 'all' });
  await admin_log(admin, 'cron_info');
  return found({ url: `${api_public_base()}/cron.php?${query}` });
}
