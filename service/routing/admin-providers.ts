/*
 * Lets administrators list, read, change, add, switch and delete the providers that orders are
 * sent to. Apart from the list and the adding, each action first loads the provider named by the
 * request and stops if there is none. Text for a new or changed row passes one check of column,
 * length and form before it nears the database, and changes are logged once they are written.
 * Stored keys and passwords are not sent back; the form only says whether one is set.
 */
import { type DeskProvider, PROVIDER_TYPES, type ProviderForm } from '../../contract/routing-desk.ts';
import { atomic, execute, fetch_all, fetch_one, insert } from '../database/sql.ts';
import { acting } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../frame/answer.ts';
import { input, param, param_int } from '../frame/input.ts';
import { is_record, read_json } from '../frame/json.ts';
import { can_be_asked } from './adapters.ts';
import { callback_url_for } from './callback-address.ts';
import { api_definition, type Provider, SENDS_NOWHERE } from './providers.ts';

/** The provider that the request names. */
export async function named_provider(): Promise<Provider> {
  const provider = await api_definition(param_int('id'));
  // Callers can rely on getting a row, since a wrong id ends the request here.
  if (!provider) throw new ApiException('API not found.', 'NOT_FOUND', 404);
  return provider;
}

/** Every provider with its use and its load. */
export async function apis() {
  // Orders are counted per provider before they are joined. Joining the bare orders twice would
  // multiply the two counts with each other. A provider without orders has no row in these groups,
  // so its counts are filled with zero.
  const rows = await fetch_all<Provider & DeskProvider>(
    `SELECT a.*, COALESCE(month.orders, 0) AS orders_30d, COALESCE(month.success, 0) AS success_30d,
       COALESCE(month.failed, 0) AS failed_30d, COALESCE(open.orders, 0) AS pending_now,
       (SELECT COUNT(*) FROM operator_code WHERE api_id = a.api_id) AS main_for,
       (SELECT COUNT(*) FROM operator_code WHERE backup_api_id = a.api_id) AS backup_for
     FROM apis a
     LEFT JOIN (
       SELECT api_id, COUNT(*) AS orders, SUM(status = 'success') AS success, SUM(status = 'failed') AS failed
       FROM recharges WHERE date > CURDATE() - INTERVAL 30 DAY GROUP BY api_id
     ) month ON month.api_id = a.api_id
     LEFT JOIN (
       SELECT api_id, COUNT(*) AS orders FROM recharges WHERE status = 'pending' GROUP BY api_id
     ) open ON open.api_id = a.api_id
     ORDER BY a.api_id`,
  );
  return out(true, 'Successfully', await Promise.all(rows.map(listed)));
}

/**
 * The fields are picked one by one because the row holds every column, keys and passwords
 * included. The two sums are made into numbers, as a database sum may arrive as text.
 */
const listed = async (row: Provider & DeskProvider): Promise<DeskProvider> => ({
  ...{ api_id: row.api_id, api_name: row.api_name, api_type: row.api_type, api_url: row.api_url },
  ...{ status: row.status, balance_status: row.balance_status, main_for: row.main_for },
  ...{ backup_for: row.backup_for, orders_30d: row.orders_30d, success_30d: Number(row.success_30d) },
  ...{ failed_30d: Number(row.failed_30d), pending_now: row.pending_now },
  callback_url: await callback_url_for(row),
  callback_verified: can_be_asked(row),
  callback_status_value: row.callback_status_value,
  callback_order_id_value: row.callback_order_id_value,
  callback_operator_id_value: row.callback_operator_id_value,
  callback_remark: row.callback_remark,
  callback_success_value: row.callback_success_value,
  callback_failed_value: row.callback_failed_value,
});

/**
 * These are blank in the form, so an empty one on saving means unchanged. It follows that a stored
 * secret can be replaced but not emptied through the form.
 */
const SECRETS = ['api_key', 'api_password'];

/**
 * Some kinds of provider are recognised by their name when an order is sent, so a new name would
 * change how such a row is served.
 */
const locked = ({ api_name }: Provider): string[] =>
  SENDS_NOWHERE.includes(api_name) ? ['api_id', 'api_name'] : ['api_id'];

/** The columns that an administrator writes, with the longest text that each takes. */
const WRITTEN = new Map([
  ['api_name', 60],
  ...columns(20, 'api_type'),
  ...columns(1, 'status balance_status'),
  ...columns(10, 'api_method api_format status_method dispute_method callback_api_method'),
  ...columns(
    100,
    `status_value operator_id_value apiref_id_value remark_value dispute_status_key callback_status_value
     callback_order_id_value callback_operator_id_value callback_remark`,
  ),
  ...columns(
    255,
    `api_username success_value failed_value dispute_success_values callback_success_value callback_failed_value`,
  ),
  ...columns(
    16_000,
    `api_url headers payload api_key api_password status_check_url status_headers status_payload dispute_url
     dispute_headers dispute_payload balance_check_url`,
  ),
]);

/**
 * This has to stay a function declaration: the map above calls it while the module loads, which
 * works only because declarations are hoisted. It splits at any white space, so a list may run
 * over several lines, but a blank at either end would add an empty name.
 */
function columns(most: number, names: string): Array<[string, number]> {
  return names.split(/\s+/).map((name) => [name, most]);
}

