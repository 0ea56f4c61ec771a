// The shop's state, its rules and its keys, and the reads that the office starts by hand.

import { randomBytes } from 'node:crypto';
import { VC_OFF } from '../../../contract/shop.ts';
import type { ShopState } from '../../../contract/shop-desk.ts';
import { UP_TYPES } from '../../../contract/shop-split.ts';
import { fetch_one } from '../../database/sql.ts';
import { count_if, sum_if } from '../../database/sums.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { param, param_float, param_list, raw_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { api_public_base } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { cl_get, save_secret, secret } from '../kept.ts';
import { network_failed } from '../networks/call.ts';
import { cl_ping, cl_sync_campaigns, forget_links } from '../networks/cuelinks.ts';
import { cl_sync_txns } from '../networks/cuelinks-sales.ts';
import { vc_ping, vc_sync_campaigns } from '../networks/vcommission.ts';
import { vc_sync_deals } from '../networks/vcommission-deals.ts';
import { vc_sync_txns } from '../networks/vcommission-sales.ts';
import { cl_settings, cl_settings_store } from '../rules.ts';
import { CONFIRMED, UNMATCHED, WAITING } from '../sales.ts';
import { OF_NETWORK, offered } from '../stores.ts';

/**
 * The last four counts come in the same row as the others, but shop_state takes them out again,
 * since they belong to the vc part of its answer.
 */
type Counts = ShopState['counts'] & Record<'shops' | 'shops_on' | 'deals' | 'vc_sales', number>;

/**
 * Gathers the whole desk page in one go. Each of the three subqueries is an aggregate without
 * GROUP BY, so each gives exactly one row even from an empty table, and joining them by commas
 * gives one row again. That is why the result can be taken as present with `!`.
 */
export async function shop_state() {
  // What is left in `counts` after the four names are taken out is what ShopState asks for under
  // that name. A sale is vCommission's when its campaign_id is VC_OFF or more.
  const { shops, shops_on, deals, vc_sales, ...counts } = (await fetch_one<Counts>(
    `SELECT * FROM (
       SELECT ${count_if('c.active = 1')} AS active, ${count_if(offered('c.'))} AS usable,
         ${count_if(OF_NETWORK.vc)} AS shops, ${count_if(`${OF_NETWORK.vc} AND c.active = 1`)} AS shops_on
       FROM cl_campaigns c
     ) stores, (
       SELECT COUNT(*) AS sales, ${count_if(WAITING)} AS waiting, ${count_if(UNMATCHED)} AS unmatched,
         ${sum_if('t.credited = 1', 't.share')} AS paid, ${sum_if(CONFIRMED, 't.commission')} AS earned,
         ${count_if(`t.campaign_id >= ${VC_OFF}`)} AS vc_sales
       FROM cl_txn t
     ) sold, (SELECT COUNT(*) AS deals FROM vc_deals) offers`,
  ))!;
  // Of the two network keys the answer tells only whether one is kept, as key_set.
  return out(true, 'Successfully', {
    settings: cl_settings(),
    counts,
    errors: { cl: await cl_get('cl_err'), vc: await cl_get('vc_err') },
    campaigns_at: await cl_get('campaigns_at'),
    txn_at: await cl_get('txn_at'),
    key_set: (await cl_get('api_key')) !== '',
    hook_url: `${api_public_base()}/shop_hook.php`,
    hook_secret: await secret('hook_secret'),
    vc: {
      key_set: (await cl_get('vc_key')) !== '',
      shops,
      on: shops_on,
      deals,
      sales: vc_sales,
      campaigns_at: await cl_get('vc_campaigns_at'),
      deals_at: await cl_get('vc_deals_at'),
      txn_at: await cl_get('vc_txn_at'),
      sample: await cl_get('vc_sample'),
    },
  } satisfies ShopState);
}

/**
 * Saves the whole set of rules at once, so the form has to send every switch: one that is missing
 * or is anything but '1' is stored as off.
 */
