// An older portal may have made the tables that we share with it, and their columns in its own way. Its rows come in
// as our table files describe them, so that nobody else has to know; what people read goes out as a column can hold it.

import type { Connection, FieldInfo, Pool } from 'mariadb';
import { cut } from '../../contract/text.ts';
import { present_columns } from './present-columns.ts';
import { our_columns } from './table-files.ts';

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
  'loginusers.remark',
  'settings.webname',
  'settings.webtag',
  'settings.copyright',
  'settings.timings',
  'settings.address1',
  'settings.address2',
  'settings.address3',
  'settings.webnote',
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
  'couponreq.coupon_buy_log',
] as const;

type ForPeople = (typeof FOR_PEOPLE)[number];

/** Words that decide about money. To the database "Credit" is "credit", to us it would be neither side. */
const IN_SMALL_LETTERS = ['paymentreq.type', 'paymentreq.status', 'recharges.status'];

/** What a column takes and gives, in our own tables or in this database. */
type Form = {
  nullable: boolean;
  /** The driver gives a number, not a text. */
  number: boolean;
  /** What stands there for a missing value; null where that may be NULL. */
  nothing: Value;
  /** What a new row gets without a word; null where that is nothing, or worked out by the database. */
  usual: Value;
};

/** The columns of this database, the width in characters. */
const present = new Map<string, Form & { width: number; charset: string | null }>();

/** How those that differ from ours are read. */
const readers = new Map<string, (value: Value) => Value>();

/** By table, what a new row would get in our own and does not get here. */
const unsaid = new Map<string, Row>();

function form_of(type: string, nullable: boolean, standard: string | null): Form {
  const number = /^(\w*int|float|double)/i.test(type);
  const usual = standard && /^'.*'$|^[\d.]+$/s.test(standard) ? standard.replace(/^'|'$/g, '') : null;
  const nothing = number ? Number(usual ?? 0) : (usual ?? (/^decimal/i.test(type) ? '0.00' : ''));
  return { nullable, number, nothing, usual: usual === null ? null : nothing };
}

/** Looks what the columns are like, once for each process: who changes them starts the service again. */
export async function learn_columns(database: Connection | Pool): Promise<void> {
  for (const known of [present, readers, unsaid]) known.clear();
  for (const { in_table, name, type, nullable, standard, width, charset } of await present_columns(database))
    present.set(`${in_table}.${name}`.toLowerCase(), {
      // Where a new row has 0, that stands for none.
      ...form_of(type, nullable === 'YES' && standard !== '0', standard),
      // Of a TEXT the width is in bytes, and a letter may take four.
      width: Math.floor(Number(width) / (type.endsWith('text') && charset !== 'latin1' ? 4 : 1)),
      charset,
    });
  for (const { table, name, definition } of our_columns()) {
    const full_name = `${table}.${name}`.toLowerCase();
    const [, standard = null] = /DEFAULT ('.*'|[\d.]+)/.exec(definition) ?? [];
    const ours = form_of(definition, !definition.includes('NOT NULL'), standard);
    const theirs = present.get(full_name);
    if (!theirs) continue;
    if (theirs.number !== ours.number || theirs.nullable !== ours.nullable)
      readers.set(full_name, reader(ours));
    if (theirs.usual === null && ours.usual !== null)
      unsaid.set(table, { ...unsaid.get(table), [name]: ours.usual });
  }
  // An older portal has made these tables, and writes its words as it likes.
  if (readers.size > 0)
    for (const name of IN_SMALL_LETTERS) {
      const read = readers.get(name) ?? ((value: Value) => value);
      readers.set(name, (value) => in_small_letters(read(value)));
    }
}

const in_small_letters = (value: Value): Value => (typeof value === 'string' ? value.toLowerCase() : value);

const reader =
  ({ nullable, number, nothing }: Form) =>
  (value: Value) => {
    // An id of 0 stands for none where that database wants a number.
    const missing = value === null || (nullable && number && Number(value) === 0);
    if (missing) return nullable ? null : nothing;
    return number ? Number(value) : String(value);
  };

/**
 * Gives rows the form that they have in a database of our own, by whatever name a statement calls a column. Only what
 * SQL computes, and a UNION, comes as it is. Of a row that a LEFT JOIN does not find, a text may be '' in place of NULL.
 */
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

const spelled = (column: string, text: string, instead: (letter: string) => string): string => {
  const lacking = LACKING[present.get(column)?.charset ?? ''];
  return lacking ? text.replace(lacking, instead) : text;
};

const is_json = (text: string): boolean => /^[{[]/.test(text);

/** JSON can name each letter by its number. */
const numbered = (letter: string): string =>
  letter.replace(/./gs, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);

/** A text for people as this column can hold it: cut to its width, and with "?" for letters that it lacks. */
export function fitting(column: ForPeople, text: string): string {
  const known = spelled(column, text, () => '?');
  return cut(known, width_of(column));
}

const for_people: ReadonlySet<string> = new Set(FOR_PEOPLE);
const is_for_people = (column: string): column is ForPeople => for_people.has(column);

/** A value of our form as the column there takes it. */
export function in_their_form(table: string, column: string, value: Value): Value {
  const name = `${table}.${column}`;
  if (typeof value === 'string') {
    if (is_for_people(name)) return fitting(name, value);
    return is_json(value) ? spelled(name, value, numbered) : value;
  }
  const theirs = value === null && readers.has(name) && present.get(name);
  return theirs && !theirs.nullable ? theirs.nothing : value;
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
