import { execute, exists } from '../database/sql.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { plan_columns } from './plans.ts';

/**
 * Gives an operator's rate a column in the plans, or shares the one of another operator. Never call it in a
 * transaction: a change of the table would commit what is open.
 */
export async function add_plan_column(name: string): Promise<string> {
  if (!/^[A-Za-z]\w{1,62}$/.test(name) || /^(id|name|user_id|status)$/i.test(name))
    throw bad_input('The plan name takes letters, digits and "_", and begins with a letter.');
  const known = (await plan_columns()).get(name.toLowerCase());
  if (!known) {
    // Everybody who asks for a price waits behind this, so it gives up soon.
    await execute(
      `ALTER TABLE plans WAIT 5 ADD COLUMN IF NOT EXISTS \`${name}\` DECIMAL(10,4) NULL DEFAULT 0`,
    );
    return name;
  }
  const shared = await exists('operator_code WHERE plan_operator_name = ? OR small_plan_operator_name = ?', [
    known,
    known,
  ]);
  if (!shared) throw new ApiException(`The plan name ${known} belongs to another service.`, 'DUPLICATE');
  return known;
}
