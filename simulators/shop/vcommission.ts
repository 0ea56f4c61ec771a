/*
 * Answers a publisher's requests for conversions, campaigns and deals out of the market it is
 * given. The key is checked first, then the choice of a refusal, and only then the path, so a
 * wrong key gets 401 even at an unknown path. Conversions and campaigns are paged by page and
 * limit, deals by a token.
 */
import { VC_OFF } from '../../contract/shop.ts';
import { type Answer, type Fields, json, type Visit } from '../visit.ts';
import { indian_day, is_cuelinks, type Market, page_of } from './market.ts';
import { DEALS } from './stores.ts';

export const VCOMMISSION_KEY = 'demo-vcommission-key';

function conversions(market: Market, { start = '', end = '', limit, page }: Fields): Answer {
  // Both ends count: from 2024-01-01 to 2024-01-31 is 30 + 1 = 31 days, just allowed. A missing or
  // unreadable date makes this NaN, which fails both comparisons below; that is why the test is a
  // negated range.
  const days = (Date.parse(end) - Date.parse(start)) / 86_400_000 + 1;
  if (!(days >= 1 && days <= 31))
    return json({ errors: [{ message: 'The period must be 1 to 31 days' }] }, 400);
  const all = market.kept.sales
    .filter(
      (sale) => !is_cuelinks(sale) && indian_day(sale.made_at) >= start && indian_day(sale.made_at) <= end,
    )
    .map((sale) => ({
      _id: `c${sale.id}`,
      campaign_id: sale.store - VC_OFF,
      campaign_name: market.name_of(sale.store),
      p1: sale.sub_id,
      status: sale.status,
      payout: Number(sale.commission),
      currency: sale.currency,
      txn_id: `OD${sale.id}`,
      created: `${indian_day(sale.made_at)}T12:00:00+05:30`,
    }));
  // A missing, zero or non-numeric limit becomes 100.
  const perPage = Number(limit) || 100;
  return json({
    conversions: page_of(all, page, perPage).entries,
    pagination: { perPage, total: all.length },
  });
}

export function vcommission(market: Market, { path, fields, headers, choice }: Visit): Answer {
  if (headers['x-api-key'] !== VCOMMISSION_KEY) return json({ message: 'Unauthorized' }, 401);
  if (choice === 'refused') return json({ message: 'Too many requests' }, 429);
  if (path === 'v2/publishers/conversions') return conversions(market, fields);
  if (path === 'v2/publisher/campaigns') {
    const all = market.trackier();
    const { entries } = page_of(all, fields.page, Number(fields.limit) || 100);
    return json({ success: true, data: { campaigns: entries, count: all.length } });
  }
  if (path !== 'v2/publishers/deals') return json({ message: 'Not found' }, 404);
  const listed = DEALS.filter(({ id }) => market.is_listed(id));
  const { entries, next } = page_of(listed, fields.pageToken, 5);
  return json({ deals: entries, ...(next && { pageToken: String(next) }) });
}
