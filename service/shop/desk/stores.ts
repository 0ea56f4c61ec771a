// The office's lists of stores. Here "usable" is what could be switched on, whether it is or not.

import { VC_OFF } from '../../../contract/shop.ts';
import {
  type DealStore,
  type DeskDeals,
  type DeskStore,
  STORES_A_PAGE,
} from '../../../contract/shop-desk.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_value } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import { out } from '../../frame/answer.ts';
import { param, param_int } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { offer_of, shown_deals } from '../deals.ts';
import { cl_settings } from '../rules.ts';
import { narrowed_by, OF_NETWORK, offered, payout_of, shop_nodup, usable } from '../stores.ts';

export async function shop_categories() {
  // Stores without a category are left out, so the totals can add up to less than all stores.
  const rows = await fetch_all(
    `SELECT c.category, COUNT(*) AS total, ${count_if('c.active = 1')} AS on_n, ${count_if(offered('c.'))} AS usable
     FROM cl_campaigns c WHERE c.category <> '' GROUP BY c.category`,
  );
  return out(true, 'Successfully', rows);
}

/** The stores of the request's search text, category and network. */
export const searched = (): Condition =>
  all_of([...narrowed_by(param('q'), param('category')), [own(OF_NETWORK, param('src')) ?? 'TRUE']]);

/**
 * Both counts refer to the outer store as `c`, so they work only in a query that uses that alias.
 */
const CLICKS = '(SELECT COUNT(*) FROM cl_clicks WHERE campaign_id = c.id)';
const SALES = '(SELECT COUNT(*) FROM cl_txn WHERE campaign_id = c.id)';
/**
 * The request picks an order by its key, and only these expressions get into the SQL; an unknown
 * word falls back to c.active below.
 */
const FIRST_BY = { sales: SALES, clicks: CLICKS, payout: payout_of('c.'), sort: 'c.sort' };

/**
 * Gives one page of stores along with the total that match, for paging.
 */
export async function shop_campaigns() {
  const conditions: Condition[] = [searched()];
  // '0' is a non-empty string, so it asks for the stores that are off, while an empty field asks
  // for both.
  if (param('active')) conditions.push(['c.active = ?', param_int('active')]);
  if (param('usable') === '1') conditions.push([offered('c.')]);
  const [where, ...values] = all_of(conditions);
  // The id comes last to settle equal names; without it a store could show up on two pages or on
  // none.
  const order = `${own(FIRST_BY, param('order')) ?? 'c.active'} DESC, c.name, c.id`;
  // Page 0 or less becomes 1. Page 3 skips two pages' worth of rows.
  const page = Math.min(100_000, Math.max(1, param_int('page')));
  // The inner query picks the ids of one page, so the counts and the twin checks in the column
  // list run for those rows only. The join does not keep the order, hence the second ORDER BY.
  // `beaten` is a usable store that loses to its twin; `dup` is one whose domain the other network
  // has too.
  const rows = await fetch_all<DeskStore>(
    `SELECT c.id, name, domain, category, image, deeplink_ok, active, payout, payout_type, user_pct, cb_text, sort,
       share_ok, cashback_ok, in_api, access_status, ${OF_NETWORK.vc} AS vc, ${CLICKS} AS clicks, ${SALES} AS sales,
       ${usable('c.')} AND NOT ${shop_nodup('c.')} AS beaten,
       c.domain <> '' AND EXISTS(
         SELECT 1 FROM cl_campaigns o WHERE o.domain = c.domain AND (o.id >= ${VC_OFF}) <> (${OF_NETWORK.vc})) AS dup
     FROM (SELECT c.id FROM cl_campaigns c WHERE ${where} ORDER BY ${order} LIMIT ? OFFSET ?) page
     JOIN cl_campaigns c ON c.id = page.id ORDER BY ${order}`,
    [...values, STORES_A_PAGE, (page - 1) * STORES_A_PAGE],
  );
  // It must use the same condition and values as the page, or the number of pages would not fit
  // the rows.
  const total = await fetch_value(`SELECT COUNT(*) FROM cl_campaigns c WHERE ${where}`, values);
  return out(true, 'Successfully', rows, { total });
}

/**
 * Shows what members get of the deals, and why the deals of a store may not show.
 */
export async function shop_deals() {
  const rules = cl_settings();
  // The left join keeps deals whose store is not in cl_campaigns; their store is null, and the
  // name below is then the offer alone.
  const latest = await fetch_all<{ id: string; name: string; descr: string; store: string | null }>(
    `SELECT d.id, d.name, d.descr, c.name AS store FROM vc_deals d LEFT JOIN cl_campaigns c ON c.id = d.campaign_id
     ORDER BY d.created DESC, d.id LIMIT 20`,
  );
  // While the shop is off `shown` is 0 and shown_deals is not asked. A store's state is the first
  // case that fits: one that is unusable and also off is called 'unusable', and 'twin' is left for
  // a store that is usable and on but beaten.
  return out(true, 'Successfully', {
    total: Number(await fetch_value('SELECT COUNT(*) FROM vc_deals')),
    shown: rules.on ? (await shown_deals(rules)).length : 0,
    master_on: rules.on,
    stores: await fetch_all<DealStore>(
      `SELECT c.id, c.name, c.domain, c.image, d.n,
         CASE WHEN NOT ${offered('c.')} THEN 'unusable' WHEN c.active <> 1 THEN 'off'
           WHEN ${shop_nodup('c.')} THEN 'shown' ELSE 'twin' END AS state
       FROM (SELECT campaign_id, COUNT(*) AS n FROM vc_deals GROUP BY campaign_id) d
       JOIN cl_campaigns c ON c.id = d.campaign_id ORDER BY d.n DESC, c.name`,
    ),
    deals: latest.map((deal) => ({
      id: deal.id,
      name: [deal.store, offer_of(deal)].filter(Boolean).join(': '),
    })),
  } satisfies DeskDeals);
}
