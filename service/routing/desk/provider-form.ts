/*
 * Reads, changes and adds rows of the apis table through a form whose columns are fixed in
 * WRITTEN. The form shows the stored values, but of a secret only whether it is set. Saving takes
 * any part of the columns, passes each through checked and updates just those. Since checked
 * refuses every name outside WRITTEN, the names that come through it can be put into the SQL text.
 * Adding a provider puts its name and type through the same checks first.
 */
import { PROVIDER_TYPES, type ProviderForm } from '../../../contract/routing-desk.ts';
import { execute, type Row } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { input, param } from '../../frame/input.ts';
import { is_record, read_json } from '../../frame/json.ts';
import { HRC_NAME, hrc_row_is } from '../hubble/recharge.ts';
import { MOBIKWIK, mk_is } from '../mobikwik/settings.ts';
import { add_provider } from '../new-provider.ts';
import { type Provider, SENDS_NOWHERE } from '../providers.ts';
import { named_provider } from './providers.ts';

/**
 * These go out as empty text, so empty text coming back has to mean unchanged; a secret can be
 * replaced through this form but not emptied.
 */
const SECRETS = ['api_key', 'api_password'];

/** Under another name such a row would be spoken to by its templates, which it does not have. */
const known_by_name = (provider: Provider): boolean =>
  SENDS_NOWHERE.includes(provider.api_name) || mk_is(provider) || hrc_row_is(provider);

const locked = (provider: Provider): string[] =>
  known_by_name(provider) ? ['api_id', 'api_name'] : ['api_id'];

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
 * This has to stay a function declaration: WRITTEN calls it further up while the module loads, and
 * a const would not be set by then. Splitting at any white space lets the lists run over several
 * lines, but a space at either end would add an empty name.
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
 * Matches headers and payload alone or after an underscore, so status_payload and dispute_headers
 * count as templates too.
 */
const TEMPLATES = /(^|_)(headers|payload)$/;

function checked(name: string, value: unknown): string {
  const most = WRITTEN.get(name);
  if (most === undefined || typeof value !== 'string') throw bad_input(`${name} cannot be changed here.`);
  const text = value.trim();
  // The length is taken after trimming, and a text of exactly the longest length passes.
  if (text.length > most) throw bad_input(`${name}: at most ${most} characters.`);
  if (name === 'api_name' && !text) throw bad_input('Write a name.');
  if (name === 'api_name' && SENDS_NOWHERE.includes(text))
    throw bad_input(`${text} is the name of a provider that sends nothing.`);
  if (name === 'api_name' && mk_is({ api_name: text }))
    throw bad_input(`The name ${MOBIKWIK} is reserved. Create that provider under MobiKwik BBPS.`);
  if (name === 'api_name' && hrc_row_is({ api_name: text }))
    throw bad_input(`The name ${HRC_NAME} is reserved. Add that provider under "Hubble as a recharge API".`);
  // Empty text is no way around the list: status and balance_status take '0' or '1' and nothing
  // else.
  if (CHOICES[name] && !CHOICES[name].includes(text)) throw bad_input(`${name}: choose one of the list.`);
  // A template that cannot be read would be sent as nothing, and every order refused.
  if (TEMPLATES.test(name) && text && !is_record(read_json(text)))
    throw bad_input(`${name} must be a JSON object.`);
  return text;
}

export async function api_get() {
  const provider = await named_provider();
  const row: Row = provider;
  const form: ProviderForm = {
    api: Object.fromEntries(
      ['api_id', ...WRITTEN.keys()].map((name) => [name, SECRETS.includes(name) ? '' : row[name]!]),
    ),
    secret_set: Object.fromEntries(SECRETS.map((name) => [name, Boolean(row[name])])),
    locked: locked(provider),
  };
  return out(true, 'Successfully', form);
}

/** Writes what was changed. A secret that comes back empty stays as it is. */
export async function api_save() {
  const [admin, provider] = [await acting(), await named_provider()];
  const { api_id, api_name } = provider;
  const { values } = input();
  // Values that are not an object count as no change at all, and the answer is still 'Saved.' One
  // refused value throws before the UPDATE, so a form is written whole or not at all.
  const changes = Object.entries(is_record(values) ? values : {})
    .map(([name, value]) => [name, checked(name, value)] as const)
    .filter(([name, text]) => text || !SECRETS.includes(name));
  const names = changes.map(([name]) => name);
  // Of the locked names only api_name can get this far, since checked already refuses api_id. Its
  // presence is enough for a refusal, so the screen must leave it out even when it did not change.
  if (names.some((name) => locked(provider).includes(name)))
    throw bad_input(`${api_name} is known by its name, which stays.`);
  // Without a column the statement would have an empty SET, which is a syntax error.
  if (changes.length > 0) {
    await execute(`UPDATE apis SET ${names.map((name) => `${name} = ?`).join(', ')} WHERE api_id = ?`, [
      ...changes.map(([, text]) => text),
      api_id,
    ]);
    // Only the names of the columns are logged, which keeps the values, secrets among them, out of
    // the log. The title carries the name from before the change.
    await admin_log(admin, 'api_save', `${api_id} ${api_name}`, { columns: names });
  }
  return out(true, 'Saved.');
}

export async function api_add() {
  const admin = await acting();
  const [name, type] = [checked('api_name', param('api_name')), checked('api_type', param('api_type'))];
  const api_id = await add_provider({ api_name: name, api_type: type });
  await admin_log(admin, 'api_add', `${api_id} ${name}`);
  return out(true, 'API added.', { api_id });
}
