import { written_day } from '../../contract/dates.ts';
import { search_text } from '../../contract/text.ts';
import { any_of, type Condition } from '../database/conditions.ts';
import { begin_report } from '../database/reports.ts';
import { moment, today } from './clock.ts';
import { ApiException, bad_input } from './errors.ts';
import { is_record } from './json.ts';
import { request, type SentFile } from './request.ts';
import { cut, without_markup } from './text.ts';

export const input = (): Record<string, unknown> => request().fields;

function as_text(value: unknown): string | null {
  if (typeof value === 'string') return value;
  if (typeof value === 'number') return String(value);
  if (typeof value === 'boolean') return value ? '1' : '';
  return null;
}

const scalar = (key: string): string | null => as_text(input()[key]);

/** A text without markup and outer blanks. */
export const param = (key: string, absent = ''): string => {
  const value = scalar(key);
  return value === null ? absent : without_markup(value);
};

export const search_param = (key: string): string => search_text(param(key));

/** A value exactly as it was sent: passwords, PINs, signatures. */
export const raw_param = (key: string): string => scalar(key) ?? '';

/** Each member may become a value of one statement, and the database takes 65,535. */
const MOST_MEMBERS = 20_000;

function members(key: string, all: unknown[]): unknown[] {
  if (all.length > MOST_MEMBERS) throw bad_input(`Too many values in ${key}.`);
  return all;
}

/** A list or map in the place of a text is refused: read as empty, it would wipe what is stored. */
function member_text(key: string, member: unknown): string {
  const text = as_text(member ?? '');
  if (text === null) throw bad_input(`Invalid value in ${key}.`);
  return text;
}

const list_at = (key: string, value = input()[key]) => members(key, Array.isArray(value) ? value : []);

/** PHP writes a map whose names are 0, 1, 2 … as a list. */
function texts_by_name(key: string, value: unknown): Map<string, string> {
  const map = is_record(value) || Array.isArray(value) ? value : {};
  members(key, Object.keys(map));
  return new Map(Object.entries(map).map(([name, member]) => [name, member_text(key, member)]));
}

/** The members of a list, each as `raw_param` would give it; empty when no list was sent. */
export const param_list = (key: string): string[] => list_at(key).map((member) => member_text(key, member));

/** The members of a map, likewise. */
export const param_map = (key: string): Map<string, string> => texts_by_name(key, input()[key]);

/** A list of maps, such as the lines of an order. */
export const param_rows = (key: string): Array<Map<string, string>> =>
  list_at(key).map((row) => texts_by_name(key, row));

/** The file of a form's field, with the name that its sender gave it; null when there is none or it is empty. */
export const param_file = (key: string): SentFile | null => {
  const file = request().files[key];
  return file?.bytes.length ? file : null;
};

const NUMBER = /^\s*[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?\s*$/i;

export const param_float = (key: string, absent = 0): number => {
  const value = Number(NUMBER.test(scalar(key) ?? '') ? scalar(key) : Number.NaN);
  return Number.isFinite(value) ? value : absent;
};

/** Above this not every number is a whole one, and the largest are written in a way that no page's place may have. */
const LARGEST = Number.MAX_SAFE_INTEGER;

export const param_int = (key: string, absent = 0): number =>
  Math.max(-LARGEST, Math.min(LARGEST, Math.trunc(param_float(key, absent)))) || 0;

/** Whether the request names the field at all, be it empty. */
export const was_sent = (key: string): boolean => Object.hasOwn(input(), key);

export function require_params(...keys: string[]): void {
  for (const key of keys)
    if (!param(key) && !raw_param(key)) throw new ApiException(`Missing parameter: ${key}`, 'MISSING_PARAM');
}

/** What an action is called in our tables, however a request spells it. */
export const action_name = (asked: string): string => asked.toLowerCase().replace(/[^a-z_]/g, '');

export const action = (): string => action_name(param('action'));

const day = (key: string): string => {
  const text = param(key);
  // A browser's moment of midnight in India is written with the day before.
  const at = /^\d{4}-.*Z$/.test(text) ? Date.parse(text) : moment(`${written_day(text)} 00:00`);
  return today(at || undefined);
};

/** The days that a report is asked about. From here on the request reads from the reports' own pool. */
export function report_days(): { from: string; to: string } {
  begin_report();
  return { from: day('from_date'), to: day('to_date') };
}

/** Nobody types more to find something, and a megabyte of wildcards takes a second for each column. */
const LONGEST_SEARCH = 100;

/** The pattern that finds the text anywhere, the text's own wildcards taken literally. */
export const like = (text: string): string => `%${cut(text, LONGEST_SEARCH).replace(/[\\%_]/g, '\\$&')}%`;

/** Holds where the column has the text in it. Without a letter its bytes are compared, in a third of the time. */
export const contains = (column: string, text: string): Condition => [
  `${column} LIKE ${/^[!-@]+$/.test(text) ? 'BINARY ?' : '?'}`,
  like(text),
];

/** Holds where one of the columns has it, and always where nothing is looked for. */
export const found_in = (columns: readonly string[], text: string): Condition =>
  text ? any_of(columns.map((column) => contains(column, text))) : ['TRUE'];

/** Which rows of a long list are wanted; reads from the reports' own pool, too. */
export function report_page(usual = 100, most = 500): { limit: number; offset: number } {
  begin_report();
  return {
    limit: Math.min(most, Math.max(1, param_int('limit', usual))),
    offset: Math.max(0, param_int('offset')),
  };
}
