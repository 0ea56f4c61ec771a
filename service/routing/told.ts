// What a shop, its customer and a partner read of an order. Providers speak to the office: their words stand in the
// order's row and log.

import type { RechargeState } from '../../contract/recharge.ts';
import { fetch_one } from '../database/sql.ts';
import { outside_words } from '../frame/outside-words.ts';
import { staff_mask_id } from '../frame/staff-mask.ts';
import { GOOGLE_PLAY_OPERATOR } from '../money/operators.ts';
import { clock_digits } from './order-row.ts';
import { type Order, thing_sold } from './orders.ts';
import { NO_MESSAGE } from './providers.ts';

/** What may be told: a provider's word about the customer's number, amount or bill. */
const CUSTOMERS =
  /\b(number|mobile|subscriber|customer|consumer|connection|amount|rupees?|denomination|bill|biller|dues?|plan|pack|tariff|policy|loan|sim)\b/i;

/** What may not, whatever else the sentence says: our account, keys and addresses, and the fields that we send. */
const OURS =
  /balance|\bbal\b|insufficient|wallet|fund|credit|limit|lapu|stock|margin|commission|expire|renew|a\/c|admin|support|session|database|\bsql|exception|\bapi|key\b|token|auth|log ?in|password|\bpin\b|\bip\b|white ?list|address|\burl|http|server|curl|gateway|system|internal|config|param|field|missing|mandatory|required|null|undefined|request|reqid|\buser|agent|retailer|merchant|partner|vendor|provider|kyc|permi|allowed|enabled|\b(your?|our|we|us)\b|\bcode\b|order|reference|\btxn|transaction|complain|dispute|(?<!\b(this|customer|consumer|subscriber|biller) )account(?! (number|no|id)\b)/i;

/** A provider's words about the customer's side of an order; nothing when they are, or may be, about ours. */
export const customers_reason = (said: string): string =>
  CUSTOMERS.test(said) && !OURS.test(said) ? outside_words(said.trim()) : '';

/** Remarks that this system writes itself. */
const OWN =
  /^((recharge|(bill )?payment) (under process|processing\.\.\.|pending|success(ful)?|failed)( \(set by admin\).*)?|sent again by admin|dispute accepted)$/is;

type Sold = Pick<Order, 'operator_type'>;

const PLAIN: Record<ReturnType<typeof thing_sold>, Record<RechargeState, string>> = {
  Recharge: {
    success: 'Recharge Success',
    pending: 'Recharge Pending',
    failed: 'The operator did not accept this recharge.',
  },
  'Bill payment': {
    success: 'Payment Successful',
    pending: 'Payment Pending',
    failed: 'The biller did not accept this payment.',
  },
};

/** Whoever was not reached has refused nothing. */
const UNREACHED = /^Curl Error: |did not answer|provider is busy/i;

/** A provider's message, or the remark made of it, as it is told outside. */
export function told_words(said: string, state: string, order: Sold): string {
  const thing = thing_sold(order);
  // An administrator's reason stands at the end. Providers of recharges pay bills, too, and call them so.
  if (OWN.test(said))
    return outside_words(thing === 'Recharge' ? said : said.replace(/^recharge/i, 'Payment'));
  if (state === 'failed' && (!said || said === NO_MESSAGE || UNREACHED.test(said)))
    return thing === 'Recharge' ? 'Recharge Failed' : 'Payment Failed';
  return customers_reason(said) || PLAIN[thing][state as RechargeState] || '';
}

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
