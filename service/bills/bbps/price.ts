/*
 * Looks up a member's plan rate for a biller once, for both the charge that is shown and the debit
 * that is taken.
 */
import type { Charge } from '../../../contract/bills.ts';
import type { Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { commission_key, type Operator } from '../../money/operators.ts';
import { plan_of, priced_amount, rate_in } from '../../money/plans.ts';

/** How a biller's bills are priced for a member, by his plan. */
export async function price_rule(user: Account, biller: Operator) {
  const plan = await plan_of(user);
  const column = await commission_key(biller, biller.operator_name);
  const type = biller.amount_type;
  // charge_flat yields flat; a type that is no charge yields none, though charge_rate is still
  // filled in. A stored 18000 shows as 1.8.
  const [, charge_type = 'none'] = /^charge_(percent|flat)$/.exec(type) ?? [];
  const charge: Charge = { charge_type, charge_rate: rate_in(plan, column) / 10_000 };
  return {
    column,
    type,
    charge,
    price_of: (amount: Paise) => priced_amount(plan, column, amount, type).debit,
  };
}
