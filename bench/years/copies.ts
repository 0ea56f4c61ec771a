// The statements that copy one kind of row over the days, and the ledger's movements with it.

import type { Connection } from 'mariadb';
import { FIRST_SELLER, SELLERS } from '../crowd.ts';
import { type Changes, DAYS, type Kind, NEW_ID, WHOLE_CHAIN } from './kinds.ts';

/** The statement that writes one day's copies. */
export type Copier = (day: number) => string;

const id_of = (username: string) => `(SELECT id FROM loginusers WHERE username = '${username}')`;

/** The demo's first shop makes fifty recharges a day and its partner a thousand; the crowd makes the rest. */
const seller = (partners: boolean) => `CASE WHEN CRC32(seq) % 200 = 0 THEN ${id_of('RT1000001')}
  WHEN ${partners} AND CRC32(seq) % 10 = 1 THEN ${id_of('AP1000001')} ELSE ${FIRST_SELLER} + CRC32(seq) % ${SELLERS} END`;

type Column = { name: string; type: string; extra: string };

/**
 * Builds the INSERT up to its SELECT list; the caller adds the FROM, which must provide p, who, n
 * and at. Columns with something in extra, such as AUTO_INCREMENT, are left to the database.
 */
async function insertion(database: Connection, table: string, changes: Changes): Promise<string> {
  const columns = await database.query<Column[]>(
    `SELECT column_name AS name, data_type AS type, extra FROM information_schema.columns
     WHERE table_schema = DATABASE() AND table_name = ? AND extra = ''`,
    [table],
  );
  // The kind's changes come last and so win: partner_orders keeps the copied row's user by setting
  // user_id to p.user_id.
  const own: Changes = { user_id: 'who.id', username: 'who.username', user: 'who.username', ...changes };
  // Dates move to the copy's time, but one that is NULL in the pattern stays NULL.
  const value = ({ name, type }: Column) =>
    own[name] ?? (type.startsWith('date') ? `IF(p.${name} IS NULL, NULL, CAST(at AS ${type}))` : `p.${name}`);
  return `INSERT INTO ${table} (${columns.map(({ name }) => name)}) SELECT STRAIGHT_JOIN ${columns.map(value)}`;
}

/**
 * With known_as RC7, letters RC10 and n 42, a reference COMRC7 becomes COMRC1000000042; one
 * without the id just gets 42 at its end.
 */
const renamed = (column: string) =>
  `IF(INSTR(p.${column}, p.known_as), REPLACE(p.${column}, p.known_as, ${NEW_ID}), CONCAT(p.${column}, n))`;

const MOVEMENT: Changes = {
  user: 'IF(p.user = p.seller, who.username, p.user)',
  bank: 'IF(p.bank = p.seller, who.username, p.bank)',
  reference: renamed('reference'),
  orderid: renamed('orderid'),
};

/** Sets the demo's rows aside in the database `patterns`; the days end at the time `end`. */
export async function copiers(database: Connection, kind: Kind, number: number, end: string) {
  const { table, copies, where = 'TRUE', known_as, changes = {} } = kind;
  // The kind's number plus 10 goes into the letters column, which keeps the new ids of two kinds
  // apart even when the old ones begin with the same capitals.
  const [rows, moves] = [`patterns.rows_${number}`, `patterns.moves_${number}`];
  const { affectedRows: patterns } = await database.query(
    `CREATE TABLE ${rows} (KEY (nr)) SELECT *, ROW_NUMBER() OVER () - 1 AS nr, CONCAT(${known_as ?? "''"}) AS known_as,
       CONCAT(REGEXP_SUBSTR(${known_as ?? "''"}, '^[A-Z]*'), ${10 + number}) AS letters
     FROM ${table} WHERE ${where}`,
  );
  if (patterns === 0) throw new Error(`The demo has no row of ${table} to copy (${where})`);

  const daily = copies / DAYS;
  // With 100,000 copies a day has 1000: day 1 takes 1000 to 1999, 86.4 seconds apart, and copy 0
  // lies 100 days before the end. The remainder walks through the patterns, so of seven rows copy
  // 1000 repeats number 6.
  const from = (source: string, day: number) =>
    `FROM (SELECT seq AS n, '${end}' - INTERVAL FLOOR((${copies} - seq) * ${86_400 / daily}) SECOND AS at,
         ${seller(table === 'recharges')} AS seller_id FROM seq_${day * daily}_to_${(day + 1) * daily - 1}) numbers
     JOIN loginusers who ON who.id = seller_id JOIN ${source} p ON p.nr = n % ${patterns}`;

  const own = await insertion(database, table, changes);
  // Rows of paymentreq are movements themselves and come through the ledger statement; copying
  // them here too would double them.
  const copy_rows: Copier[] = table === 'paymentreq' ? [] : [(day) => `${own} ${from(rows, day)}`];
  if (!known_as) return { rows: copy_rows, ledger: [] };

  // The user of an order's first movement is taken for its seller, and MOVEMENT later swaps that
  // name for the drawn seller's.
  await database.query(
    `CREATE TABLE ${moves} (KEY (nr)) SELECT l.*, p.nr, p.known_as, p.letters,
       FIRST_VALUE(l.user) OVER (PARTITION BY p.nr ORDER BY l.id) AS seller
     FROM ${rows} p JOIN paymentreq l ON l.reference LIKE CONCAT('%', p.known_as) OR l.orderid = p.known_as`,
  );
  // The seller's own movements are copied for each order. Those of others follow for one in twenty
  // by WHOLE_CHAIN, except that a recharge brings ADMIN's every time and a cl_txn nobody's.
  const earners = { recharges: `p.user = 'ADMIN' OR ${WHOLE_CHAIN}`, cl_txn: 'FALSE' }[table] ?? WHOLE_CHAIN;
  const movement = await insertion(database, 'paymentreq', MOVEMENT);
  const ledger: Copier = (day) => `${movement} ${from(moves, day)} WHERE p.user = p.seller OR ${earners}`;
  return { rows: copy_rows, ledger: [ledger] };
}
