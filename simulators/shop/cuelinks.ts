/*
 * Answers the Cuelinks calls from the market's stores and sales. The key is checked first, then a
 * forced refusal, then the path. Lists leave in pages, while a link conversion is answered whole.
 */
import { type Answer, type Fields, json, type Visit } from '../visit.ts';
import { indian_day, is_cuelinks, type Market, page_of } from './market.ts';

export const CUELINKS_KEY = 'demo-cuelinks-key';

/**
 * A value in updated_since replaces the date range. Otherwise Indian days are compared as text,
 * year first; the default end of 9 sorts after days such as 2026-01-20, so the range stays open.
 */
function transactions(market: Market, { updated_since, start_date = '', end_date = '9' }: Fields) {
  return market.kept.sales
    .filter(is_cuelinks)
    .filter(({ made_at, changed_at }) =>
      updated_since
        ? Date.parse(changed_at) >= Date.parse(updated_since)
        : indian_day(made_at) >= start_date && indian_day(made_at) <= end_date,
    )
    .map((sale) => ({
      id: sale.id,
      campaign_id: sale.store,
      campaign_name: market.name_of(sale.store),
      sub_id: sale.sub_id,
      status: sale.status,
      transaction_date: indian_day(sale.made_at),
      sale_amount: Number(sale.commission) * 12.5,
      user_commission: sale.commission,
      order_id: `OD${sale.id}`,
    }));
}

function convert(market: Market, url: string, { url: page = '', subid = '', subid2 = '' }: Fields): Answer {
  const store = market
    .cuelinks()
    .find(({ domain }) => `.${URL.parse(page)?.hostname}`.endsWith(`.${domain}`));
  const query = new URLSearchParams({ campaign_id: String(store?.id), subid, subid2, url: page });
  return json({ data: { tracking_url: `${url}/cuelinks/store?${query}`, affiliated: store !== undefined } });
}

export function cuelinks(market: Market, url: string, { path, fields, headers, choice }: Visit): Answer {
  if (headers.authorization !== `Token ${CUELINKS_KEY}`) return json({ error: 'Invalid API key' }, 401);
  if (choice === 'refused') return json({ error: 'The service is being maintained' }, 503);
  const paged = (all: object[]) => {
    // A missing or zero per_page means 30, and the market's page size is the ceiling.
    const size = Math.min(Number(fields.per_page) || 30, market.lists.page_size);
    const { entries, next } = page_of(all, fields.page, size);
    return json({ data: entries, meta: { next_page: next, total: all.length } });
  };
  if (path === 'pub_api/v3/campaigns') return paged(market.cuelinks());
  if (path === 'pub_api/v3/transactions') return paged(transactions(market, fields));
  if (path === 'pub_api/v3/links/convert') return convert(market, url, fields);
  return json({ error: 'Not found' }, 404);
}
