import type { ReactNode } from 'react';
import { listDate } from './dates.ts';
import { cellText, isBlank, isDateKey, type RecordColumn, type Row } from './records.ts';

const TITLES = [
  'label',
  'operator',
  'gateway',
  'brand',
  'name',
  'owner_name',
  'vle_name',
  'mode',
  'username',
  'user',
  'complaint_type',
  'bank',
  'template',
  'from_user',
  'order_id',
  'number',
];
const SUBS = ['number', 'account_no', 'mobile_no', 'mobile'];

/** Which column of a list plays which part on a card. It differs by row, since blank values are passed over. */
export function rolesOf(columns: RecordColumn[], row: Row) {
  const data = columns.filter((column) => column.h);
  const status = data.find(({ k }) => k === 'status' || k === 'state');
  const date = data.find(({ k }) => k !== status?.k && isDateKey(k));
  const amount =
    data.find(({ k }) => k === 'amount') ?? data.find(({ k }) => /^(amount|total|income)/i.test(k));
  const rest = data.filter((column) => column !== status && column !== date && column !== amount);

  const filled = (key: string) => rest.find(({ k }) => k === key && !isBlank(row[k]));
  const first = (keys: string[]) => keys.map(filled).find(Boolean);
  const title = first(TITLES) ?? rest.find(({ k }) => !isBlank(row[k]));
  const sub = first(SUBS.filter((key) => key !== title?.k));
  return { status, date, amount, rest, title, sub };
}

export type Roles = ReturnType<typeof rolesOf>;

export const plainContent = (column: RecordColumn, row: Row): ReactNode =>
  column.r ? column.r(row) : cellText(column.k, row[column.k]);

/** A renderer may add a second figure after " · "; the head of a card has room for the first one. */
export function amountOf(roles: Roles, row: Row) {
  const whole = roles.amount ? plainContent(roles.amount, row) : '';
  const split = typeof whole === 'string' && whole.includes(' · ');
  return { amount: split ? whole.slice(0, whole.indexOf(' · ')) : whole, split };
}

export const whenOf = (roles: Roles, row: Row) =>
  roles.date && !isBlank(row[roles.date.k]) ? listDate(row[roles.date.k]) : '';
