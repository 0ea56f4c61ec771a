import { decodeHTML } from 'entities';
import type { Deal, Store } from '../../contract/shop.ts';
import type { ShopRules } from '../../contract/shop-desk.ts';
import { fetch_all } from '../database/sql.ts';
import { cut } from '../frame/text.ts';
import { type Payout, SHOP_COLS, shop_flag } from './shelves.ts';
import { SHOWN } from './stores.ts';

/** The network's texts have been through several encodings: apostrophes and the rupee sign arrive as other signs. */
const shop_deal_text = (text: string): string =>
  decodeHTML(text)
    .replace(/[ÕÔ\uFFFD]/g, '’')
    .replace(/_(?=\d)/g, '₹')
    .trim();

/** The offer stands in a deal's description; its name is mostly the store's. */
export const offer_of = ({ descr, name }: { descr: string; name: string }): string =>
  shop_deal_text(descr) || shop_deal_text(name);

/** The newest deals of the stores that are shown; no store fills the list. */
export async function shown_deals(rules: ShopRules): Promise<Deal[]> {
  const rows = await fetch_all<Store & Payout & { deal_id: string; deal_name: string; descr: string }>(
    `SELECT d.id AS deal_id, d.name AS deal_name, d.descr, ${SHOP_COLS}, 0 AS top
     FROM vc_deals d JOIN cl_campaigns c ON c.id = d.campaign_id
     WHERE ${SHOWN} ORDER BY d.created DESC, d.id LIMIT 300`,
  );
  const of_store = Map.groupBy(rows, ({ id }) => id);
  return rows
    .filter((row) => of_store.get(row.id)!.indexOf(row) < 8)
    .slice(0, 60)
    .map(({ deal_name, descr, ...row }) => ({
      ...shop_flag(row, rules),
      title: cut(offer_of({ descr, name: deal_name }), 160),
      descr: '',
    }));
}
