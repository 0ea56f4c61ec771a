// Makes Hubble a recharge provider, and sends Google Play to it or back.

import { update_of } from '../database/insertion.ts';
import { with_lock } from '../database/locks.ts';
import { atomic, execute, fetch_one, fetch_value } from '../database/sql.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { read_list, write_json } from '../frame/json.ts';
import { GOOGLE_PLAY_OPERATOR } from '../money/operators.ts';
import { SOLD_BY_HUBBLE } from '../routing/hubble/orders.ts';
import { HRC_NAME, hrc_api_id } from '../routing/hubble/recharge.ts';
import { hbl_base, hbl_get, hbl_put } from '../routing/hubble/store.ts';
import { add_provider } from '../routing/new-provider.ts';
import { api_definition, type Provider } from '../routing/providers.ts';

/** The shortest title that holds the name is the name itself, if a brand has it. */
export const hrc_google_play_id = async (): Promise<string> =>
  (await fetch_value<string>(
    `SELECT id FROM hubble_brands WHERE ${SOLD_BY_HUBBLE} AND title LIKE '%google play%'
     ORDER BY CHAR_LENGTH(title), id LIMIT 1`,
  )) ?? '';

const new_row = () => ({
  api_name: HRC_NAME,
  api_type: 'recharge',
  status: '0',
  balance_status: '1',
  api_url: hbl_base('live'),
  api_method: 'POST',
  api_format: 'JSON',
});

const SAME_OPERATOR = 'c.operator_name = o.operator_name AND c.operator_type = o.operator_type';

/** Safe to repeat: it adds what is missing, and changes no code that somebody typed. Gives the provider's id. */
export async function hrc_setup(): Promise<number> {
  const product = await hrc_google_play_id();
  const set_up = async () => {
    const api_id = (await hrc_api_id()) ?? (await add_provider(new_row()));
    // Operators that the row does not list yet.
    await execute(
      `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type, operator_id, is_active)
       SELECT ?, ?, o.operator_name, o.operator_type, '', '1' FROM operator_code o
       WHERE o.is_active = '1' AND NOT EXISTS (SELECT 1 FROM api_operator c WHERE c.api_id = ? AND ${SAME_OPERATOR})`,
      [api_id, HRC_NAME, api_id],
    );
    await execute(
      `UPDATE api_operator c JOIN operator_code o ON ${SAME_OPERATOR} SET c.operator_id = ?
       WHERE c.api_id = ? AND o.operator_id = ? AND COALESCE(TRIM(c.operator_id), '') = ''`,
      [product, api_id, GOOGLE_PLAY_OPERATOR],
    );
    return api_id;
  };
  return with_lock('kavro_add_provider', 10, set_up, () => {
    throw new ApiException('Somebody else is setting this up. Try again.', 'BUSY');
  });
}

export async function hubble_provider(): Promise<Provider> {
  const provider = await api_definition((await hrc_api_id()) ?? null);
  if (!provider) throw bad_input('Add Hubble to the API list first.');
  return provider;
}

/** A provider, and its row with the operator's code. */
type Route = [api_id: number | null, code_row: number | null];

/** The operator's own row has no room for a third provider. */
const FORMER_BACKUP = 'gp_former_backup';

async function present_routes(): Promise<{ main: Route; backup: Route }> {
  const row = await fetch_one<Record<'main' | 'main_code' | 'backup' | 'backup_code', number | null>>(
    `SELECT api_id AS main, api_operator_id AS main_code, backup_api_id AS backup, backup_api_operator_id AS backup_code
     FROM operator_code WHERE operator_id = ? FOR UPDATE`,
    [GOOGLE_PLAY_OPERATOR],
  );
  if (!row) throw bad_input('There is no Google Play operator.');
  return { main: [row.main, row.main_code], backup: [row.backup, row.backup_code] };
}

function set_routes([api_id, api_operator_id]: Route, [backup_api_id, backup_api_operator_id]: Route) {
  const routes = { api_id, api_operator_id, backup_api_id, backup_api_operator_id };
  return execute(...update_of('operator_code', GOOGLE_PLAY_OPERATOR, routes, 'operator_id'));
}

/** The main provider becomes the backup. */
export const route_to_hubble = ({ api_id, status }: Provider): Promise<void> =>
  atomic(async () => {
    if (status !== '1') throw bad_input('Switch Hubble on first.');
    const { main, backup } = await present_routes();
    if (main[0] === api_id) return;
    const code_row = await fetch_value<number>(
      `SELECT c.api_operator_id FROM api_operator c JOIN operator_code o ON ${SAME_OPERATOR}
       WHERE c.api_id = ? AND o.operator_id = ? AND TRIM(c.operator_id) <> ''`,
      [api_id, GOOGLE_PLAY_OPERATOR],
    );
    if (!code_row)
      throw bad_input('Hubble has no code for Google Play yet. Press Read brands, then Refresh codes.');
    await hbl_put(FORMER_BACKUP, write_json(backup));
    await set_routes([api_id, code_row], main);
  });

/** The backup becomes the main provider again, with the backup that it had if that is still there. */
export const route_back = ({ api_id }: Provider): Promise<void> =>
  atomic(async () => {
    const { main, backup } = await present_routes();
    if (main[0] !== api_id) return;
    if (!backup[0])
      throw bad_input('Google Play has no backup to go back to. Choose its API under Operators.');
    const [, code_row = null] = read_list<number | null>(await hbl_get(FORMER_BACKUP));
    const former = await fetch_value<number>(
      'SELECT api_id FROM api_operator WHERE api_operator_id = ? AND api_id <> ?',
      [code_row, backup[0]],
    );
    await set_routes(backup, former ? [former, code_row] : [null, null]);
  });
