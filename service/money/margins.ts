import { minus, type Paise, paise, times } from '../../contract/money.ts';
import type { Account } from '../frame/account.ts';
import type { Share } from './shares.ts';
import { type Parent, upline_chain } from './upline.ts';

type Walk = {
  /** How many accounts above the seller may earn. */
  parents: number;
  /** What one piece costs an account: a column of `plans`, or the service's own rule. */
  price: string | ((account: Parent) => Paise | Promise<Paise>);
  /** What the seller paid for one piece, which holds whatever his price is by now. */
  paid?: Paise;
  pieces?: number;
  /** For the wallet's history, given the margin on one piece. */
  remark: (margin: Paise) => string;
};

const in_plan = ({ plan_rate }: Parent): Paise => paise(plan_rate ?? 0);

/**
 * The shares of a service with a fixed price: each account earns what it pays less than all below it, so together they
 * never earn more than the sale holds. Counted from the account just below alone, a leader could raise its price while an
 * order waits, and the company would pay the rest. Who has no price is passed over: counted as 0, it would bring him the
 * whole sale.
 */
export async function margin_shares(
  seller: Pick<Account, 'id'>,
  { parents, price, paid, pieces = 1, remark }: Walk,
): Promise<Share[]> {
  const [column, price_of] = typeof price === 'string' ? [price, in_plan] : [undefined, price];
  const [first, ...above] = await upline_chain(seller, parents, column);
  if (!first) return [];
  const shares: Share[] = [];
  let through = first.username;
  let lowest = paid ?? (await price_of(first));
  for (const account of above) {
    const pays = await price_of(account);
    if (pays <= 0) continue;
    const margin = minus(lowest, pays);
    if (margin > 0) {
      shares.push({ to: account, through, amount: times(margin, pieces), remark: remark(margin) });
      lowest = pays;
    }
    through = account.username;
  }
  return shares;
}
