// An order as its buyer sees it: never the discount, the chain's credits, Hubble's id or our note.

import type { GiftOrderLine, GiftOrderView } from '../../../contract/gifts.ts';
import { minus, NOTHING, paise, rupees } from '../../../contract/money.ts';
import { fetch_all } from '../../database/sql.ts';
import { read_list } from '../../frame/json.ts';
import { order_state } from '../../money/order-kind.ts';
import { go_open } from '../../routing/hubble/vouchers.ts';
import { hbl_logo_url } from '../catalogue/pictures.ts';
import { GIFT_ORDERS, type GiftOrder } from './order.ts';

const NOTES = {
  success: '',
  failed: 'The gift card could not be issued. Your money is back in your wallet.',
  pending: 'Your gift card is being prepared. It will show here within a few minutes.',
};

/**
 * For a success that was stored without cards: go_succeed then writes an empty string to vouchers.
 */
const CARDS_BY_HAND = 'Your gift card is ready. Support will share the card details with you.';

/** The small picture of each brand: its logo, else its card. */
async function go_brand_pics(brand_ids: string[]): Promise<Map<string, string>> {
  const ids = [...new Set(brand_ids)];
  // An empty list would make "IN ()", which MySQL rejects.
  if (ids.length === 0) return new Map();
  const rows = await fetch_all<Record<'id' | 'logo_file' | 'thumb_file', string>>(
    `SELECT id, logo_file, thumb_file FROM hubble_brands WHERE id IN (${ids.map(() => '?').join()})`,
    ids,
  );
  return new Map(rows.map((row) => [row.id, hbl_logo_url(row.logo_file) || hbl_logo_url(row.thumb_file)]));
}

/**
 * The sign of earn splits into two fields, of which at least one is zero. With a face of 1000.00
 * and an earn of -7.00, the charge is 7.00, the commission is zero, and discount_pct is 700 *
 * 10,000 / 100,000 = 70, rounded and divided by 100 to 0.7. That percentage has no sign, so it
 * must be read together with the other two. A face of zero gives 0 instead of a division by zero.
 */
export function go_view(order: GiftOrder, logo = ''): GiftOrderView {
  const [earn, face] = [paise(order.earn), paise(order.face)];
  // A status outside the three groups of GIFT_ORDERS reads as pending, so the buyer is not told of
  // a refund or of cards.
  const status = order_state(GIFT_ORDERS, order.status) ?? 'pending';
  return {
    order_id: order.order_id,
    brand: order.brand_title,
    qty: order.qty,
    face: order.face,
    paid: order.debit,
    ...(status === 'failed' && { paid_back: order.debit }),
    amount: order.face,
    logo,
    commission: rupees(earn > 0 ? earn : NOTHING),
    charge: rupees(earn < 0 ? minus(NOTHING, earn) : NOTHING),
    discount_pct: face > 0 ? Math.round((Math.abs(earn) * 10_000) / face) / 100 : 0,
    status,
    date_time: order.created_at,
    lines: read_list<GiftOrderLine>(order.lines_json),
    note: NOTES[status],
  };
}

/** For the order's owner alone. */
export async function view_with_cards(order: GiftOrder): Promise<GiftOrderView> {
  const view = go_view(order, (await go_brand_pics([order.brand_id])).get(order.brand_id));
  // Only a successful order has its vouchers opened; a pending or failed one goes back without the
  // cards field.
  if (view.status !== 'success') return view;
  const cards = await go_open(order.vouchers);
  return { ...view, cards, note: cards.length > 0 ? '' : CARDS_BY_HAND };
}

/**
 * The range takes in the whole last day, since the end time is added to the bare date. The id
 * breaks ties between orders of the same second, so that pages neither repeat nor skip one. The
 * list shows no cards; view_with_cards adds them for a single order.
 */
export async function go_history(
  user: { id: number },
  { from, to }: { from: string; to: string },
  { limit, offset }: { limit: number; offset: number },
): Promise<GiftOrderView[]> {
  const orders = await fetch_all<GiftOrder>(
    `SELECT * FROM gift_orders WHERE user_id = ? AND created_at BETWEEN ? AND ?
     ORDER BY created_at DESC, id DESC LIMIT ? OFFSET ?`,
    [user.id, from, `${to} 23:59:59`, limit, offset],
  );
  // One query fetches the pictures for the whole page, and a brand without one falls back to the
  // empty logo.
  const pictures = await go_brand_pics(orders.map(({ brand_id }) => brand_id));
  return orders.map((order) => go_view(order, pictures.get(order.brand_id)));
}
