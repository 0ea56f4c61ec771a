/*
 * Shows and saves the limits and switches of the gift card service, together with counts, the last
 * hook and the Hubble balance. Settings are stored one by one under names that begin with gc_,
 * apart from the hook secret, which has its own name and is never sent back. The balance call also
 * serves as the live wallet trial of the connection page.
 */
import type { GiftSettings, HubbleHook } from '../../../contract/gift-desk.ts';
import { atomic, fetch_one } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param, raw_param } from '../../frame/input.ts';
import { service_on } from '../../frame/switches.ts';
import {
  go_limit,
  has_keys,
  hbl_get,
  hbl_put,
  hubble_hook_url,
  USUAL_LIMITS,
} from '../../routing/hubble/store.ts';
import { gc_balance_check, hrc_balance } from '../../routing/hubble/wallet.ts';
import { OPEN, STUCK } from '../orders/order.ts';

/**
 * Holds the table and its WHERE, so further conditions can be added with AND.
 */
const HOOKS = "api_hook_log WHERE hook = 'hubble'";

/**
 * Each key becomes a column name in the query and a field of the answer, so a new count needs one
 * line here and its field in GiftSettings.
 */
const COUNTED = {
  brands_on: 'hubble_brands WHERE enabled = 1',
  rules: 'hubble_rates',
  hooks_ok: `${HOOKS} AND ok = 1`,
  hooks_bad: `${HOOKS} AND ok = 0`,
  open: `gift_orders WHERE ${OPEN}`,
  stuck: `gift_orders WHERE ${STUCK}`,
};

export async function gift_settings() {
  const counts = Object.entries(COUNTED).map(([name, rows]) => `(SELECT COUNT(*) FROM ${rows}) AS ${name}`);
  // The stored limits are read in hundredths and shown in rupees: 500000 becomes 5000.
  const limit = async (name: keyof typeof USUAL_LIMITS) => (await go_limit(name)) / 100;
  const settings: GiftSettings = {
    ...(await fetch_one<Record<keyof typeof COUNTED, number>>(`SELECT ${counts.join(', ')}`))!,
    order_max: await limit('order_max'),
    day_max: await limit('day_max'),
    total_day: await limit('total_day'),
    min_bal: await limit('min_bal'),
    block_low: (await hbl_get('gc_block_low')) === '1',
    balance: await gc_balance_check(),
    cron_at: await hbl_get('gc_cron'),
    low_at: await hbl_get('gc_low'),
    live_keys: await has_keys('live'),
    has_hook_secret: (await hbl_get('live_hook_secret')) !== '',
    last_hook:
      (await fetch_one<HubbleHook>(
        `SELECT created_at, ok, message FROM ${HOOKS} ORDER BY id DESC LIMIT 1`,
      )) ?? null,
    service_on: service_on('giftcards'),
    webhook_url: hubble_hook_url(),
  };
  return found(settings);
}

export async function gift_settings_save() {
  // An empty field is saved as "0"; it doesn't keep the earlier limit.
  const limits = Object.keys(USUAL_LIMITS).map((name) => [name, param(name) || '0'] as const);
  // Up to ten digits and at most two decimals pass, so "5000.5" is accepted while "-1", "1,000"
  // and "2.345" are refused.
  if (limits.some(([, text]) => !/^\d{1,10}(\.\d\d?)?$/.test(text)))
    throw bad_input('Every limit must be an amount in rupees.');
  const typed = { ...Object.fromEntries(limits), block_low: param('block_low') === '1' ? '1' : '0' };
  const secret = raw_param('hook_secret').trim();
  // A new hook secret asks for confirmed() where the limits alone need just acting(). An empty
  // field leaves the secret as it is.
  const admin = await (secret ? confirmed() : acting());
  await atomic(async () => {
    for (const [name, text] of Object.entries(typed)) await hbl_put(`gc_${name}`, text);
    if (secret) await hbl_put('live_hook_secret', secret);
  });
  // The log says whether the secret changed and doesn't contain it.
  await admin_log(admin, 'gift_settings_save', '', { ...typed, new_secret: secret !== '' });
  return out(true, 'Saved.');
}

export async function gift_balance() {
  const { ok, message, data } = await hrc_balance();
  // Failure is thrown, so hubble_run can take the message of a returned answer as good news.
  if (!ok)
    throw new ApiException(`${message}. "Hubble connection" shows the call and its answer.`, 'PROVIDER');
  return out(true, message, data);
}
