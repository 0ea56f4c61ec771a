/*
 * Adds an operator to the catalogue and to the code list of each provider. The input and the name
 * are checked first, then the plan column is made where the type has its own rate, and last both
 * inserts run in one transaction under a named lock.
 */
import { CATALOGUE_OPERATORS } from '../../../contract/bills.ts';
import { has_own_rate, OPERATOR_TYPES, plan_name_of } from '../../../contract/routing-desk.ts';
import { with_lock } from '../../database/locks.ts';
import { atomic, execute, exists } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { add_plan_column } from '../../money/add-plan-column.ts';

const name_taken = () => {
  throw new ApiException('There is an operator of this name and type.', 'DUPLICATE');
};

/** A new operator is on, without a provider, and every provider lists it without a code. */
export async function operator_add() {
  const admin = await acting();
  const [name, type] = [param('operator_name'), param('operator_type')];
  if (!name || name.length > 60) throw bad_input('Write a name of at most 60 characters.');
  // `in` would also accept inherited names such as "constructor".
  if (!Object.hasOwn(OPERATOR_TYPES, type)) throw bad_input('Choose a type.');
  const is_taken = () => exists('operator_code WHERE operator_name = ? AND operator_type = ?', [name, type]);
  // Asked before add_plan_column, so that a name already taken adds no column.
  if (await is_taken()) name_taken();

  // Without its column in the plans the operator would be sold at face value and earn nobody anything.
  const plan_name = has_own_rate(type)
    ? await add_plan_column(param('plan_operator_name') || plan_name_of(name))
    : '';
  const add = () =>
    atomic(async () => {
      // Asked again under the lock, since two requests may both have passed the first check.
      if (await is_taken()) name_taken();
      // The next id is the highest below CATALOGUE_OPERATORS plus one. The cast makes it a
      // comparison of numbers: after 9 and 10 comes 11, whereas as text "9" would be the highest
      // and 10 would be given twice.
      await execute(
        `INSERT INTO operator_code (operator_id, operator_name, operator_type, plan_operator_name, is_active)
         SELECT MAX(CAST(operator_id AS UNSIGNED)) + 1, ?, ?, ?, '1' FROM operator_code
         WHERE CAST(operator_id AS UNSIGNED) < ${CATALOGUE_OPERATORS}`,
        [name, type, plan_name],
      );
      // Providers that already have a row for this name and type are passed over, so they keep
      // their code and get no second row.
      await execute(
        `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type)
         SELECT api_id, api_name, ?, ? FROM apis a WHERE NOT EXISTS (
           SELECT 1 FROM api_operator c WHERE c.api_id = a.api_id AND c.operator_name = ? AND c.operator_type = ?
         )`,
        [name, type, name, type],
      );
    });
  await with_lock('kavro_add_operator', 5, add, name_taken);
  await admin_log(admin, 'operator_add', name, { type, plan_name });
  return out(true, 'Operator added.');
}
