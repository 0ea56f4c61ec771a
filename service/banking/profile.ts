// What both partners want to know of a member before they take him on.

import { exists } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';

/** One column of the profile, with single blanks. */
export const profile_text = (member: Account, column: keyof Account): string =>
  String(member[column] ?? '')
    .replace(/\s+/g, ' ')
    .trim();

/** A column, its name for people, and what it must be where any text will not do. */
export type Needed = readonly [column: keyof Account, label: string, good?: (text: string) => unknown];

export const missing_in_profile = (member: Account, needed: readonly Needed[]): string[] =>
  needed
    .filter(([column, , good = Boolean]) => !good(profile_text(member, column)))
    .map(([, label]) => label);

export const profile_words = (missing: string[]): string =>
  `Please complete your profile first: ${missing.join(', ')}.`;

/** "1990-07-05" of itself, "5/7/1990" or "5-7-1990"; empty for anything else, and for a day that never was. */
export function real_date(text: string): string {
  const [, day, month, year] = /^(\d\d?)[/-](\d\d?)[/-](\d{4})$/.exec(text) ?? [];
  const date = year ? `${year}-${month!.padStart(2, '0')}-${day!.padStart(2, '0')}` : text;
  return /^\d{4}-\d\d-\d\d$/.test(date) && new Date(date).toJSON()?.startsWith(date) ? date : '';
}

/**
 * Whether another shop works under this id. The companies know people by their mobile, so who opens a new account has the id
 * of his old one: it is his as soon as that one is closed.
 */
export const is_anothers_id = (
  column: 'imb_agents.agent_id' | 'p2n_agents.outlet_id',
  id: string,
  { id: shop_id }: { id: number },
): Promise<boolean> => {
  const [table] = column.split('.');
  return exists(
    `${table} JOIN loginusers u ON u.id = ${table}.user_id
     WHERE ${column} = ? AND ${table}.status = 'success' AND u.status = 'approved' AND u.id <> ?`,
    [id, shop_id],
  );
};
