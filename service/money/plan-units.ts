import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { commission_key, type Operator } from './operators.ts';

/** The rates that no operator decides about. In rupees they are prices, not commissions. */
export const FIXED = {
  insurance: '%',
  panfind: '₹',
  uti_coupon: '₹',
  p_pan_card: '₹',
  e_pan_card: '₹',
  uti_ewallet_physical: '₹',
  uti_ewallet_epan: '₹',
};

const unit_of = (amount_type: string) =>
  amount_type.endsWith('_percent') ? '%' : amount_type.endsWith('_flat') ? '₹' : '';

/** What each rate of a plan counts in: both units where its operators differ, none while no operator uses it. */
export async function plan_units() {
  const units = new Map(Object.entries(FIXED).map(([column, unit]) => [column, new Set([unit])]));
  const operators = await fetch_all<Operator>(
    `SELECT DISTINCT operator_type, plan_operator_name, small_plan_operator_name, amount_type FROM operator_code`,
  );
  for (const operator of operators) {
    const unit = unit_of(operator.amount_type);
    if (!unit) continue;
    for (const name of [operator.plan_operator_name, operator.small_plan_operator_name]) {
      const column = await commission_key(operator, name ?? '');
      if (column) units.set(column, (units.get(column) ?? new Set<string>()).add(unit));
    }
  }
  const said = [...units].map(([column, found]) => [column, [...found].sort().join(' or ')]);
  return out(true, 'Successfully', Object.fromEntries(said));
}
