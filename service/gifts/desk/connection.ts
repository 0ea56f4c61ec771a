/*
 * Shows and stores the Hubble keys of the staging and the production environment, and runs small
 * trials against either. Saving and running both call hbl_env first; the later calls for keys,
 * tokens and orders name no environment and rest on that choice, so the order must stay. A trial
 * reports success by returning a sentence and failure by throwing.
 */
import type { HubbleState } from '../../../contract/gift-desk.ts';
import { atomic, fetch_all, fetch_one } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { param, raw_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { drop_token, hbl_token } from '../../routing/hubble/client.ts';
import {
  type Environment,
  has_keys,
  hbl_base,
  hbl_env,
  hbl_k,
  hbl_keys,
  hbl_put,
} from '../../routing/hubble/store.ts';
import { hbl_check_order, hbl_test_order } from './sandbox.ts';
import { gift_balance } from './settings.ts';

/**
 * A row whose http_code is NULL makes this condition NULL, and the IFs below then count it as bad.
 */
const GOOD = 'http_code BETWEEN 200 AND 299';

/**
 * For both environments the answer carries the client id but only a yes or no for the secret.
 */
export async function hubble_state() {
  const [staging, live] = [await hbl_keys('test'), await hbl_keys('live')];
  const state: HubbleState = {
    client_id: staging.clientId,
    has_secret: staging.clientSecret !== '',
    base: hbl_base('test'),
    live_id: live.clientId,
    has_live: await has_keys('live'),
    live_base: hbl_base('live'),
    orders: await fetch_all(
      `SELECT reference_id, order_id, brand, amount, status, note, created_at FROM hubble_test_orders
       ORDER BY created_at DESC, reference_id DESC LIMIT 20`,
    ),
    logs: await fetch_all('SELECT * FROM hubble_log ORDER BY id DESC LIMIT 60'),
    stats: (await fetch_one<HubbleState['stats']>(
      `SELECT COUNT(*) AS n, COUNT(IF(${GOOD}, NULL, 1)) AS bad,
         COALESCE(MAX(IF(${GOOD}, created_at, NULL)), '') AS last_ok,
         COALESCE(MAX(IF(${GOOD}, NULL, created_at)), '') AS last_bad
       FROM hubble_log WHERE created_at > NOW() - INTERVAL 1 DAY`,
    ))!,
  };
  return found(state);
}

/** The old keys' token goes, or wrong new keys would seem to work for an hour. */
export async function hubble_save() {
  const admin = await confirmed();
  const env = hbl_env(param('env') === 'live' ? 'live' : 'test');
  const [id, secret] = [param('client_id'), raw_param('client_secret').trim()];
  if (!id) throw bad_input('Type the Client ID.');
  // An empty secret field means "keep the present one", which is allowed only if this environment
  // already has one.
  if (!secret && !(await hbl_keys()).clientSecret) throw bad_input('Type the Client Secret.');
  // The id, the secret and the dropped token belong together: a token left over from the old keys
  // would hide a mistake in the new ones.
  await atomic(async () => {
    await hbl_put(hbl_k('client_id'), id);
    if (secret) await hbl_put(hbl_k('client_secret'), secret);
    await drop_token();
  });
  await admin_log(admin, 'hubble_save', env, { new_secret: secret !== '' });
  return out(true, 'Saved.');
}

/**
 * The trials are stored as functions, because none may start before hubble_run has chosen the
 * environment named beside it.
 */
const TRIALS: Record<string, [Environment, () => Promise<string>]> = {
  login: ['test', () => hbl_token(true).then(() => 'The staging login works.')],
  live_login: ['live', () => hbl_token(true).then(() => 'The production login works.')],
  live_wallet: ['live', async () => (await gift_balance()).message],
  flipkart: ['test', () => hbl_test_order('flipkart')],
  myntra: ['test', () => hbl_test_order('myntra')],
  check: ['test', () => hbl_check_order(param('reference_id'))],
};

export async function hubble_run() {
  // An unknown name leaves both variables undefined, and the check on run then refuses it.
  const [env, run] = own(TRIALS, param('what')) ?? [];
  if (!run) throw bad_input('Unknown test.');
  hbl_env(env);
  // Logged before the trial runs, so one that throws still leaves its entry.
  await admin_log(await acting(), 'hubble_run', param('what'));
  return out(true, await run());
}
