// The lists of stores that a member browses.

import { maybe_paise, NOTHING, percent_of, rate, short_rupees } from '../../contract/money.ts';
import { payout_kind, SERVICE_GROUPS, type Shelf, type ShopHome, type Store } from '../../contract/shop.ts';
import type { ShopRules } from '../../contract/shop-desk.ts';
import { all_of, type Condition } from '../database/conditions.ts';
import { begin_report } from '../database/reports.ts';
import { fetch_all } from '../database/sql.ts';
import { bad_input } from '../frame/errors.ts';
import { own, write_json } from '../frame/json.ts';
import { cl_pct, narrowed_by, SHOWN } from './stores.ts';

/** Stores that everybody knows come first, in this order. */
const KNOWN =
  `flipkart, amazon, myntra, ajio, nykaa, meesho, tata cliq, croma, swiggy, zomato, bigbasket, makemytrip,
  firstcry, lenskart, pharmeasy, 1mg, boat, decathlon, snapdeal, shoppers stop`.split(/,\s+/);

const RANK = `CASE ${KNOWN.map((name, at) => `WHEN c.name LIKE '${name}%' THEN ${at + 1}`).join(' ')} ELSE 99 END`;
const ORDER = `${RANK}, c.sort DESC, c.name, c.id`;

const GROUP = `CASE
  WHEN c.category = 'Credit Card' OR (c.category = 'Finance' AND c.name LIKE '%card%') THEN 'cards'
  WHEN c.category IN ('Loan', 'Loans', 'Finance') THEN 'loans'
  WHEN c.category = 'Travel' THEN 'travel'
  ELSE '' END`;

export const SHOP_COLS = `c.id, c.name, c.domain, c.image, c.category, c.cb_text, c.deeplink_ok, c.share_ok,
  c.payout, c.payout_type, c.user_pct`;

export type Payout = { payout: string; payout_type: string; user_pct: string | null };

function shop_estimate(store: Payout, rules: ShopRules): string {
  const estimate = percent_of(maybe_paise(store.payout) ?? NOTHING, rate(cl_pct(store, rules)));
  if (estimate <= 0) return '';
  const n = short_rupees(estimate);
  return {
    percent: `Up to ${n}% cashback`,
    sale: `Up to Rs ${n} cashback per order`,
    signup: `Up to Rs ${n} cashback per signup`,
  }[payout_kind(store.payout_type)];
}

/** A row as a member may see it: the cashback in words, and nothing of what it was worked out from. */
export function shop_flag<Row extends Payout & { cb_text: string }>(row: Row, rules: ShopRules) {
  const { payout: _, payout_type: __, user_pct: ___, ...store } = row;
  return { ...store, cb_text: row.cb_text.trim() || shop_estimate(row, rules) };
}

async function stores_where([where, ...values]: Condition, rules: ShopRules, limit: number, offset = 0) {
  // Every list begins here. With thousands of stores it takes long enough for a sale to feel it.
  begin_report();
  const rows = await fetch_all<Store & Payout>(
    `SELECT ${SHOP_COLS}, ${RANK} < 99 AS top FROM cl_campaigns c
     WHERE ${where} AND ${SHOWN} ORDER BY ${ORDER} LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  return rows.map((row): Store => shop_flag(row, rules));
}

const featured = (rules: ShopRules) => stores_where(['TRUE'], rules, 8);

/** The 14 largest groups by an expression, each with its first stores: two statements, however many there are. */
async function shelves(by: string, size: number, rules: ShopRules): Promise<Shelf[]> {
  const groups = await fetch_all<{ shelf: string; count: number; ids: string }>(
    `SELECT ${by} AS shelf, COUNT(*) AS count, GROUP_CONCAT(c.id ORDER BY ${ORDER} LIMIT ${size}) AS ids
     FROM cl_campaigns c WHERE ${by} <> '' AND ${SHOWN} GROUP BY shelf ORDER BY count DESC, shelf LIMIT 14`,
  );
  const ids = groups.flatMap((group) => group.ids.split(',').map(Number));
  if (ids.length === 0) return [];
  const stores = await stores_where([`c.id IN (${ids.map(() => '?')})`, ...ids], rules, ids.length);
  return groups.map(({ shelf, count, ids }) => {
    const own_ids = ids.split(',').map(Number);
    return { name: shelf, count, items: stores.filter(({ id }) => own_ids.includes(id)) };
  });
}

/**
 * Every member's home page asks for the same shelves, and with thousands of stores they take long to work out. So each
 * process keeps them for a minute; a change of the rules counts at once.
 */
function kept_for_a_minute<Shelves>(read: (rules: ShopRules) => Promise<Shelves>) {
  let kept: { under: string; until: number; shelves: Shelves } | undefined;
  return async (rules: ShopRules): Promise<Shelves> => {
    const under = write_json(rules);
    if (kept?.under !== under || kept.until < Date.now())
      kept = { under, shelves: await read(rules), until: Date.now() + 60_000 };
    return kept.shelves;
  };
}

export const shop_home = kept_for_a_minute(async (rules): Promise<ShopHome> => {
  const first = await featured(rules);
  const [all] = await fetch_all<{ stores: number }>(
    `SELECT COUNT(*) AS stores FROM cl_campaigns c WHERE ${SHOWN}`,
  );
  return {
    featured: first.filter(({ top }) => top),
    categories: await shelves('c.category', 14, rules),
    total: all?.stores ?? 0,
    note: rules.note,
    share_on: rules.share_on,
  };
});

/** What the member's home page shows of the shop. */
export const shop_services = kept_for_a_minute(async (rules) => {
  const [first, groups] = [await featured(rules), await shelves(GROUP, 6, rules)];
  const services = Object.entries(SERVICE_GROUPS).flatMap(([key, words]) =>
    groups.filter(({ name }) => name === key).map(({ count, items }) => ({ key, ...words, count, items })),
  );
  return { on: first.length > 0, services, featured: first };
});

const SHOP_PAGE = 40;

export async function find_stores(
  { q, category, svc, page }: { q: string; category: string; svc: string; page: number },
  rules: ShopRules,
) {
  if (svc && !own(SERVICE_GROUPS, svc)) throw bad_input('Unknown service.');
  const wanted = all_of([...narrowed_by(q, category), svc ? [`${GROUP} = ?`, svc] : ['TRUE']]);
  const stores = await stores_where(wanted, rules, SHOP_PAGE, (page - 1) * SHOP_PAGE);
  const categories = await fetch_all<{ category: string }>(
    `SELECT c.category FROM cl_campaigns c WHERE c.category <> '' AND ${SHOWN} GROUP BY c.category`,
  );
  return { stores, more: stores.length === SHOP_PAGE, categories: categories.map((row) => row.category) };
}
