import { type Paise, paise } from '../../contract/money.ts';
import { fetch_all, fetch_one } from '../database/sql.ts';
import { plan_columns } from './plans.ts';

/** A row of `operator_code`: an operator or biller that we sell. */
export type Operator = {
  id: number;
  operator_id: string;
  operator_name: string;
  operator_type: string;
  is_active: string;
  plan_operator_name: string;
  small_plan_operator_name: string;
  amount_type: string;
  api_id: number | null;
  api_operator_id: number | null;
  backup_api_id: number | null;
  backup_api_operator_id: number | null;
  account_no: string | null;
} & Record<`optional${1 | 2 | 3 | 4}`, string | null> &
  Record<`optional${1 | 2 | 3 | 4}_active`, string>;

/** Google Play codes are sold like a mobile recharge, whatever the operator's type says. */
export const GOOGLE_PLAY_OPERATOR = '12';

export const operator_row = (operator_id: string): Promise<Operator | undefined> =>
  fetch_one<Operator>('SELECT * FROM operator_code WHERE operator_id = ?', [operator_id]);

export const operators_by_type = (type: string): Promise<Operator[]> =>
  fetch_all<Operator>(
    "SELECT * FROM operator_code WHERE operator_type = ? AND is_active = '1' ORDER BY operator_name",
    [type],
  );

/** Up to which amount, from 10 rupees, three operators are sold under a plan name of their own. */
export const SMALL_UP_TO: Record<number, number> = { 1: 250, 3: 200, 4: 599 };

/** The operator's name on orders; for mobile and DTH also the plan's column. */
export function operator_display_name(operator: Operator, amount: Paise): string {
  const most = SMALL_UP_TO[operator.id];
  const small = most !== undefined && amount >= paise(10) && amount <= paise(most);
  return (small ? operator.small_plan_operator_name : operator.plan_operator_name) || operator.operator_id;
}

/** The plan column that prices an operator, for the seller and for everybody above him. */
export async function commission_key(operator: Operator, display_name: string): Promise<string> {
  const columns = await plan_columns();
  const type = operator.operator_type.trim().toLowerCase();
  if (type === 'mobile' || type === 'dth') {
    const name = display_name.trim();
    return columns.get(name.toLowerCase()) ?? name;
  }
  const candidates = [
    operator.plan_operator_name.trim().toLowerCase(),
    type,
    type.replace(/[\s_-]/g, ''),
    type.replace(/[\s-]/g, '_'),
  ];
  for (const candidate of candidates) {
    const column = candidate && columns.get(candidate);
    if (column) return column;
  }
  return type;
}