export async function shop_settings_save() {
  // The elements run in order, so the rules are read only after confirmed() has let the admin
  // through. `before` serves twice, as fallback for the numbers and as the old side of the log
  // entry.
  const [admin, before] = [await confirmed(), cl_settings()];
  // A type whose percentage is 0 or less gets no entry at all: with 2 for the first type and 0 for
  // the second, `up` holds the first alone.
  const up = UP_TYPES.map((type) => [type, param_float(`up_${type}`)] as const).filter(([, pct]) => pct > 0);
  // Four of the numbers fall back on their value from before; max_credit has no such fallback, so
  // leaving it out does not keep the old limit.
  await cl_settings_store({
    on: param('on') === '1',
    auto_pay: param('auto_pay') === '1',
    share_on: param('share_on') === '1',
    pct: param_float('pct', before.pct),
    min_credit: param_float('min_credit', before.min_credit),
    max_credit: param_float('max_credit'),
    hold_days: param_float('hold_days', before.hold_days),
    day_clicks: param_float('day_clicks', before.day_clicks),
    roles: param_list('roles'),
    note: cut(param('note'), 200),
    up: Object.fromEntries(up),
  });
  // The rules are read again after the save, so `to` holds what now applies and not what was
  // typed.
  await admin_log(admin, 'shop_settings_save', '', { from: before, to: cl_settings() });
  return out(true, 'Saved.');
}

/** It goes into a header as it is. */
function typed_key(): string {
  const key = raw_param('api_key').trim();
  // Only printable ASCII passes, from space to tilde, so no line break can end the header early.
  // Empty passes too, and each caller decides what that means: shop_save_key keeps the old key,
  // shop_save_vckey refuses.
  if (!/^[ -~]{0,500}$/.test(key)) throw bad_input('This is no API key. Paste it again.');
  return key;
}

export async function shop_save_key() {
  const [admin, key] = [await confirmed(), typed_key()];
  // The new key is stored before forget_links runs. An empty field skips both and leaves
  // everything as it was.
  if (key) {
    await save_secret('api_key', key);
    await forget_links();
  }
  // Made once, as 24 random bytes in 48 hex digits. Later saves leave it alone, so a new API key
  // does not change the hook_secret that shop_state hands out.
  if (!(await secret('hook_secret'))) await save_secret('hook_secret', randomBytes(24).toString('hex'));
  await admin_log(admin, 'shop_save_key', key ? 'New key' : 'Key kept');
  return out(true, 'Saved.');
}

/**
 * Unlike shop_save_key this refuses an empty field, as it has nothing else to do.
 */
export async function shop_save_vckey() {
  const [admin, key] = [await confirmed(), typed_key()];
  if (!key) throw bad_input('Paste the vCommission API key.');
  await save_secret('vc_key', key);
  await admin_log(admin, 'shop_save_vckey', 'New key');
  return out(true, 'Saved.');
}

export async function shop_ping() {
  // Anything but 'vc', also a missing src, asks Cuelinks.
  const [name, ping] = param('src') === 'vc' ? ['vCommission', vc_ping] : ['Cuelinks', cl_ping];
  // A ping answers with ok and a message; a refusal is turned into a thrown network error here, so
  // the office sees the network's own words.
  const { ok, message } = await ping();
  if (!ok) throw network_failed(message);
  return out(true, `The ${name} key works.`);
}

const of_stores = (read: { seen: number; new: number }) => `${read.seen} shops read, ${read.new} new.`;
const of_sales = ({ seen, paid }: { seen: number; paid: number }) => `${seen} sales read, ${paid} paid.`;

/**
 * The keys are the words that the office may send as `what`. The job calls the same reads with an
 * abort signal; here they get none.
 */
const READS: Record<string, () => Promise<string>> = {
  campaigns: async () => `Cuelinks: ${of_stores(await cl_sync_campaigns())}`,
  txns: async () => `Cuelinks: ${of_sales(await cl_sync_txns())}`,
  vc_campaigns: async () => `vCommission: ${of_stores(await vc_sync_campaigns())}`,
  vc_deals: async () => `vCommission: ${await vc_sync_deals()} deals read.`,
  vc_txns: async () => `vCommission: ${of_sales(await vc_sync_txns())}`,
};

export async function shop_sync() {
  // A word that is no key of READS is refused before any network is called.
  const read = own(READS, param('what'));
  if (!read) throw bad_input('Choose what to read.');
  // The log entry comes after the read, so one that throws leaves no entry. The office and the log
  // get the same sentence.
  const told = await read();
  await admin_log(await acting(), 'shop_sync', told);
  return out(true, told);
}
