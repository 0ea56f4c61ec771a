/*
 * Carries settings from the configuration into database rows that the main site may also change.
 * Each write follows one path: read the row, ask is_ours whether it may be replaced, write, and
 * remember what now stands there for the next comparison. Payment gateways share a single JSON
 * column, so they are merged into it by gateway instead of being written row by row.
 */
import type { Connection } from 'mariadb';
import { insertion } from '../database/insertion.ts';
import { local_config } from '../frame/config.ts';
import { is_record, read_json, text_in, write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { is_ours, type Place, remember, type Texts } from './their-rows.ts';

/** Tables that no screen writes: the configuration holds their rows, by their numbers. */
const TABLES = {
  services: { table: 'api', key: 'api_id', columns: 'api_url username api_key password' },
  text_gateways: {
    table: 'sms_apis',
    key: 'id',
    columns: 'status api_type method url query_string api_headers type status_key success_value',
    filled: ['url'],
    advice: 'Change it over there, or give ours in local.json a number that is free.',
  },
};

/** Writes what the configuration says about outside services, text and payment gateways, mail and push. */
export async function write_configured_rows(connection: Connection): Promise<void> {
  const config = local_config();
  for (const [setting, { table, key, columns, ...rest }] of Object.entries(TABLES))
    for (const [number, row] of entries(config[setting])) {
      const all = columns.split(' ');
      const given = is_record(row) ? texts(row, all) : {};
      // An entry without a usable text writes nothing, so it cannot create an empty row.
      if (Object.keys(given).length === 0) continue;
      const [sql, values] = insertion(table, { [key]: Number(number), ...given });
      // Only the given columns are updated. An entry with just api_url gives `api_url =
      // VALUES(api_url)`, and the username and password of an existing row stay.
      const updates = Object.keys(given).map((column) => `${column} = VALUES(${column})`);
      await write(connection, { name: `${setting}.${number}`, given, ...rest }, [
        `SELECT ${all.join(', ')} FROM ${table} WHERE ${key} = ${Number(number)}`,
        `${sql} ON DUPLICATE KEY UPDATE ${updates.join(', ')}`,
        values,
      ]);
    }
  // The column is read under the name `id`, so that the row has the same shape as `given`.
  for (const [name, id] of entries(config.text_templates))
    await write(connection, { name: `text_templates.${name}`, given: { id: String(id) } }, [
      'SELECT dlt_template_id AS id FROM sms_templates WHERE template_name = ?',
      'UPDATE sms_templates SET dlt_template_id = ? WHERE template_name = ?',
      [String(id), name],
      [name],
    ]);
  if (is_record(config.mail)) {
    const smtp = write_json(config.mail);
    await write(connection, { name: 'mail', given: { smtp } }, [
      'SELECT smtp FROM settings WHERE id = 1',
      'UPDATE settings SET smtp = ? WHERE id = 1',
      [smtp],
    ]);
  }
  if (is_record(config.push)) {
    const given = { appid: text_in(config.push, 'appid'), apikey: text_in(config.push, 'apikey') };
    // Both statements take the lowest id, so the row that is compared is the row that is written.
    await write(connection, { name: 'push', given }, [
      'SELECT appid, apikey FROM notification_api ORDER BY id LIMIT 1',
      'UPDATE notification_api SET appid = ?, apikey = ? ORDER BY id LIMIT 1',
      Object.values(given),
    ]);
  }
  if (is_record(config.payment_gateways)) await merge_gateways(connection, config.payment_gateways);
}

/**
 * A setting that is missing or is no record gives no entries, and its loop does nothing.
 */
const entries = (setting: unknown) => (is_record(setting) ? Object.entries(setting) : []);

/**
 * Only strings are taken: a status of "1" is kept, a bare 1 is left out.
 */
const texts = (row: Record<string, unknown>, columns: string[]): Texts =>
  Object.fromEntries(
    columns.flatMap((column) => (typeof row[column] === 'string' ? [[column, row[column]]] : [])),
  );

/**
 * `values` fill the placeholders of the write, `which` those of the read, which runs once before
 * and once after it.
 */
type Ways = [read: string, write: string, values: unknown[], which?: unknown[]];

async function write(
  connection: Connection,
  place: Place,
  [read, change, values, which]: Ways,
): Promise<void> {
  const [present] = await connection.query<Texts[]>(read, which);
  if (!(await is_ours(connection, place, present))) return;
  await connection.query(change, values);
  // What is remembered is read back and not taken from `given`, because a column may store a value
  // in another form than it was sent.
  const [written] = await connection.query<Texts[]>(read, which);
  await remember(connection, place, written);
}

/** The console turns these, and a restart must not turn them back. */
const SWITCH = /_active$|^mobile_add_gateway$/;

/** The keys of one gateway begin with its name. */
const gateway_of = (key: string): string => key.replace(/_.*/, '');

/**
 * The switches are left out, so that turning one in the console does not look like a change of the
 * keys. From razorpay_key and razorpay_active only the first remains.
 */
function keys_of(gateway: string, from: Record<string, unknown>): Texts {
  const own = Object.entries(from).filter(([key]) => gateway_of(key) === gateway && !SWITCH.test(key));
  return Object.fromEntries(own.map(([key, value]) => [key, String(value)]));
}

async function merge_gateways(connection: Connection, configured: Record<string, unknown>): Promise<void> {
  // Each round reads the column afresh and judges every gateway again, until the write succeeds or
  // there is nothing to write.
  for (;;) {
    const [row] = await connection.query('SELECT gateway_api FROM settings WHERE id = 1');
    if (!row) return;
    // An empty column starts as an empty record; one that cannot be read is left untouched.
    const stored = row.gateway_api?.trim() ? read_json(row.gateway_api) : {};
    if (!is_record(stored))
      return log(
        'house',
        'gateway_api of the main site cannot be read, so payment_gateways was not written into it.',
      );
    const merged = { ...stored };
    const written: Array<[Place, Texts]> = [];
    for (const gateway of new Set(Object.keys(configured).map(gateway_of))) {
      const place = { name: `payment_gateways.${gateway}`, given: keys_of(gateway, configured) };
      // A gateway that is not ours is skipped alone; the others are still merged.
      if (!(await is_ours(connection, place, keys_of(gateway, stored)))) continue;
      // A switch is written only while the column does not have it yet; after that the stored
      // position stands.
      for (const [key, value] of Object.entries(configured))
        if (gateway_of(key) === gateway && !(SWITCH.test(key) && Object.hasOwn(stored, key)))
          merged[key] = String(value);
      // Taken from `merged`, so keys that only the column holds are remembered as well.
      written.push([place, keys_of(gateway, merged)]);
    }
    if (Object.keys(merged).some((key) => merged[key] !== stored[key])) {
      // The write succeeds only if the column still holds what was read. `<=>` also matches NULL,
      // which a plain `=` would never do.
      const { affectedRows } = await connection.query(
        'UPDATE settings SET gateway_api = ? WHERE id = 1 AND gateway_api <=> ?',
        [write_json(merged), row.gateway_api],
      );
      // Whoever changed the column meanwhile keeps his change: the next round starts from it.
      if (affectedRows === 0) continue;
    }
    // Remembered only after the write, so a lost round leaves no trace. It also happens when
    // nothing had to be changed.
    for (const [place, texts] of written) await remember(connection, place, texts);
    return;
  }
}
