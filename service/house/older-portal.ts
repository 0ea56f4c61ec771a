// A database may have been another portal's before it was ours, and may still be.

import type { Connection, Pool } from 'mariadb';
import { our_changes, their_changes } from '../database/collation.ts';
import { column_faults } from '../database/column-faults.ts';
import { type Key, key_words, missing_keys } from '../database/keys.ts';
import { our_tables } from '../database/table-files.ts';
import { has_older_portal, local_config } from '../frame/config.ts';
import { log } from '../frame/log.ts';
import { KEYED } from '../frame/passwords.ts';
import { command_line } from './place.ts';

/** Every movement changes some of these together. */
const MOVE_MONEY = 'loginusers paymentreq recharges ekycpancard findpan pancard couponreq'.split(' ');

/**
 * Where local.json does not say whose a database is, one with accounts of an older portal is that one's too: taken for ours
 * alone, it would get PINs, keys and settings that nobody can use over there. Our own PINs are keyed, so each process finds
 * the same at each start. Tells whether it was found.
 */
export async function find_older_portal(database: Connection | Pool): Promise<boolean> {
  const config = local_config();
  if (typeof config.shared_database === 'boolean') return false;
  const tables = await database.query("SHOW TABLES LIKE 'loginusers'");
  const theirs = "SELECT 1 FROM loginusers WHERE t_pin <> '' AND t_pin NOT LIKE ? LIMIT 1";
  config.shared_database = tables.length > 0 && (await database.query(theirs, [`${KEYED}%`])).length > 0;
  return has_older_portal();
}

/** Looks at a database before anything is written: refuses one that is unsafe, and names tables that do not fit. */
export async function inspect_database(connection: Connection): Promise<void> {
  await require_fit_database(connection);
  for (const fault of await column_faults(connection)) log('database', fault);
  const unlike = has_older_portal() ? await their_changes(connection) : new Map<string, string>();
  if (unlike.size > 0)
    log('database', `Jobs and lists fail until this has run: ${[...unlike.values()].join(' ')}`);
}

/** Refuses a database in which our first statements would already do harm. */
export async function require_fit_database(connection: Connection): Promise<void> {
  const present = await connection.query<Array<{ name: string; engine: string }>>(
    "SELECT table_name AS name, engine FROM information_schema.tables WHERE table_schema = DATABASE() AND table_type = 'BASE TABLE'",
  );
  const known = new Set(our_tables().map(({ table }) => table));
  const ours = present.filter(({ name }) => known.has(name));
  const loose = ours.filter(({ engine }) => engine !== 'InnoDB');
  if (loose.some(({ name }) => MOVE_MONEY.includes(name)))
    throw new Error(
      `Money would be lost: these tables keep no transactions. Run this first; nobody can sell meanwhile, here or in an older portal.\n${loose
        .map(({ name }) => `ALTER TABLE ${name} ENGINE=InnoDB;`)
        .join('\n')}`,
    );
}

/** What `npm run keys` would change, the worst first. */
export async function work_for_keys(connection: Connection): Promise<string[]> {
  const keys = await missing_keys(connection, has_older_portal());
  const is_strict = ({ replaces }: Key) => replaces === 'too strict';
  const strict = keys.filter(is_strict).map(key_words).join(', ');
  const [unique = [], slow = []] = [true, false].map((wanted) =>
    keys.filter((key) => key.unique === wanted && !is_strict(key)).map(key_words),
  );
  const { size } = await our_changes(connection, has_older_portal());
  const faults = [
    unique.length > 0 && `Payments rely on keys that are missing: ${unique.join(', ')}.`,
    strict && `Keys of ours may refuse what the older portal writes: ${strict}.`,
    size > 0 && `Jobs and lists fail, for ${size} tables of ours sort letters by another rule than the rest.`,
    slow.length > 0 && `Large tables are slow, for ${slow.length} keys are missing.`,
  ];
  return faults.flatMap((fault) => (fault ? [`${fault} This mends it: ${command_line('keys')}`] : []));
}