const CHOICES: Record<string, readonly string[]> = {
  api_type: PROVIDER_TYPES,
  status: ['0', '1'],
  balance_status: ['0', '1'],
};

/**
 * Matches headers and payload, alone or after an underscore, as in status_headers and
 * dispute_payload.
 */
const TEMPLATES = /(^|_)(headers|payload)$/;

/**
 * The map of columns is also the list of what may be written. Saving puts the names straight into
 * its SQL, so this look-up is what keeps other names out of the statement.
 */
function checked(name: string, value: unknown): string {
  const most = WRITTEN.get(name);
  if (most === undefined || typeof value !== 'string') throw bad_input(`${name} cannot be changed here.`);
  const text = value.trim();
  if (text.length > most) throw bad_input(`${name}: at most ${most} characters.`);
  if (name === 'api_name' && !text) throw bad_input('Write a name.');
  // Such a name decides how a row is treated, so no other row may take it.
  if (name === 'api_name' && SENDS_NOWHERE.includes(text))
    throw bad_input(`${text} is the name of a provider that sends nothing.`);
  // An empty text is not among the switch values, so a switch must be sent as 0 or 1.
  if (CHOICES[name] && !CHOICES[name].includes(text)) throw bad_input(`${name}: choose one of the list.`);
  // A template that cannot be read would be sent as nothing, and every order refused.
  if (TEMPLATES.test(name) && text && !is_record(read_json(text)))
    throw bad_input(`${name} must be a JSON object.`);
  return text;
}

export async function api_get() {
  const provider = await named_provider();
  const form: ProviderForm = {
    api: Object.fromEntries(
      ['api_id', ...WRITTEN.keys()].map((name) => [name, SECRETS.includes(name) ? '' : provider[name]!]),
    ),
    secret_set: Object.fromEntries(SECRETS.map((name) => [name, Boolean(provider[name])])),
    locked: locked(provider),
  };
  return out(true, 'Successfully', form);
}

/** Writes what was changed. A secret that comes back empty stays as it is. */
export async function api_save() {
  const [admin, provider] = [await acting(), await named_provider()];
  const { api_id, api_name } = provider;
  const { values } = input();
  // Every value is checked before the empty secrets are dropped, and one bad value refuses the
  // whole request before anything is written.
  const changes = Object.entries(is_record(values) ? values : {})
    .map(([name, value]) => [name, checked(name, value)] as const)
    .filter(([name, text]) => text || !SECRETS.includes(name));
  const names = changes.map(([name]) => name);
  // An api_id does not get this far, as it is not a writable column; what is caught here is a new
  // name for a row that must keep its own.
  if (names.some((name) => locked(provider).includes(name)))
    throw bad_input(`${api_name} is known by its name, which stays.`);
  // Without changes the statement would have nothing to set, so it is skipped and the answer is
  // still a success.
  if (changes.length > 0) {
    await execute(`UPDATE apis SET ${names.map((name) => `${name} = ?`).join(', ')} WHERE api_id = ?`, [
      ...changes.map(([, text]) => text),
      api_id,
    ]);
    // Only the names of the columns are logged, so no key or password ends up there.
    await admin_log(admin, 'api_save', `${api_id} ${api_name}`, { columns: names });
  }
  return out(true, 'Saved.');
}

/** A new provider is off, and lists every operator without a code. */
export async function api_add() {
  const admin = await acting();
  const [name, type] = [checked('api_name', param('api_name')), checked('api_type', param('api_type'))];
  // The provider and its operator rows are made together or not at all. Saving codes only updates
  // existing rows, so a provider without them could never be given a code.
  const api_id = await atomic(async () => {
    const id = await insert('INSERT INTO apis (api_name, api_type) VALUES (?, ?)', [name, type]);
    await execute(
      `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type)
       SELECT ?, ?, operator_name, operator_type FROM operator_code`,
      [id, name],
    );
    return id;
  });
  await admin_log(admin, 'api_add', `${api_id} ${name}`);
  return out(true, 'API added.', { api_id });
}

export async function api_toggle() {
  const [admin, { api_id, api_name }] = [await acting(), await named_provider()];
  // The name comes out of the fixed pair, so the text pasted into the SQL below is one of these
  // two.
  const field = ['status', 'balance_status'].find((name) => name === param('field'));
  if (!field) throw bad_input('Choose a switch.');
  // The database flips the value itself, so the switch turns from what is stored at that moment.
  // Whatever is not 1 becomes 1.
  await execute(`UPDATE apis SET ${field} = IF(${field} = '1', '0', '1') WHERE api_id = ?`, [api_id]);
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
  // The codes are removed before the use is counted, and a refusal thrown afterwards undoes that
  // removal with the rest of the transaction.
  await atomic(async () => {
    // Whoever routes an operator here meanwhile needs its code, and waits for us.
    await execute('DELETE FROM api_operator WHERE api_id = ?', [api_id]);
    // An operator counts whether it has the provider as its main or as its backup one. Finished
    // orders do not stand in the way; only pending ones still need the provider.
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
  // Logged after the transaction, so a refused deletion leaves no entry.
  await admin_log(admin, 'api_delete', `${api_id} ${api_name}`);
  return out(true, 'API deleted.');
}
