import { paise, short_rupees } from '../../../contract/money.ts';
import { company_reason } from '../../frame/company-words.ts';
import { margin_shares } from '../../money/margins.ts';
import type { OrderKind, PaidOrder } from '../../money/order-kind.ts';
import type { Share } from '../../money/shares.ts';
import { NO_ANSWER } from '../answers.ts';

export const COUPONS: OrderKind = {
  table: 'couponreq',
  owner: 'user',
  price: 'amount',
  mode: 'COUPON',
  refund_mode: 'UTITOKEN',
  prefix: { debit: 'TXN', shares: 'TXN' },
  words: { pending: ['pending'], success: ['success'], failed: ['failed'] },
};

/** A row of `couponreq`. `ref_id` is PAN Mitra's id of the order. */
export type Coupons = Record<'id' | 'qty', number> &
  Record<'order_id' | 'user' | 'vle_id' | 'vle_name' | 'rate' | 'amount', string> &
  Record<'date_time' | 'status' | 'remark' | 'ref_id', string> & { ours: number | null };

/** What three levels above the buyer earn of his tokens. */
export const coupon_commission = (order: PaidOrder, { qty, rate }: Coupons): Promise<Share[]> =>
  margin_shares(order.owner, {
    parents: 3,
    price: 'uti_coupon',
    paid: paise(rate),
    pieces: Number(qty),
    remark: (margin) => `Rs.${short_rupees(margin)} x ${qty} p_coupon Commission`,
  });

/** The remark of a token order as its buyer reads it. */
export const told_remark = (remark: string): string =>
  remark === NO_ANSWER ? 'Being confirmed, the amount is on hold' : company_reason(remark);
