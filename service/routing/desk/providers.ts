/*
 * Lists the providers with their use, flips their two switches and deletes those that nothing
 * needs any more. A request for one provider goes through named_provider, which yields its row or
 * ends with 404. The list reads whole rows, keys and passwords included, and listed decides which
 * fields leave the server. Deleting removes the codes, counts what still depends on the provider
 * and removes the row, all within one atomic block.
 */
import type { DeskProvider } from '../../../contract/routing-desk.ts';
import { key_from } from '../../database/forced-key.ts';
import { atomic, execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, param_int } from '../../frame/input.ts';
import { can_be_asked } from '../adapters.ts';
import { callback_url_for } from '../callback-address.ts';
import { mk_is } from '../mobikwik/settings.ts';
import { api_definition, type Provider, SENDS_NOWHERE } from '../providers.ts';
import { tzx_row_is } from '../tez/client.ts';

/** The provider that the request names. */
export async function named_provider(): Promise<Provider> {
  const provider = await api_definition(param_int('id'));
  if (!provider) throw new ApiException('API not found.', 'NOT_FOUND', 404);
  return provider;
}

/** Every provider with its use and its load. */
export async function apis() {
  // Both grouped subqueries give at most one row for each provider, so the joins do not multiply
  // anything. Pending orders are counted without a limit of days: one from forty days ago is in
  // pending_now but not in orders_30d.
  const rows = await fetch_all<Provider & DeskProvider>(
    `SELECT a.*, COALESCE(month.orders, 0) AS orders_30d, COALESCE(month.success, 0) AS success_30d,
       COALESCE(month.failed, 0) AS failed_30d, COALESCE(open.orders, 0) AS pending_now,
       (SELECT COUNT(*) FROM operator_code WHERE api_id = a.api_id) AS main_for,
       (SELECT COUNT(*) FROM operator_code WHERE backup_api_id = a.api_id) AS backup_for
     FROM apis a
     LEFT JOIN (
       SELECT api_id, COUNT(*) AS orders, SUM(status = 'success') AS success, SUM(status = 'failed') AS failed
       FROM recharges ${await key_from('recharges', 'date')}
       WHERE date > CURDATE() - INTERVAL 30 DAY GROUP BY api_id
     ) month ON month.api_id = a.api_id
     LEFT JOIN (
       SELECT api_id, COUNT(*) AS orders FROM recharges WHERE status = 'pending' GROUP BY api_id
     ) open ON open.api_id = a.api_id
     ORDER BY a.api_id`,
  );
  // Promise.all keeps the order of the query, though each row waits for its callback address; if
  // one of them fails, the whole list does.
  return out(true, 'Successfully', await Promise.all(rows.map(listed)));
}

/**
 * The fields are named one by one because the row also holds api_key and api_password. A new
 * column stays hidden until it is added here, and spreading the row instead would send the secrets
 * along.
 */
const listed = async (row: Provider & DeskProvider): Promise<DeskProvider> => ({
  api_id: row.api_id,
  api_name: row.api_name,
  api_type: row.api_type,
  api_url: row.api_url,
  status: row.status,
  balance_status: row.balance_status,
  main_for: row.main_for,
  backup_for: row.backup_for,
  orders_30d: row.orders_30d,
  success_30d: Number(row.success_30d),
  failed_30d: Number(row.failed_30d),
  pending_now: row.pending_now,
  tez: tzx_row_is(row),
  mk: mk_is(row),
  callback_url: await callback_url_for(row),
  callback_verified: can_be_asked(row),
  callback_status_value: row.callback_status_value,
  callback_order_id_value: row.callback_order_id_value,
  callback_operator_id_value: row.callback_operator_id_value,
  callback_remark: row.callback_remark,
  callback_success_value: row.callback_success_value,
  callback_failed_value: row.callback_failed_value,
});

/** The screen says what it wants the switch to be: of two who flip it at once, the second would undo the first. */
export async function api_toggle() {
  const [admin, { api_id, api_name }] = [await acting(), await named_provider()];
  // This yields one of the two literals or undefined. The name goes into the SQL text below, where
  // a placeholder cannot stand for a column.
  const field = ['status', 'balance_status'].find((name) => name === param('field'));
  if (!field) throw bad_input('Choose a switch.');
  // Anything but '0' or '1' becomes null, and COALESCE then falls through to the IF, which turns
  // the stored value over. With '1' the result is '1' however often it is sent.
  const wanted = ['0', '1'].find((value) => value === param('to')) ?? null;
  const flipped = `COALESCE(?, IF(${field} = '1', '0', '1'))`;
  await execute(`UPDATE apis SET ${field} = ${flipped} WHERE api_id = ?`, [wanted, api_id]);
  // A flip is worked out inside the database, so the value has to be read back before the log can
  // tell it.
  const now = await fetch_one(`SELECT ${field} FROM apis WHERE api_id = ?`, [api_id]);
  await admin_log(admin, 'api_toggle', `${api_id} ${api_name}`, { ...now });
  return out(true, 'Updated.');
}

/** Rows with a meaning of their own: bills, look-ups and orders by hand rely on them. */
const is_part_of_the_system = ({ api_id, api_name }: Provider) =>
  [6, 9, 51, 52].includes(api_id) || SENDS_NOWHERE.includes(api_name);

export async function api_delete() {
  const [admin, provider] = [await acting(), await named_provider()];
  const { api_id, api_name } = provider;
  if (is_part_of_the_system(provider))
    throw new ApiException(`${api_name} belongs to the system and cannot be deleted.`, 'NOT_ALLOWED');
  // The codes go before the check for use, so a refusal further down relies on atomic to bring
  // them back.
  await atomic(async () => {
    // Whoever routes an operator here meanwhile needs its code, and waits for us.
    await execute('DELETE FROM api_operator WHERE api_id = ?', [api_id]);
    // An operator counts once even if this provider is both its main and its backup. Of the orders
    // only pending ones hold the provider back; finished ones do not.
    const used = await fetch_one<{ operators: number; orders: number }>(
      `SELECT (SELECT COUNT(*) FROM operator_code WHERE api_id = ? OR backup_api_id = ?) AS operators,
         (SELECT COUNT(*) FROM recharges WHERE status = 'pending' AND api_id = ?) AS orders`,
      [api_id, api_id, api_id],
    );
    if (used?.operators || used?.orders)
      throw new ApiException(
        `${api_name} is still used by ${used.operators} operator(s) and ${used.orders} pending order(s).`,
        'NOT_ALLOWED',
      );
    await execute('DELETE FROM apis WHERE api_id = ?', [api_id]);
  });
  // Written after the block, so a refused deletion leaves no entry; the name comes from the row
  // read before it was deleted.
  await admin_log(admin, 'api_delete', `${api_id} ${api_name}`);
  return out(true, 'API deleted.');
}
