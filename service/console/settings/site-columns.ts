// Columns of a site's row that a form names. Only those of the form's own table reach a statement.

import { characters } from '../../../contract/messages.ts';
import { SITE_TEXTS, type Texts } from '../../../contract/sites.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, fetch_one } from '../../database/sql.ts';
import { bad_input } from '../../frame/errors.ts';
import { param_map } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { cut, without_markup } from '../../frame/text.ts';
import { typed_rupees } from '../../frame/typed-amount.ts';

/** Gives what is stored for a typed text, or refuses it. */
type Check = (typed: string, name: string) => string;

export type Checks = Record<string, Check>;

export const amount: Check = (typed, name) => typed_rupees(typed, name).toFixed(2);

export const text_of =
  (most: number): Check =>
  (typed, name) => {
    const text = without_markup(typed);
    if (characters(text) > most) throw bad_input(`${name} can have ${most} characters at most.`);
    return text;
  };

export const one_of =
  (choices: string[]): Check =>
  (typed, name) => {
    if (choices.includes(typed.trim())) return typed.trim();
    throw bad_input(`${name} must be one of ${choices.filter(Boolean).join(', ')}.`);
  };

export const each_as = (check: Check, names: readonly string[]): Checks =>
  Object.fromEntries(names.map((name) => [name, check]));

export const DETAILS: Checks = Object.fromEntries(
  Object.entries(SITE_TEXTS).map(([column, most]) => [column, text_of(most)]),
);

/** The map that the request has under the key, as it will be stored. One wrong member refuses all. */
export function checked_map(key: string, checks: Checks): Texts {
  const checked = [...param_map(key)].map(([name, typed]) => {
    const check = own(checks, name);
    if (!check) throw bad_input(`${cut(name, 40)} cannot be changed here.`);
    return [name, check(typed, name)];
  });
  return Object.fromEntries(checked);
}

export async function read_columns(site_id: number, columns: string[]): Promise<Texts> {
  const row = await fetch_one(`SELECT ${columns.join(', ')} FROM settings WHERE id = ?`, [site_id]);
  return Object.fromEntries(columns.map((column) => [column, String(row?.[column] ?? '')]));
}

export async function write_columns(site_id: number, values: Texts): Promise<void> {
  if (Object.keys(values).length > 0) await execute(...update_of('settings', site_id, values));
}
