/*
 * Shows and saves the codes that one provider uses for the operators, the provider being named by
 * the request. Saving takes a map from row to code, checks every length first, then writes all
 * codes in one transaction and logs them.
 */
import type { ProviderCode } from '../../contract/routing-desk.ts';
import { atomic, execute, fetch_all, together } from '../database/sql.ts';
import { acting } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, out } from '../frame/answer.ts';
import { input } from '../frame/input.ts';
import { is_record } from '../frame/json.ts';
import { named_provider } from './admin-providers.ts';

/** What a provider calls each of our operators. */
export async function api_operators() {
  const { api_id } = await named_provider();
  const codes = await fetch_all<ProviderCode>(
    `SELECT api_operator_id, operator_name, operator_type, COALESCE(operator_id, '') AS operator_id
     FROM api_operator WHERE api_id = ? ORDER BY operator_name, operator_type`,
    [api_id],
  );
  return out(true, 'Successfully', codes);
}

const LONGEST_CODE = 100;

export async function api_operator_save() {
  const [admin, { api_id, api_name }] = [await acting(), await named_provider()];
  const { map } = input();
  // A missing or malformed map counts as no codes at all. An empty code is allowed and clears the
  // stored one.
  const codes = Object.entries(is_record(map) ? map : {}).map(([row, code]): [string, string] => [
    row,
    String(code).trim(),
  ]);
  if (codes.some(([, code]) => code.length > LONGEST_CODE))
    throw bad_input(`A code has at most ${LONGEST_CODE} characters.`);
  // Asking for the provider as well means that a row number belonging to another provider matches
  // nothing and stays unchanged.
  const write = 'UPDATE api_operator SET operator_id = ? WHERE api_operator_id = ? AND api_id = ?';
  await atomic(() => together(codes.map(([row, code]) => execute(write, [code, row, api_id]))));
  await admin_log(admin, 'api_operator_save', `${api_id} ${api_name}`, { codes: Object.fromEntries(codes) });
  return out(true, 'Codes saved.');
}
