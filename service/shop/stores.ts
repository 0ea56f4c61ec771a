// Which stores a member may see. The conditions are about a row of `cl_campaigns`, named by its alias and a dot.

import { VC_OFF } from '../../contract/shop.ts';
import type { ShopRules } from '../../contract/shop-desk.ts';
import type { Condition } from '../database/conditions.ts';
import { fetch_one } from '../database/sql.ts';
import { bad_input } from '../frame/errors.ts';
import { like } from '../frame/input.ts';

export type StoreRow = {
  id: number;
  name: string;
  url: string;
  domain: string;
  category: string;
  deeplink_ok: number;
  share_ok: number;
};

/** Its network lets us send buyers there and pay them cashback. */
export const offered = (store: string): string =>
  `(${store}in_api = 1 AND ${store}cashback_ok = 1 AND ${store}access_status IN ('open', 'approved'))`;

/** And the office has switched it on. */
export const usable = (store: string): string => `(${store}active = 1 AND ${offered(store)})`;

export const payout_of = (store: string): string => `CAST(${store}payout AS DECIMAL(14,2))`;

const pays_percent = (store: string) => `(LOCATE('%', ${store}payout_type) > 0)`;

/**
 * Of usable stores with one domain, the one that pays most is shown, and of equal ones the first.
 * A percent cannot be compared with an amount: there Cuelinks' store is shown.
 */
export const shop_nodup = (store: string): string => `(${store}domain = '' OR NOT EXISTS (
  SELECT 1 FROM cl_campaigns twin
  WHERE twin.domain = ${store}domain AND twin.id <> ${store}id AND ${usable('twin.')}
    AND IF(${pays_percent('twin.')} = ${pays_percent(store)},
      (${payout_of('twin.')}, ${store}id) > (${payout_of(store)}, twin.id),
      twin.id < ${VC_OFF} AND ${store}id >= ${VC_OFF})))`;

/** What every list of a member holds, for the alias `c`. */
export const SHOWN = `${usable('c.')} AND ${shop_nodup('c.')}`;

/** The ids of each network, for the same alias. */
export const OF_NETWORK = { cl: `c.id < ${VC_OFF}`, vc: `c.id >= ${VC_OFF}` };

/** What a search text and a category leave; either may be empty. */
export const narrowed_by = (text: string, category: string): Condition[] => [
  text ? ['c.name LIKE ? OR c.domain LIKE ?', like(text), like(text)] : ['TRUE'],
  category ? ['c.category = ?', category] : ['TRUE'],
];

export async function cl_campaign(id: number): Promise<StoreRow> {
  const store = await fetch_one<StoreRow>(
    `SELECT id, name, url, domain, category, deeplink_ok, share_ok FROM cl_campaigns WHERE id = ? AND ${usable('')}`,
    [id],
  );
  if (!store) throw bad_input('This shop is not available now.');
  return store;
}

/** The buyer's share at this store, in percent of our commission. */
export const cl_pct = (store: { user_pct: string | null } | undefined, rules: ShopRules): number =>
  store?.user_pct ? Math.min(100, Math.max(0, Number(store.user_pct))) : rules.pct;
