/*
 * Writes one of four settings to a set of operator_code rows at once. CHANGES maps the name of a
 * change to a function that checks the value, runs the UPDATE and returns the operators it passed
 * over; a refused value throws before anything is written. The two provider changes can pass over
 * an operator, while the others return an empty list. Callers must hand over at least one
 * operator, because an empty IN () is not valid SQL.
 */
import { AMOUNT_TYPES } from '../../../contract/routing-desk.ts';
import { execute, fetch_all, type Value } from '../../database/sql.ts';
import { bad_input } from '../../frame/answer.ts';
import type { Operator } from '../../money/operators.ts';
import { api_definition } from '../providers.ts';
import type { ChangeName } from './operator-words.ts';

/** An operator that a change left as it was. */
type Skipped = { operator: Operator; why: string };

/** There is always at least one operator. */
type Change = (operators: Operator[], value: string) => Promise<Skipped[]>;

/**
 * One placeholder for each row, so three ids give '?, ?, ?'; the ids must then be bound last, as
 * they come last in the statement.
 */
export const places = (rows: unknown[]) => rows.map(() => '?').join(', ');

const set = (operators: Operator[], assignment: string, values: Value[]): Promise<number> =>
  execute(`UPDATE operator_code SET ${assignment} WHERE id IN (${places(operators)})`, [
    ...values,
    ...operators.map(({ id }) => id),
  ]);

const switch_on: Change = async (operators, value) => {
  if (value !== '0' && value !== '1') throw bad_input('Choose on or off.');
  await set(operators, 'is_active = ?', [value]);
  return [];
};

const set_amount_type: Change = async (operators, value) => {
  if (value && !Object.hasOwn(AMOUNT_TYPES, value)) throw bad_input('Choose a commission type.');
  await set(operators, 'amount_type = ?', [value]);
  return [];
};

/** Sends operators to a provider, each under the code that it has there; an operator without one stays where it is. */
const route =
  (place: 'api' | 'backup_api'): Change =>
  async (operators, value) => {
    const [api_column, code_column] = [`${place}_id`, `${place}_operator_id`];
    // Taking the provider away resets both columns together, so no code stays behind without its
    // provider.
    if (value === '' || value === '0') {
      await set(operators, `${api_column} = DEFAULT, ${code_column} = DEFAULT`, []);
      return [];
    }
    const provider = await api_definition(Number(value) || 0);
    if (!provider) throw bad_input('There is no such API.');
    const coded = await fetch_all<{ id: number; code: string | null }>(
      `SELECT o.id, TRIM(c.operator_id) AS code FROM operator_code o
       JOIN api_operator c ON c.operator_name = o.operator_name AND c.operator_type = o.operator_type
       WHERE c.api_id = ? AND o.id IN (${places(operators)})`,
      [provider.api_id, ...operators.map(({ id }) => id)],
    );
    const codes = new Map(coded.map(({ id, code }) => [id, code]));
    // With codes {1: '55', 2: ''} for operators 1, 2 and 3, only 1 is served; below, 2 is told as
    // 'no code' and 3 as 'not listed'.
    const served = operators.filter(({ id }) => codes.get(id));
    if (served.length > 0)
      await execute(
        `UPDATE operator_code o
         JOIN api_operator c ON c.operator_name = o.operator_name AND c.operator_type = o.operator_type
         SET o.${api_column} = c.api_id, o.${code_column} = c.api_operator_id
         WHERE c.api_id = ? AND TRIM(c.operator_id) <> '' AND o.id IN (${places(served)})`,
        [provider.api_id, ...served.map(({ id }) => id)],
      );
    return operators
      .filter(({ id }) => !codes.get(id))
      .map((operator) => ({ operator, why: codes.has(operator.id) ? 'no code' : 'not listed' }));
  };

/** Each writes a new value to all these operators, and tells which it had to pass over. */
export const CHANGES: Record<ChangeName, Change> = {
  active: switch_on,
  main_api: route('api'),
  backup_api: route('backup_api'),
  amount_type: set_amount_type,
};
