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
 * The shares of a service with a fixed price: each account earns what the one below it pays more than itself.
 * One who earns nothing does not end the walk, and the next counts from his price. Who has no price is passed over:
 * counted as 0, it would bring him the whole sale.
 */
export async function margin_shares(
  seller: Pick<Account, 'id'>,
  { parents, price, paid, pieces = 1, remark }: Walk,
): Promise<Share[]> {
  const [column, price_of] = typeof price === 'string' ? [price, in_plan] : [undefined, price];
  const [first, ...above] = await upline_chain(seller, parents, column);
  if (!first) return [];
  const shares: Share[] = [];
  const price_now = await price_of(first);
  let below = { username: first.username, pays: paid ?? price_now };
  // Leaders who raised all prices below them while an order waits would earn more than its seller has paid.
  const is_raised = price_now > below.pays;
  for (const account of above) {
    const his_price = await price_of(account);
    if (his_price <= 0) continue;
    const pays = (is_raised ? Math.min(his_price, below.pays) : his_price) as Paise;
    const margin = minus(below.pays, pays);
    if (margin > 0)
      shares.push({
        to: account,
        through: below.username,
        amount: times(margin, pieces),
        remark: remark(margin),
      });
    below = { username: account.username, pays };
  }
  return shares;
}
