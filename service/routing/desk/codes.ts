/*
 * Shows and saves the codes under which one provider knows the operators. Both actions take the
 * provider from the request and read its rows through codes_of; saving lays the typed map over
 * those rows, writes them in one transaction and then logs the codes before and after.
 */
import type { ProviderCode } from '../../../contract/routing-desk.ts';
import { atomic, execute, fetch_all, together } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { param_map } from '../../frame/input.ts';
import type { Provider } from '../providers.ts';
import { named_provider } from './providers.ts';

const codes_of = ({ api_id }: Provider) =>
  fetch_all<ProviderCode>(
    `SELECT api_operator_id, operator_name, operator_type, COALESCE(operator_id, '') AS operator_id
     FROM api_operator WHERE api_id = ? ORDER BY operator_name, operator_type`,
    [api_id],
  );

/** What a provider calls each of our operators. */
export const api_operators = async () => out(true, 'Successfully', await codes_of(await named_provider()));

const LONGEST_CODE = 100;

/**
 * Throws while the changes are still being collected, so one code that is too long leaves all of
 * them unsaved.
 */
function checked(code = ''): string {
  const text = code.trim();
  if (text.length > LONGEST_CODE) throw bad_input(`A code has at most ${LONGEST_CODE} characters.`);
  return text;
}

export async function api_operator_save() {
  const [admin, provider] = [await acting(), await named_provider()];
  const typed = param_map('map');
  // Starting from the provider's own rows ignores typed ids that belong to another provider. A row
  // that was not sent stays as it is, while an empty field clears its code.
  const changes = (await codes_of(provider))
    .filter(({ api_operator_id }) => typed.has(String(api_operator_id)))
    .map((row) => ({ ...row, code: checked(typed.get(String(row.api_operator_id))) }));
  const write = 'UPDATE api_operator SET operator_id = ? WHERE api_operator_id = ?';
  await atomic(() =>
    together(changes.map(({ code, api_operator_id }) => execute(write, [code, api_operator_id]))),
  );
  // `operator_id` still holds the code as read before the update; the new one stands beside it as
  // `code`.
  await admin_log(admin, 'api_operator_save', `${provider.api_id} ${provider.api_name}`, {
    from: Object.fromEntries(changes.map(({ operator_name, operator_id }) => [operator_name, operator_id])),
    to: Object.fromEntries(changes.map(({ operator_name, code }) => [operator_name, code])),
  });
  return out(true, 'Codes saved.');
}
