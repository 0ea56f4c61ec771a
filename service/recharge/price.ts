import type { Paise } from '../../contract/money.ts';
import type { Account } from '../frame/account.ts';
import { commission_key, type Operator, operator_display_name } from '../money/operators.ts';
import { plan_of, priced_amount } from '../money/plans.ts';

export type Price = {
  /** What the wallet is charged. */
  total: Paise;
  /** What the seller earns, or pays on top. */
  margin: Paise;
  /** The plan column with the rate. */
  column: string;
  /** The operator's name on the order; small amounts may be sold under another. */
  name: string;
};

/** The seller's price for an amount, by his plan. */
export async function price_of(
  user: Pick<Account, 'plan_name'>,
  operator: Operator,
  amount: Paise,
): Promise<Price> {
  const name = operator_display_name(operator, amount);
  const plan = await plan_of(user);
  const column = await commission_key(operator, name);
  const { debit, margin } = priced_amount(plan, column, amount, operator.amount_type);
  return { total: debit, margin, column, name };
}
