/*
 * Reads and saves a site's texts and amounts together with the gateway switches. The first are
 * columns of the site's own row, while the switches sit inside one JSON text in row 1, beside the
 * payment keys. A save checks both maps first, then writes them and the log entry in one
 * transaction.
 */
import {
  GATEWAY_CODES,
  GATEWAY_SWITCHES,
  SITE_AMOUNTS,
  type SiteSettings,
  type Texts,
} from '../../../contract/sites.ts';
import { atomic, fetch_value } from '../../database/sql.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, found, out } from '../../frame/answer.ts';
import { is_record, read_json, text_in, write_json } from '../../frame/json.ts';
import { gateway, site } from '../../frame/site.ts';
import { ALL_METHODS, has_keys } from '../../wallet/top-ups/methods.ts';
import {
  amount,
  checked_map,
  DETAILS,
  each_as,
  one_of,
  read_columns,
  write_columns,
} from './site-columns.ts';

const COLUMNS = { ...DETAILS, ...each_as(amount, SITE_AMOUNTS) };

const FLAGS = {
  ...each_as(one_of(['Active', 'Inactive']), GATEWAY_SWITCHES),
  mobile_add_gateway: one_of([...GATEWAY_CODES, '']),
};

/**
 * Names the switches whose payment method lacks its keys. A check that fails counts as having
 * them, so it raises no false alarm.
 */
async function keyless(): Promise<string[]> {
  // Only switches that belong to a method count: 'payu_active' needs a method with the id 'payu'.
  const switches = GATEWAY_SWITCHES.filter((flag) => ALL_METHODS.some(({ id }) => flag === `${id}_active`));
  const ready = switches.map((flag) => has_keys(flag.replace('_active', '')).catch(() => true));
  const has = await Promise.all(ready);
  return switches.filter((_, at) => !has[at]);
}

export async function settings_get() {
  const stored = await gateway();
  return found({
    keyless: await keyless(),
    site: await read_columns((await site()).id, Object.keys(COLUMNS)),
    flags: Object.fromEntries(Object.keys(FLAGS).map((flag) => [flag, text_in(stored, flag)])),
  } satisfies SiteSettings);
}

/** The flags share their column with every payment key, so a text that cannot be read is never written over. */
async function merge_flags(flags: Texts): Promise<void> {
  // The lock lasts until the transaction ends, so this must run inside `atomic`.
  const text = await fetch_value<string | null>('SELECT gateway_api FROM settings WHERE id = 1 FOR UPDATE');
  const stored = text?.trim() ? read_json(text) : {};
  if (!is_record(stored))
    throw new ApiException('The stored gateway settings cannot be read. Nothing was saved.', 'CONFIG');
  // Later members win: the flags replace their old values and the rest stays.
  await write_columns(1, { gateway_api: write_json({ ...stored, ...flags }) });
}

export async function settings_save() {
  const [admin, here] = [await confirmed(), await site()];
  const [columns, flags] = [checked_map('site', COLUMNS), checked_map('flags', FLAGS)];
  const changes = { ...columns, ...flags };
  if (Object.keys(changes).length === 0) return out(true, 'Nothing was changed.');
  await atomic(async () => {
    if (Object.keys(flags).length > 0) await merge_flags(flags);
    await write_columns(here.id, columns);
    // If this entry fails, the changes are rolled back with it.
    await admin_log(admin, 'settings_save', here.weburl, changes);
  });
  return out(true, 'Settings saved.');
}
