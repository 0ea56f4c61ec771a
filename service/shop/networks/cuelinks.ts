// Cuelinks' stores and the links to them.

import { createHash } from 'node:crypto';
import { VC_OFF } from '../../../contract/shop.ts';
import { execute } from '../../database/sql.ts';
import { unix_time } from '../../frame/clock.ts';
import { text_in, value_in } from '../../frame/json.ts';
import { cl_get, cl_put } from '../kept.ts';
import { is_true } from '../rules.ts';
import { sub_id_of } from '../sales.ts';
import type { StoreRow } from '../stores.ts';
import { cl_call, entries_of, network_failed, no_link, number_in, type Query } from './call.ts';
import { type Listed, read_stores } from './store-read.ts';

const CL_INDIA = 252;

/**
 * The page size is spread last and wins over one in the query. A failed reply, or one without a
 * list, throws in `entries_of`, so callers do not have to tell a failure from an empty page.
 */
export async function cl_page(path: string, query: Query) {
  const reply = await cl_call(path, { ...query, per_page: 500 });
  return {
    entries: entries_of(reply, value_in(reply.data, 'data'), 'Cuelinks'),
    more: is_true(value_in(reply.data, 'meta.next_page')),
  };
}

function listed(campaign: Record<string, unknown>): Listed {
  const text = (field: string) => text_in(campaign, field);
  return {
    id: number_in(campaign, 'id', VC_OFF),
    name: text('name'),
    url: text('url'),
    domain: text('domain'),
    image: text('image'),
    category: text_in(Array.isArray(campaign.categories) && campaign.categories[0], 'name'),
    campaign_type: text('campaign_type'),
    payout_type: text('payout_type'),
    payout: text('payout'),
    access_status: text('access_status'),
    cashback_ok: is_true(campaign.cashback_publishers_allowed),
    deeplink_ok: is_true(campaign.deeplink_allowed),
  };
}

async function stores_on(page: number) {
  const { entries, more } = await cl_page('/campaigns', { country_id: CL_INDIA, page, sort: 'name' });
  // `number_in` gives 0 for an id that is missing, not a plain number or not below `VC_OFF`. Such
  // stores are dropped, which keeps these ids clear of the other network's, which start above
  // `VC_OFF`.
  return { stores: entries.map(listed).filter(({ id }) => id), more };
}

export const cl_sync_campaigns = () => read_stores('cl', stores_on);

/**
 * Hands back the reply as it is instead of throwing, so the caller can show its message.
 */
export const cl_ping = () => cl_call('/campaigns', { country_id: CL_INDIA, per_page: 1, page: 1 });

const MARKER = '{RC}';

/** The link to a store's home page is asked for once a day, and then only gets each visitor's own number. */
export async function cuelinks_link(click: number, store: StoreRow, target: string): Promise<string> {
  const sub_id = sub_id_of(click);
  // `forget_links` finds these rows by the `lt` in front.
  const key = `lt${createHash('md5').update(`${store.id}|${target}`).digest('hex').slice(0, 20)}`;
  const is_home = target === store.url;
  // A kept value is the time, a bar and the template. For any target but the home page nothing is
  // looked up, the pattern does not match and `template` stays empty, so the network is asked.
  const [, saved_at, template = ''] = /^(\d+)\|(.*)$/s.exec(is_home ? await cl_get(key) : '') ?? [];
  if (template.includes(MARKER) && unix_time() - Number(saved_at) < 86_400)
    return template.replace(MARKER, sub_id);

  const { ok, data } = await cl_call('/links/convert', {}, { url: target, subid: sub_id, subid2: 'app' });
  const link = text_in(data, 'data.tracking_url');
  if (!ok || !link) throw no_link();
  if (!is_true(value_in(data, 'data.affiliated')))
    throw network_failed('This shop does not pay cashback now.');
  // Two parts mean that the number occurs exactly once. With RC7 in the link twice there would be
  // three parts, and `replace` would change only the first: later visitors would get a link that
  // still carries RC7. Such a link is used once and not kept.
  if (is_home && link.split(sub_id).length === 2)
    await cl_put(key, `${unix_time()}|${link.replace(sub_id, MARKER)}`);
  return link;
}

/** Links that were made with another key would earn for that key's account. */
export const forget_links = () => execute("DELETE FROM cl_kv WHERE k LIKE 'lt%'");
