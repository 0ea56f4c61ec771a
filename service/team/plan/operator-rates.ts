// What a plan gives on recharges and bills. Columns and margins are found as a sale finds them.

import { BILL_TYPES } from '../../../contract/bills.ts';
import { maybe_paise, paise, rupees } from '../../../contract/money.ts';
import { EXAMPLE_AMOUNT, type PlanRateRow } from '../../../contract/team.ts';
import { fetch_all } from '../../database/sql.ts';
import { commission_key, type Operator, operator_display_name, SMALL_UP_TO } from '../../money/operators.ts';
import { type Plan, priced_amount } from '../../money/plans.ts';

const RECHARGES = ['MOBILE', 'DTH', 'GOOGLEPLAY'];

/** An amount that every operator's small plan holds for. */
const SMALL_EXAMPLE = 100;

/**
 * Types are compared trimmed and in upper case, so " dth" in the table still counts as DTH.
 */
const type_of = ({ operator_type }: Operator) => operator_type.trim().toUpperCase();

function effect_of({ amount_type }: Operator) {
  // "commission_percent" gives commission and percent. A value without its unit, such as a bare
  // "commission", does not match at all; the empty array then leaves both at "none".
  const [, effect = 'none', mode = 'none'] =
    /^(commission|charge).*_(flat|percent)$/.exec(amount_type.trim().toLowerCase()) ?? [];
  return { effect, mode } as Pick<PlanRateRow, 'effect' | 'mode'>;
}

function terms(plan: Plan, column: string, operator: Operator, amount: number) {
  // Reading the rate as paise rounds it to two places: 2.125 becomes 213 and is shown as 2.13. The
  // margin below is worked out from the plan itself, not from this rounded figure. A null rate
  // means that none is set, which is not the same as 0.
  const rate = maybe_paise(plan[column]);
  const { margin } = priced_amount(plan, column, paise(amount), operator.amount_type);
  return {
    rate: rate === null ? null : rate / 100,
    ...effect_of(operator),
    example: { amount, margin: rupees(margin) },
  };
}

async function recharge_rows(plan: Plan, operator: Operator): Promise<PlanRateRow[]> {
  const { operator_name, operator_id } = operator;
  const row = async (name: string, amount: number, note: string) => {
    // The amount decides under which name the operator is priced, and the name decides the column,
    // so each row must look up its column with its own example amount.
    const column = await commission_key(operator, operator_display_name(operator, paise(amount)));
    return { service: type_of(operator), name, operator_id, ...terms(plan, column, operator, amount), note };
  };
  // Two rows need both a name for the small plan and a limit for this operator; if either is
  // missing, one row without a note covers all amounts.
  const small = operator.small_plan_operator_name && SMALL_UP_TO[operator.id];
  if (!small) return [await row(operator_name, EXAMPLE_AMOUNT, '')];
  return [
    await row(operator_name, EXAMPLE_AMOUNT, `For recharges above ₹${small}`),
    await row(`${operator_name} (small amount)`, SMALL_EXAMPLE, `For recharges of ₹10 - ₹${small} only`),
  ];
}

/** Billers of one kind that are priced alike share a row. */
async function bill_rows(plan: Plan, billers: Operator[]): Promise<PlanRateRow[]> {
  const alike = new Map<string, { first: Operator; column: string; count: number }>();
  for (const biller of billers) {
    const column = await commission_key(biller, biller.operator_name);
    // The effect and mode are part of the key because two billers can share a column while one
    // pays a commission and the other takes a charge.
    const key = JSON.stringify([type_of(biller), column, effect_of(biller)]);
    // The first biller met stays as the group's sample, and later ones only raise the count. As
    // the billers come sorted by name, the sample is the first by name.
    const { first = biller, count = 0 } = alike.get(key) ?? {};
    alike.set(key, { first, column, count: count + 1 });
  }
  return [...alike.values()].map(({ first, column, count }) => ({
    service: 'BILL',
    name: '',
    operator_id: '',
    ...terms(plan, column, first, EXAMPLE_AMOUNT),
    note: `${count} ${count === 1 ? 'biller' : 'billers'}`,
    category: type_of(first),
    billers: count,
    sample: first.operator_name,
  }));
}

/**
 * Gives the recharge rows first and the bill rows after them. An active operator whose type is in
 * neither list gets no row.
 */
export async function operator_rates(plan: Plan): Promise<PlanRateRow[]> {
  const sold = await fetch_all<Operator>(
    `SELECT id, operator_id, operator_name, operator_type, plan_operator_name, small_plan_operator_name, amount_type
     FROM operator_code WHERE is_active = '1' ORDER BY operator_name`,
  );
  const of = (types: string[]) => sold.filter((operator) => types.includes(type_of(operator)));
  // The lookups run side by side, but `Promise.all` keeps their order, so the rows stay sorted by
  // operator name.
  const recharges = await Promise.all(of(RECHARGES).map((operator) => recharge_rows(plan, operator)));
  return [...recharges.flat(), ...(await bill_rows(plan, of(BILL_TYPES)))];
}
