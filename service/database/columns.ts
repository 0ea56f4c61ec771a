// An older portal may have made the tables that we share with it, and their columns in its own way. Its rows come in
// as our table files describe them, so that nobody else has to know; what people read goes out as a column can hold it.

import type { FieldInfo, Pool } from 'mariadb';
import { our_tables } from './table-files.ts';

export type Value = string | number | null;
export type Row = Record<string, Value>;

/** Better cut than refused. What is not here (ids, tokens, amounts) would be wrong when it is cut. */
const FOR_PEOPLE = [
  'recharges.operator',
  'recharges.customername',
  'recharges.remark',
  'recharges.ref_id',
  'recharges.request_log',
  'recharges.response_log',
  'paymentreq.bank',
  'paymentreq.remark',
  'loginusers.owner_name',
  'loginusers.shop_name',
  'loginusers.address',
  'loginusers.state_name',
  'loginusers.district_name',
  'loginusers.taluka_name',
  'complaint.complaint_type',
  'complaint.complaint_msg',
  'complaint.admin_msg',
  'downloads.file_name',
  'downloads.remark',
  'ekycpancard.name',
  'ekycpancard.remark',
  'findpan.name',
  'findpan.remark',
  'pancard.name',
  'pancard.remark',
  'couponreq.vle_name',
  'couponreq.remark',
] as const;

type ForPeople = (typeof FOR_PEOPLE)[number];

type Column = {
  table: string;
  column: string;
  type: string;
  nullable: boolean;
  /** What a new row gets without a word; null where that is nothing, or worked out by the database. */
  usual: string | null;
};

/** The width is in characters. */
type Present = Column & { width: number; charset: string | null };

/** The columns of this database, and how those that differ from ours are read. */
const present = new Map<string, Present>();
const readers = new Map<string, (value: Value) => Value>();

/** By table, what a new row would get in our own and does not get here. */
const unsaid = new Map<string, Row>();

const full_name = ({ table, column }: Pick<Column, 'table' | 'column'>) => `${table}.${column}`;

/** The driver gives a number, not a text. */
const is_number = ({ type }: Column) => /int|float|double/i.test(type);

/** What stands for a missing value in a column that has no NULL. */
const nothing_in = (column: Column): Value => {
  if (is_number(column)) return Number(column.usual ?? 0);
  return column.usual ?? (/decimal/i.test(column.type) ? '0.00' : '');
};

const our_columns = (): Column[] =>
  our_tables().flatMap(({ table, body }) =>
    [...body.matchAll(/^ {2}(\w+) ([A-Z]+)\b(.*)/gm)].map(([, column = '', type = '', rest = '']) => ({
      table,
      column,
      type,
      nullable: !rest.includes('NOT NULL'),
      usual: /DEFAULT '?([^'(,]*)/.exec(rest)?.[1] ?? null,
    })),
  );

/** Looks what the columns are like, once for each process: who changes them starts the service again. */
export async function learn_columns(pool: Pool): Promise<void> {
  const found = await pool.query<Present[]>(
    `SELECT LOWER(table_name) AS \`table\`, LOWER(column_name) AS \`column\`, data_type AS type,
       is_nullable = 'YES' AND NOT column_default <=> '0' AS nullable, NULLIF(column_default, 'NULL') AS usual,
       FLOOR(character_octet_length / maxlen) AS width, c.character_set_name AS charset
     FROM information_schema.columns c LEFT JOIN information_schema.character_sets s
       ON s.character_set_name = c.character_set_name
     WHERE table_schema = DATABASE()`,
  );
  for (const known of [present, readers, unsaid]) known.clear();
  for (const column of found) present.set(full_name(column), column);
  for (const ours of our_columns()) {
    const theirs = present.get(full_name(ours).toLowerCase());
    if (!theirs) continue;
    if (is_number(theirs) !== is_number(ours) || Boolean(theirs.nullable) !== ours.nullable)
      readers.set(full_name(ours).toLowerCase(), reader(ours));
    if (ours.usual !== null && theirs.usual === null)
      unsaid.set(ours.table, { ...unsaid.get(ours.table), [ours.column]: nothing_in(ours) });
  }
}

const reader = (ours: Column) => (value: Value) => {
  // An id of 0 stands for none where that database wants a number.
  const missing = value === null || (ours.nullable && (value === 0 || value === ''));
  if (missing) return ours.nullable ? null : nothing_in(ours);
  return is_number(ours) ? Number(value) : String(value);
};

/** Gives rows the form that they have in a database of our own. */
export function in_our_form<T>(answer: T): T {
  if (readers.size === 0 || !Array.isArray(answer)) return answer;
  const { meta = [] } = answer as { meta?: FieldInfo[] };
  for (const column of meta) {
    const read = readers.get(`${column.orgTable()}.${column.orgName()}`.toLowerCase());
    const name = column.name();
    if (read) for (const row of answer) row[name] = read(row[name]);
  }
  return answer;
}

/** The letters that a character set lacks. */
const LACKING: Record<string, RegExp | undefined> = {
  utf8mb3: /[\u{10000}-\u{10ffff}]/gu,
  latin1: /(?![€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ])[\u{100}-\u{10ffff}]/gu,
  ascii: /[\u{80}-\u{10ffff}]/gu,
};

/** How many characters the column holds there. */
export const width_of = (column: ForPeople): number => present.get(column)?.width ?? 1_000_000;

/** A text for people as this column can hold it: cut to its width, and with "?" for letters that it lacks. */
export function fitting(column: ForPeople, text: string): string {
  const width = width_of(column);
  const lacking = LACKING[present.get(column)?.charset ?? ''];
  const known = lacking ? text.replace(lacking, '?') : text;
  return known.length > width ? Array.from(known).slice(0, width).join('') : known;
}

const is_for_people = (column: string): column is ForPeople => FOR_PEOPLE.some((one) => one === column);

/** A value of our form as the column there takes it. */
export function in_their_form(table: string, column: string, value: Value): Value {
  const name = full_name({ table, column });
  if (typeof value === 'string') return is_for_people(name) ? fitting(name, value) : value;
  const theirs = value === null && readers.has(name) && present.get(name);
  return theirs && !theirs.nullable ? nothing_in(theirs) : value;
}

/** A new row of our form: with what our own table would add to it. */
export const new_row = (table: string, row: Row): Row => ({
  ...unsaid.get(table),
  ...changed_row(table, row),
});

/** What changes in a row. */
export const changed_row = (table: string, row: Row): Row =>
  Object.fromEntries(
    Object.entries(row).map(([column, value]) => [column, in_their_form(table, column, value)]),
  );
