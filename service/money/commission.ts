import { minus, type Paise, rate, short_rupees } from '../../contract/money.ts';
import type { PaidOrder } from './order-kind.ts';
import { calc_margin, plan_columns } from './plans.ts';
import { sale_words } from './sale-words.ts';
import type { Share } from './shares.ts';
import { type Parent, upline_chain } from './upline.ts';

/** A sale as the accounts above the seller see it. */
export type Sale = {
  number: string;
  operator: string;
  amount: Paise;
  /** The plan column that prices it, and how its rates are meant. */
  column: string;
  type: string;
};

/**
 * Each account above the seller earns what lies between its own plan and the one below. The seller's plan may have
 * changed since the sale: what he kept of it, or paid on top, is what his price says.
 * Nothing here needs a lock: read it before the transaction that pays.
 */
export async function commission_shares(
  { owner, price }: Pick<PaidOrder, 'owner' | 'price'>,
  { number, operator, amount, column, type }: Sale,
): Promise<Share[]> {
  const rate_column = (await plan_columns()).get(column.toLowerCase());
  const [seller, ...above] = rate_column ? await upline_chain(owner, 4, rate_column) : [];
  if (!seller) return [];
  const gain = ({ plan_rate }: Parent) => calc_margin(rate(0), rate(plan_rate), amount, type);
  const kept = type.startsWith('charge') ? minus(price, amount) : minus(amount, price);
  const is_repriced = kept !== gain(seller);
  // What was sold for a commission holds no charge to share out, nor the other way round.
  if (is_repriced && kept < 0) return [];
  // Rates that were lowered meanwhile leave nothing to earn below the first plan that gives more than he kept.
  const first = is_repriced ? above.findIndex((account) => gain(account) > kept) : 0;
  if (first < 0) return [];

  return above.slice(first).flatMap((account, at) => {
    const below = above[first + at - 1] ?? seller;
    const margin =
      is_repriced && at === 0
        ? minus(gain(account), kept)
        : calc_margin(rate(below.plan_rate), rate(account.plan_rate), amount, type);
    const remark = `Rs.${short_rupees(margin)}, ${column}, Commission, ${sale_words(number, operator, amount)}`;
    return margin > 0 ? [{ to: account, through: below.username, amount: margin, remark }] : [];
  });
}
