import type { Connection } from 'mariadb';
import { insertion } from '../database/insertion.ts';
import { local_config } from '../frame/config.ts';
import { is_record, read_json, text_in, write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';

/** Tables that no screen writes: the configuration holds their rows, by their numbers. */
const TABLES = {
  services: { table: 'api', key: 'api_id', columns: 'api_url username api_key password' },
  text_gateways: {
    table: 'sms_apis',
    key: 'id',
    columns: 'status api_type method url query_string api_headers type status_key success_value',
  },
};

/** Writes what the configuration says about outside services, text and payment gateways, mail and push. */
export async function write_configured_rows(connection: Connection): Promise<void> {
  const config = local_config();
  for (const [setting, { table, key, columns }] of Object.entries(TABLES))
    for (const [number, row] of entries(config[setting])) {
      if (!is_record(row)) continue;
      const given = columns.split(' ').filter((column) => typeof row[column] === 'string');
      if (given.length === 0) continue;
      const values = Object.fromEntries(given.map((column) => [column, String(row[column])]));
      const [sql, bound] = insertion(table, { [key]: Number(number), ...values });
      const updates = given.map((column) => `${column} = VALUES(${column})`);
      await connection.query(`${sql} ON DUPLICATE KEY UPDATE ${updates.join(', ')}`, bound);
    }
  for (const [name, id] of entries(config.text_templates))
    await connection.query('UPDATE sms_templates SET dlt_template_id = ? WHERE template_name = ?', [
      id,
      name,
    ]);
  if (is_record(config.mail))
    await connection.query('UPDATE settings SET smtp = ? WHERE id = 1', [write_json(config.mail)]);
  if (is_record(config.push))
    await connection.query('UPDATE notification_api SET appid = ?, apikey = ? ORDER BY id LIMIT 1', [
      text_in(config.push, 'appid'),
      text_in(config.push, 'apikey'),
    ]);
  if (is_record(config.payment_gateways)) await merge_gateways(connection, config.payment_gateways);
}

/** The console turns these, and a restart must not turn them back. */
const SWITCH = /_active$|^mobile_add_gateway$/;

async function merge_gateways(connection: Connection, configured: Record<string, unknown>): Promise<void> {
  for (;;) {
    const [row] = await connection.query('SELECT gateway_api FROM settings WHERE id = 1');
    if (!row) return;
    const stored = row.gateway_api?.trim() ? read_json(row.gateway_api) : {};
    if (!is_record(stored))
      return log(
        'house',
        'gateway_api of the main site cannot be read, so payment_gateways was not written into it.',
      );
    const news = Object.entries(configured)
      .map(([key, value]) => [key, String(value)] as const)
      .filter(([key, value]) => (SWITCH.test(key) ? !Object.hasOwn(stored, key) : stored[key] !== value));
    if (news.length === 0) return;
    // Whoever changed the column meanwhile keeps his change: the next round starts from it.
    await connection.query('UPDATE settings SET gateway_api = ? WHERE id = 1 AND gateway_api <=> ?', [
      write_json({ ...stored, ...Object.fromEntries(news) }),
      row.gateway_api,
    ]);
  }
}

const entries = (setting: unknown) => (is_record(setting) ? Object.entries(setting) : []);
