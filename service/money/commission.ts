import { type Paise, rate, short_rupees } from '../../contract/money.ts';
import type { Account } from '../frame/account.ts';
import { calc_margin, plan_columns } from './plans.ts';
import { sale_words } from './sale-words.ts';
import type { Share } from './shares.ts';
import { upline_chain } from './upline.ts';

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
 * Each account above the seller earns what lies between its own plan and the one below.
 * Nothing here needs a lock: read it before the transaction that pays.
 */
export async function commission_shares(
  seller: Pick<Account, 'id'>,
  { number, operator, amount, column, type }: Sale,
): Promise<Share[]> {
  const rate_column = (await plan_columns()).get(column.toLowerCase());
  const chain = rate_column ? await upline_chain(seller, 4, rate_column) : [];
  return chain.slice(1).flatMap((above, at) => {
    const below = chain[at]!;
    const margin = calc_margin(rate(below.plan_rate), rate(above.plan_rate), amount, type);
    const remark = `Rs.${short_rupees(margin)}, ${column}, Commission, ${sale_words(number, operator, amount)}`;
    return margin > 0 ? [{ to: above, through: below.username, amount: margin, remark }] : [];
  });
}
