// vCommission's stores and the links to them.

import { VC_OFF } from '../../../contract/shop.ts';
import { execute, fetch_value } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { text_in, value_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { cl_put } from '../kept.ts';
import { sub_id_of } from '../sales.ts';
import type { StoreRow } from '../stores.ts';
import { entries_of, no_link, number_in, type Query, vc_call } from './call.ts';
import { type Listed, read_stores } from './store-read.ts';
import { first_of, vc_names, vc_payout, with_sub_id } from './vcommission-words.ts';

type Campaign = Record<string, unknown>;

/** One page of a list. Lists and totals come at the top of an answer or inside its `data`. */
export async function vc_page(path: string, query: Query, list: string) {
  const reply = await vc_call(path, query);
  // The top of the answer wins; `data` is looked at only when the field is null or missing there.
  const beside = (field: string) => value_in(reply.data, field) ?? value_in(reply.data, `data.${field}`);
  // The first entry of `errors` says more than the general message, so it is preferred for the
  // exception that `entries_of` throws.
  const message = cut(text_in(first_of(reply.data, 'errors'), 'message'), 200) || reply.message;
  return { entries: entries_of({ ...reply, message }, beside(list), 'vCommission'), beside };
}

/** Our id of the store that a field names; 0 when it names none. */
export function store_in(entry: unknown, field: string): number {
  // The limit keeps the sum with `VC_OFF` below 1e9. A 0 is passed on as 0 and not moved up, so
  // callers can test for it.
  const id = number_in(entry, field, 1e9 - VC_OFF);
  return id && VC_OFF + id;
}

const link_of = (campaign: Campaign) => text_in(campaign, 'tracking_link').trim();

/**
 * A campaign whose countries are missing or no list is not taken as Indian and stays out of the
 * shop.
 */
const is_indian = ({ countries }: Campaign) =>
  Array.isArray(countries) &&
  countries.some((code) => typeof code === 'string' && code.toUpperCase() === 'IN');

/**
 * A tracking link is what tells that access is approved. Cashback is set as allowed and deep links
 * as not, without a look at the campaign: `vc_link` fills a stored template and takes no target
 * page. An app's page in the Play store is no shop address, so the domain is used instead, where
 * there is one.
 */
function listed(campaign: Campaign): Listed {
  const [[name, domain], [payout, payout_type]] = [vc_names(campaign), vc_payout(campaign)];
  const [preview, category] = [text_in(campaign, 'preview_url'), first_of(campaign, 'categories')];
  const favicons = outside('favicons');
  return {
    id: store_in(campaign, 'id'),
    name,
    domain,
    url:
      preview.startsWith('http') && !preview.includes('play.google.')
        ? preview
        : domain && `https://${domain}`,
    image: favicons && domain && `${favicons}?${new URLSearchParams({ domain, sz: '128' })}`,
    category: typeof category === 'string' ? category : '',
    campaign_type: text_in(campaign, 'model'),
    payout,
    payout_type,
    access_status: link_of(campaign) ? 'approved' : 'need_approval',
    cashback_ok: true,
    deeplink_ok: false,
  };
}

async function save_links(campaigns: Campaign[]): Promise<void> {
  if (campaigns.length === 0) return;
  // Rows are kept under the network's own number, not the shop's id: store `VC_OFF` + 7 has its
  // link under 7, and `vc_link` subtracts `VC_OFF` to find it.
  await execute(
    `REPLACE INTO vc_links (campaign_id, link) VALUES ${campaigns.map(() => '(?, ?)')}`,
    campaigns.flatMap((campaign) => [text_in(campaign, 'id'), cut(link_of(campaign), 700)]),
  );
}

/**
 * Left out before the text is cut, so that long fields do not use up the 2500 characters.
 */
const BULKY = [
  'tracking_link',
  'impressionUrl',
  'bot_check_url',
  'creatives',
  'landingPage',
  'description',
  'kpi',
];

/** Lets the office see how payouts come. */
const sample_of = (campaign: Campaign) =>
  cut(
    write_json(Object.fromEntries(Object.entries(campaign).filter(([field]) => !BULKY.includes(field)))),
    2500,
  );

export async function vc_sync_campaigns() {
  let sample: Campaign | undefined;
  async function stores_on(page: number) {
    const query = { limit: 500, page, showApproved: 0 };
    const { entries, beside } = await vc_page('/publisher/campaigns', query, 'campaigns');
    const ours = entries.filter((campaign) => store_in(campaign, 'id') && is_indian(campaign));
    // Keeps the first fitting campaign of the whole run, not of each page.
    sample ??= ours[0];
    await save_links(ours.filter(link_of));
    // A count that is missing, 0 or no number becomes infinity, and then the page's length alone
    // decides. With 1200 campaigns, pages 1 and 2 ask for more and page 3 does not, as 1500 is
    // past the count. The length is that of the unfiltered page, since `ours` may be short on a
    // full one.
    const count = Number(beside('count')) || Number.POSITIVE_INFINITY;
    return { stores: ours.map(listed), more: entries.length >= 500 && page * 500 < count };
  }
  const counts = await read_stores('vc', stores_on);
  // Comes after the whole read, so a failed one keeps the earlier sample.
  if (sample) await cl_put('vc_sample', sample_of(sample));
  return counts;
}

export const vc_ping = () => vc_call('/publisher/campaigns', { limit: 1, page: 1 });

export async function vc_link(click: number, store: StoreRow): Promise<string> {
  const template = await fetch_value<string>('SELECT link FROM vc_links WHERE campaign_id = ?', [
    store.id - VC_OFF,
  ]);
  // A store has no row until a read has met it with a tracking link.
  if (!template) throw no_link();
  return with_sub_id(template, sub_id_of(click));
}
