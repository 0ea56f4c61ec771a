// The office changes prices and who stands above whom, while customers look at prices and orders wait.

import { execute, fetch_all } from '../../service/database/sql.ts';
import type { Dice } from './dice.ts';

const STEPS = [0, 1, 2];

/** Fees of the sites, and what a payout costs. */
const FEES = ['nsdl_rt', 'pancard_charge', 'insurance_charge', 'psanew_vle_id_charge', 'payout_charge'];

/** Every second leader is at home on another site, and a shop stays on its own. */
const NEXT_LEADER = "CONCAT('XD', 1000001 + (SUBSTRING(createby, 3) - 1000001 + 2) % 8)";

export type Market = Awaited<ReturnType<typeof open_market>>;

export async function open_market() {
  const plans = new Map((await fetch_all('SELECT * FROM plans')).map((plan) => [String(plan.name), plan]));
  const columns = Object.keys(plans.get('Retailer')!).filter(
    (name) => !['id', 'name', 'user_id', 'status'].includes(name),
  );
  const first = (plan: string, column: string) => Number(plans.get(plan)![column]);

  /** What a plan says after so many steps. Whatever the others say, everybody earns on those below him. */
  function rate_after(plan: string, column: string, step: number): number {
    const now = first(plan, column);
    if (plan === 'Retailer') return now + (now - first('Distributor', column)) * step;
    if (plan === 'Distributor') return now + ((first('Super Distributor', column) - now) * step) / 4;
    return now;
  }

  const change_plan = (plan: string, step: number) =>
    execute(`UPDATE plans SET ${columns.map((column) => `\`${column}\` = ?`)} WHERE name = ?`, [
      ...columns.map((column) => rate_after(plan, column, step).toFixed(4)),
      plan,
    ]);

  return {
    change: ({ pick, below }: Dice) =>
      pick([
        () => change_plan('Retailer', pick(STEPS)),
        () => change_plan('Distributor', pick(STEPS)),
        () =>
          execute(
            `UPDATE loginusers SET createby = ${NEXT_LEADER} WHERE username LIKE 'XS%' AND id % 10 = ?`,
            [below(10)],
          ),
        () => execute(`UPDATE settings SET ${pick(FEES)} = ?`, [20 + below(3) * 15]),
        () => execute("UPDATE hubble_rates SET val = ? WHERE plan = 'Retailer'", [1 + below(3) / 4]),
      ])(),
    /** What the plan has said in this column at one time or another. */
    rates: (plan: string, column: string) => STEPS.map((step) => rate_after(plan, column, step)),
  };
}
