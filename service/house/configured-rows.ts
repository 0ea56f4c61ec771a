import { createHash } from 'node:crypto';
import type { Connection } from 'mariadb';
import { insertion } from '../database/insertion.ts';
import { has_older_portal, local_config } from '../frame/config.ts';
import { is_record, read_json, text_in, write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';

type Texts = Record<string, string>;

/** A row that the configuration fills. No screen writes it, but an older portal on the same database may. */
type ConfiguredRow = {
  /** For the log, and for what we remember of it. */
  name: string;
  table: string;
  /** Which row, as a condition with its values. */
  where: [string, ...Array<string | number>];
  /** Everything that belongs together in it: half ours and half another's would be of no use. */
  columns: string[];
  /** Where all of these are empty, it is nobody's yet. */
  filled: string[];
  given: Texts;
  /** The key of a row that is made when it is missing. */
  key?: Record<string, number>;
  /** What to do while it is another's. */
  advice?: string;
};

const words = (text: string) => text.split(' ');

/** Tables with one row for each number. */
const NUMBERED = {
  services: {
    table: 'api',
    key: 'api_id',
    columns: words('api_url username api_key password'),
    filled: words('api_url username api_key password'),
    advice: undefined,
  },
  text_gateways: {
    table: 'sms_apis',
    key: 'id',
    columns: words('status api_type method url query_string api_headers type status_key success_value'),
    filled: ['url'],
    advice: 'Change it over there, or give ours in local.json a number that is free.',
  },
};

function configured_rows(config: Record<string, unknown>): ConfiguredRow[] {
  const numbered = Object.entries(NUMBERED).flatMap(([setting, { key, ...table }]) =>
    entries(config[setting]).map(([number, row]) => ({
      ...table,
      name: `${setting}.${number}`,
      where: [`${key} = ?`, Number(number)] satisfies ConfiguredRow['where'],
      given: is_record(row) ? texts(row, table.columns) : {},
      key: { [key]: Number(number) },
    })),
  );
  const single = (name: string, table: string, where: ConfiguredRow['where'], given: Texts) => {
    const columns = Object.keys(given);
    return { name, table, where, columns, filled: columns, given };
  };
  const { mail, push } = config;
  return [
    ...numbered,
    ...entries(config.text_templates).map(([name, id]) =>
      single(`text_templates.${name}`, 'sms_templates', ['template_name = ?', name], {
        dlt_template_id: String(id),
      }),
    ),
    ...(is_record(mail) ? [single('mail', 'settings', ['id = 1'], { smtp: write_json(mail) })] : []),
    ...(is_record(push)
      ? [
          single('push', 'notification_api', ['id = (SELECT MIN(id) FROM notification_api)'], {
            appid: text_in(push, 'appid'),
            apikey: text_in(push, 'apikey'),
          }),
        ]
      : []),
  ].filter(({ given }) => Object.keys(given).length > 0);
}

const entries = (setting: unknown) => (is_record(setting) ? Object.entries(setting) : []);

const texts = (row: Record<string, unknown>, columns: string[]): Texts =>
  Object.fromEntries(
    columns.flatMap((column) => (typeof row[column] === 'string' ? [[column, row[column]]] : [])),
  );

/** Writes what the configuration says about outside services, text and payment gateways, mail and push. */
export async function write_configured_rows(connection: Connection): Promise<void> {
  const config = local_config();
  for (const row of configured_rows(config)) await write_row(connection, row);
  if (is_record(config.payment_gateways)) await merge_gateways(connection, config.payment_gateways);
}

async function write_row(connection: Connection, row: ConfiguredRow): Promise<void> {
  const { name, table, where, columns, filled, given, key, advice } = row;
  const [condition, ...values] = where;
  const read = async (): Promise<Texts | undefined> =>
    (
      await connection.query(`SELECT ${columns.join(', ')} FROM ${table} WHERE ${condition} LIMIT 1`, values)
    )[0];
  const present = await read();
  if (!(await may_write(connection, name, given, present, filled, advice))) return;
  const changes = Object.keys(given).map((column) => `${column} = ?`);
  if (present || !key)
    await connection.query(`UPDATE ${table} SET ${changes.join(', ')} WHERE ${condition}`, [
      ...Object.values(given),
      ...values,
    ]);
  else await connection.query(...insertion(table, { ...key, ...given }));
  await remember(connection, name, await read());
}

/**
 * Beside an older portal only what is empty, or still as we last wrote it. Anything else is its own, and it would
 * send or take nothing any more.
 */
async function may_write(
  connection: Connection,
  name: string,
  given: Texts,
  present: Texts | undefined,
  filled = Object.keys(present ?? {}),
  advice = 'Change it over there.',
): Promise<boolean> {
  if (!has_older_portal() || !present) return true;
  const same = Object.entries(given).every(([column, value]) => present[column] === value);
  if (same || filled.every((column) => !present[column]?.trim())) return true;
  const [last] = await connection.query('SELECT digest FROM configured_rows WHERE name = ?', [name]);
  if (last?.digest === digest(present)) return true;
  log('house', `${name} of local.json is not used: the older portal has its own in the database. ${advice}`);
  return false;
}

const digest = (row: Texts): string =>
  createHash('sha256')
    .update(JSON.stringify(Object.entries(row).sort()))
    .digest('hex');

async function remember(connection: Connection, name: string, row: Texts = {}): Promise<void> {
  if (has_older_portal())
    await connection.query('REPLACE INTO configured_rows (name, digest) VALUES (?, ?)', [name, digest(row)]);
}

/** The console turns these, and a restart must not turn them back. */
const SWITCH = /_active$|^mobile_add_gateway$/;

/** The keys of one gateway begin with its name. */
const gateway_of = (key: string): string => key.split('_', 1).join();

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
    const keys_of = (from: Record<string, unknown>, gateway: string): Texts =>
      Object.fromEntries(
        Object.entries(from)
          .filter(([key]) => gateway_of(key) === gateway && !SWITCH.test(key))
          .map(([key, value]) => [key, String(value)]),
      );
    const ours: string[] = [];
    for (const gateway of new Set(Object.keys(configured).map(gateway_of))) {
      const [given, present] = [keys_of(configured, gateway), keys_of(stored, gateway)];
      if (await may_write(connection, `payment_gateways.${gateway}`, given, present)) ours.push(gateway);
    }
    const news = Object.entries(configured)
      .map(([key, value]) => [key, String(value)] as const)
      .filter(([key]) => ours.includes(gateway_of(key)))
      .filter(([key, value]) => (SWITCH.test(key) ? !Object.hasOwn(stored, key) : stored[key] !== value));
    const merged = { ...stored, ...Object.fromEntries(news) };
    // Whoever changed the column meanwhile keeps his change: the next round starts from it.
    const { affectedRows } =
      news.length === 0
        ? { affectedRows: 1 }
        : await connection.query('UPDATE settings SET gateway_api = ? WHERE id = 1 AND gateway_api <=> ?', [
            write_json(merged),
            row.gateway_api,
          ]);
    if (affectedRows === 0) continue;
    for (const gateway of ours)
      await remember(connection, `payment_gateways.${gateway}`, keys_of(merged, gateway));
    return;
  }
}
