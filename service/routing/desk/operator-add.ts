import { CATALOGUE_OPERATORS } from '../../../contract/bills.ts';
import { has_own_rate, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';
import { is_duplicate } from '../../database/connection.ts';
import { atomic, execute, exists } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { add_plan_column } from '../../money/add-plan-column.ts';

const name_taken = () => new ApiException('There is an operator of this name and type.', 'DUPLICATE');

/** A new operator is on, without a provider, and every provider lists it without a code. */
export async function operator_add() {
  const admin = await acting();
  const [name, type] = [param('operator_name'), param('operator_type')];
  if (!name || name.length > 60) throw bad_input('Write a name of at most 60 characters.');
  if (!Object.hasOwn(OPERATOR_TYPES, type)) throw bad_input('Choose a type.');
  if (await exists('operator_code WHERE operator_name = ? AND operator_type = ?', [name, type]))
    throw name_taken();

  // Without its column in the plans the operator would be sold at face value and earn nobody anything.
  const plan_name = has_own_rate(type) ? await add_plan_column(param('plan_operator_name')) : '';
  try {
    await atomic(async () => {
      await execute(
        `INSERT INTO operator_code (operator_id, operator_name, operator_type, plan_operator_name)
         SELECT MAX(CAST(operator_id AS UNSIGNED)) + 1, ?, ?, ? FROM operator_code
         WHERE CAST(operator_id AS UNSIGNED) < ${CATALOGUE_OPERATORS}`,
        [name, type, plan_name],
      );
      await execute(
        `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type)
         SELECT api_id, api_name, ?, ? FROM apis
         ON DUPLICATE KEY UPDATE api_operator.api_name = api_operator.api_name`,
        [name, type],
      );
    });
  } catch (error) {
    if (is_duplicate(error)) throw name_taken();
    throw error;
  }
  await admin_log(admin, 'operator_add', name, { type, plan_name });
  return out(true, 'Operator added.');
}
