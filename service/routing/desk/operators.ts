/*
 * Answers the desk's requests about operators: a list with thirty days of use, and changes to one
 * operator or to many. Both kinds of change load the rows, run the entry of CHANGES and then write
 * the log. The rows must be loaded before the write, since the log takes the former values from
 * them. When an operator is passed over, a single change is refused, while a bulk change goes on
 * and reports it.
 */
import type { DeskOperator } from '../../../contract/routing-desk.ts';
import { key_from } from '../../database/forced-key.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, param_int, param_list } from '../../frame/input.ts';
import type { Operator } from '../../money/operators.ts';
import { CHANGES, places } from './operator-changes.ts';
import { CHANGE_TITLES, type ChangeName, change_in_words } from './operator-words.ts';

/** Every operator with the providers that serve it and its use. */
export async function operators_full() {
  // Orders are counted per operator_id before the join, so each operator stays one row; one
  // without orders gets zeros from COALESCE.
  const rows = await fetch_all<DeskOperator>(
    `SELECT o.id, o.operator_id, o.operator_name, o.operator_type, o.is_active, o.amount_type,
       o.api_id, main.api_name, o.backup_api_id, backup.api_name AS backup_api_name,
       COALESCE(month.orders, 0) AS orders_30d, COALESCE(month.success, 0) AS success_30d,
       COALESCE(month.failed, 0) AS failed_30d
     FROM operator_code o
     LEFT JOIN apis main ON main.api_id = o.api_id
     LEFT JOIN apis backup ON backup.api_id = o.backup_api_id
     LEFT JOIN (
       SELECT operator_id, COUNT(*) AS orders, SUM(status = 'success') AS success, SUM(status = 'failed') AS failed
       FROM recharges ${await key_from('recharges', 'date')}
       WHERE date > CURDATE() - INTERVAL 30 DAY GROUP BY operator_id
     ) month ON month.operator_id = o.operator_id
     ORDER BY o.id`,
  );
  // SUM gives a DECIMAL in MySQL, which drivers commonly deliver as text, so both sums are made
  // numbers here.
  const counted = rows.map((row) => ({
    ...row,
    success_30d: Number(row.success_30d),
    failed_30d: Number(row.failed_30d),
  }));
  return out(true, 'Successfully', counted);
}

const is_change = (name: string): name is ChangeName => Object.hasOwn(CHANGES, name);

async function named_operators(ids: number[]): Promise<Operator[]> {
  // An empty list skips the query, because IN () is a syntax error, and ends as NOT_FOUND too. Ids
  // without a row are dropped silently as long as one other is found.
  const operators = ids.length
    ? await fetch_all<Operator>(`SELECT * FROM operator_code WHERE id IN (${places(ids)})`, ids)
    : [];
  if (operators.length === 0) throw new ApiException('Operator not found.', 'NOT_FOUND', 404);
  return operators;
}

/** One change to one operator; what a list would pass over is refused here. */
async function change_one(name: ChangeName, value: string) {
  const [admin, operators] = [await acting(), await named_operators([param_int('id')])];
  // For a single operator that is passed over, route has run no UPDATE, so the refusal below
  // leaves the row as it was.
  const [skipped] = await CHANGES[name](operators, value);
  if (skipped)
    throw bad_input(`This API has no code for ${skipped.operator.operator_name}. Fill it in first.`);
  const { to, from } = await change_in_words(name, operators, value);
  await admin_log(admin, `operator_${name}`, operators[0]!.operator_name, { from: Object.keys(from), to });
  return out(true, 'Updated.');
}

export const operator_toggle = () => change_one('active', param('active'));
export const operator_amount_type = () => change_one('amount_type', param('amount_type'));
export const operator_switch = () =>
  change_one(param('backup') === '1' ? 'backup_api' : 'main_api', param('api_id'));

/** One change to many operators at once. */
export async function operators_bulk() {
  const admin = await acting();
  const [name, value, ids] = [param('op'), param('value'), param_list('ids')];
  if (!is_change(name) || ids.length === 0) throw bad_input('Choose operators and what to change.');
  // Both '' and '0' would make route reset the provider of the whole selection. The backup may be
  // cleared that way, the main provider may not.
  if (name === 'main_api' && !Number(value)) throw bad_input('Choose an API.');
  // Duplicates go after the conversion, so '7' and '07' count once; 'abc' becomes NaN and is
  // dropped.
  const operators = await named_operators([...new Set(ids.map(Number))].filter(Number.isSafeInteger));
  const passed_over = await CHANGES[name](operators, value);
  // Comparing by identity works because route returns the very objects it was given.
  const changed = operators.filter((one) => !passed_over.some(({ operator }) => operator === one));
  const skipped = passed_over.map(({ operator, why }) => `${operator.operator_name} (${why})`);
  const done = changed.length;
  await admin_log(admin, 'operators_bulk', CHANGE_TITLES[name], {
    ...(await change_in_words(name, changed, value)),
    done,
    skipped,
    operators: changed.map(({ id }) => id),
  });
  return out(true, 'Updated.', { done, skipped });
}
