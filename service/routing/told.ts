// What a shop, its customer and a partner read of an order. Its row keeps the provider's own words for the office.

import type { RechargeState } from '../../contract/recharge.ts';
import { fetch_one } from '../database/sql.ts';
import { company_reason } from '../frame/company-words.ts';
import { staff_mask_id } from '../frame/staff-mask.ts';
import { GOOGLE_PLAY_OPERATOR } from '../money/operators.ts';
import { clock_digits } from './order-row.ts';
import { type Order, thing_sold } from './orders.ts';
import { NO_MESSAGE } from './providers.ts';

type Sold = Pick<Order, 'operator_type'>;

/** What an order's row says of its end: the provider's own words, or that it failed when there are none. */
export function end_remark(said: string, state: string, order: Sold): string {
  if (said && said !== NO_MESSAGE) return said;
  if (state !== 'failed') return '';
  return thing_sold(order) === 'Recharge' ? 'Recharge Failed' : 'Payment Failed';
}

/** The same, or a provider's message, as it is told outside. */
export const told_words = (said: string, state: string, order: Sold): string =>
  company_reason(end_remark(said, state, order));

type Referred = Pick<Order, 'ref_id' | 'order_id' | 'date_time'>;

/**
 * The reference that a provider gave. Until then the column holds a filler: the clock of the sale, which is known by
 * the row's own time since true references may have twelve digits too, our order id, or a word.
 */
export function told_reference({ ref_id, order_id, date_time }: Referred): string {
  const sold_at = /^\d{12}$/.test(ref_id) ? Date.parse(`${date_time} +0530`) : Number.NaN;
  const invented = [-1, 0, 1].some((second) => sold_at && ref_id === clock_digits(sold_at + second * 1000));
  return invented || ref_id === order_id || ref_id === 'No Response' ? '' : ref_id;
}

/**
 * The same for whoever has not bought it. Most providers have no other field for a Google Play code, and whoever reads one
 * first can spend it.
 */
export function reference_for_others(order: Referred & Pick<Order, 'operator_id'>): string {
  const reference = told_reference(order);
  return order.operator_id === GOOGLE_PLAY_OPERATOR ? staff_mask_id(reference) : reference;
}

/** An order's row with what is told of it. */
export const told_order = <Row extends Referred & Sold & Pick<Order, 'remark' | 'status'>>(
  row: Row,
): Row => ({
  ...row,
  ref_id: told_reference(row),
  remark: told_words(row.remark, row.status.toLowerCase(), row),
});

/** How an order stands by its row. */
export async function told_state(
  order_id: string,
): Promise<{ state: RechargeState; ref_id: string } | undefined> {
  const order = await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [order_id]);
  return order && { state: order.status.toLowerCase() as RechargeState, ref_id: told_reference(order) };
}
