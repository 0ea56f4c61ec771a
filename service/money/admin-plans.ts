/*
 * Serves the admin actions that list, show, create, change and delete plans. The three that write
 * first call acting(), then check the input, run their SQL, and write to the admin log last, so a
 * refused request leaves no entry. Rate columns are taken from plan_columns(), and their names go
 * straight into the SQL text, while values travel as placeholders. named_plan turns an unknown
 * name into a 404 before anything is written.
 */
import { insertion } from '../database/insertion.ts';
import { with_lock } from '../database/locks.ts';
import { execute, exists, fetch_all, fetch_one } from '../database/sql.ts';
import { acting } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../frame/answer.ts';
import { param, param_int, param_map } from '../frame/input.ts';
import { type Plan, plan_columns } from './plans.ts';

/** Every plan with the number of accounts that follow it. */
export const plans = async () =>
  out(
    true,
    'Successfully',
    await fetch_all(
      `SELECT p.id, p.name, COALESCE(u.users, 0) AS users FROM plans p
       LEFT JOIN (SELECT plan_name, COUNT(*) AS users FROM loginusers GROUP BY plan_name) u ON u.plan_name = p.name
       ORDER BY p.name`,
    ),
  );

async function named_plan(name: string): Promise<Plan> {
  const plan = await fetch_one<Plan>('SELECT * FROM plans WHERE name = ?', [name]);
  if (!plan) throw new ApiException('Plan not found.', 'NOT_FOUND', 404);
  return plan;
}

/** "2.5000" reads "2.5". */
const short = (value: Plan[string]) =>
  typeof value === 'string' && /^-?\d+\.\d+$/.test(value) ? String(Number(value)) : value;

export async function plan_get() {
  // These four are split off so that short() touches the rates only; a plan named "2.50" would
  // otherwise be shown as "2.5".
  const { id, name, user_id, status, ...rates } = await named_plan(param('name'));
  const shown = Object.entries(rates).map(([column, value]) => [column, short(value)]);
  return out(true, 'Successfully', { id, name, user_id, status, ...Object.fromEntries(shown) });
}

export async function plan_add() {
  const admin = await acting();
  const name = param('name');
  const copy_from = param('copy_from');
  if (!name || name.length > 60) throw bad_input('Write a name of at most 60 characters.');
  const columns = [...(await plan_columns()).values()].map((column) => `\`${column}\``).join(', ');
  // Checked up front, because an INSERT ... SELECT from a plan that does not exist would insert no
  // row and raise no error.
  if (copy_from) await named_plan(copy_from);
  const there = () => {
    throw new ApiException('There is a plan of this name.', 'DUPLICATE');
  };
  const add = async () => {
    // The name is looked up inside the lock, so two requests for the same name cannot both find it
    // free.
    if (await exists('plans WHERE name = ?', [name])) there();
    await (copy_from
      ? execute(`INSERT INTO plans (name, ${columns}) SELECT ?, ${columns} FROM plans WHERE name = ?`, [
          name,
          copy_from,
        ])
      : execute(...insertion('plans', { name })));
  };
  await with_lock('kavro_add_plan', 5, add, there);
  await admin_log(admin, 'plan_add', name, { copy_from });
  return out(true, 'Plan created.');
}

/** What fits every rate column. */
const RATE = /^\d{0,6}(\.\d{1,4})?$/;

/** Writes the rates that were changed; the next order is priced with them. */
export async function plan_save() {
  const admin = await acting();
  const plan = await named_plan(param('name'));
  const columns = await plan_columns();
  // All values are checked before the single UPDATE is built, so one bad rate leaves the whole
  // plan as it was.
  const changes = [...param_map('values')].map(([name, value]): [string, string] => {
    const column = columns.get(name.toLowerCase());
    if (!column) throw bad_input('There is no such rate.');
    const text = value.trim();
    // RATE alone would accept an empty text, hence the search for a digit. "12.5" and ".5" pass;
    // "-1", "1234567" and "0.12345" do not.
    if (!/\d/.test(text) || !RATE.test(text))
      throw bad_input(`${column.replaceAll('_', ' ')}: write a number of 0 or more.`);
    return [column, text];
  });
  if (changes.length > 0) {
    await execute(
      `UPDATE plans SET ${changes.map(([column]) => `\`${column}\` = ?`).join(', ')} WHERE id = ?`,
      [...changes.map(([, text]) => text), plan.id!],
    );
    // The plan was read before the UPDATE, so it still holds the old rates for the log.
    const from = Object.fromEntries(changes.map(([column]) => [column, short(plan[column]!)]));
    await admin_log(admin, 'plan_save', String(plan.name), { from, to: Object.fromEntries(changes) });
  }
  return out(true, 'Saved.');
}

/** The plans that new accounts are given by name. */
const GIVEN = ['retailer', 'distributor', 'super distributor', 'white label'];

/** Without its plan an account would earn nothing, and the one above it too much: a plan in use stays. */
export async function plan_delete() {
  const admin = await acting();
  const plan = await fetch_one<Plan & { users: number }>(
    'SELECT *, (SELECT COUNT(*) FROM loginusers WHERE plan_name = plans.name) AS users FROM plans WHERE id = ?',
    [param_int('id')],
  );
  if (!plan) throw new ApiException('Plan not found.', 'NOT_FOUND', 404);
  if (GIVEN.includes(String(plan.name).toLowerCase()))
    throw new ApiException('New accounts are given this plan. It cannot be deleted.', 'NOT_ALLOWED');
  // Repeated in the DELETE itself: an account may take up the plan after the SELECT above, and the
  // count read there only words the refusal.
  const unused = 'NOT EXISTS (SELECT 1 FROM loginusers WHERE plan_name = plans.name)';
  if ((await execute(`DELETE FROM plans WHERE id = ? AND ${unused}`, [plan.id!])) === 0)
    throw new ApiException(
      `${plan.users} account(s) still use this plan. Give them another one first.`,
      'NOT_ALLOWED',
    );
  await admin_log(admin, 'plan_delete', String(plan.name));
  return out(true, 'Plan deleted.');
}
