import { flat, minus, NOTHING, type Paise, percent_of, plus, type Rate, rate } from '../../contract/money.ts';
import { fetch_one, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { per_request } from '../frame/request.ts';

/** A row of `plans`: what the accounts on it keep or pay, by operator and service. */
export type Plan = Row;

export async function plan_of(account: Pick<Account, 'plan_name'>): Promise<Plan> {
  const plan = await fetch_one<Plan>('SELECT * FROM plans WHERE name = ?', [account.plan_name]);
  // Each plan names all columns: a sale that has read one need not ask for them.
  if (plan) per_request('plan_columns', async () => rate_columns(plan));
  return plan ?? {};
}

const NO_RATES = ['id', 'name', 'user_id', 'status'];

const rate_columns = (plan: Plan): Map<string, string> =>
  new Map(
    Object.keys(plan)
      .filter((name) => !NO_RATES.includes(name.toLowerCase()))
      .map((name) => [name.toLowerCase(), name]),
  );

/** The rate columns of `plans` as the table spells them, by their name in lower case. */
export const plan_columns = (): Promise<Map<string, string>> =>
  per_request('plan_columns', async () =>
    rate_columns((await fetch_one<Plan>('SELECT * FROM plans LIMIT 1')) ?? {}),
  );

/** The rate of a plan in a column, whatever the letter case; 0 when the plan or the column is missing. */
export function rate_in(plan: Plan, column: string): Rate {
  const wanted = column.toLowerCase();
  const spelled = column in plan ? column : Object.keys(plan).find((name) => name.toLowerCase() === wanted);
  return rate(spelled === undefined ? 0 : plan[spelled]);
}

/** What lies between two rates on an amount; a type that is no known one means face value and no margin. */
export function calc_margin(from: Rate, to: Rate, amount: Paise, type: string): Paise {
  const difference = (to - from) as Rate;
  if (type === 'commission_percent' || type === 'charge_percent') return percent_of(amount, difference);
  if (type === 'commission_flat' || type === 'charge_flat') return flat(difference);
  return NOTHING;
}

/** A commission lowers the price, a charge raises it. */
export function margin_total(type: string, amount: Paise, margin: Paise): Paise {
  if (/^commission_(percent|flat)$/i.test(type)) return minus(amount, margin);
  return /^charge_(percent|flat)$/i.test(type) ? plus(amount, margin) : amount;
}

/** What the seller is debited, and what he keeps or pays on top. */
export function priced_amount(plan: Plan, column: string, amount: Paise, type: string) {
  const margin = calc_margin(rate(0), rate_in(plan, column), amount, type);
  return { debit: margin_total(type, amount, margin), margin };
}
