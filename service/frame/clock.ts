// The service lives in Indian time, wherever its machine stands.

import { MONTHS } from '../../contract/dates.ts';
import { digits_of } from '../../contract/digits.ts';

const INDIA = 5.5 * 3600_000;

const shifted = (at: Date | number) => new Date(Number(at) + INDIA).toISOString();

/** "2026-01-05 15:04:05" */
export const now = (at: Date | number = Date.now()): string => shifted(at).slice(0, 19).replace('T', ' ');

/** "2026-01-05" */
export const today = (at: Date | number = Date.now()): string => shifted(at).slice(0, 10);

/** Nothing is written into the days before it any more: what began before midnight has ended an hour later. */
export const first_open_day = (): string => today(Date.now() - 3_600_000);

/** "260105150405" */
export const compact_time = (at: Date | number = Date.now()): string => digits_of(now(at).slice(2));

export const unix_time = (): number => Math.floor(Date.now() / 1000);

/** "05-Jan-2026 03:04:05 PM", the form of orders and registrations. */
export function long_time(at: Date | number = Date.now()): string {
  const [date = '', time = ''] = now(at).split(' ');
  const [year, month, day] = date.split('-');
  const hour = Number(time.slice(0, 2));
  const clock = `${String(hour % 12 || 12).padStart(2, '0')}${time.slice(2)} ${hour < 12 ? 'AM' : 'PM'}`;
  return `${day}-${MONTHS[Number(month) - 1]}-${year} ${clock}`;
}

/** The moment of a stored time such as "2026-01-05 15:04:05". */
export const moment = (stored: string): number => Date.parse(`${stored.replace(' ', 'T')}+05:30`);

/** Whether the text is a day of the calendar, written as "2026-01-05". */
export const is_day = (text: string): boolean =>
  /^\d{4}-\d\d-\d\d$/.test(text) && new Date(`${text}T00:00:00Z`).toJSON()?.startsWith(text) === true;

export const seconds_since = (stored: string): number => (Date.now() - moment(stored)) / 1000;

/** Under 18 today, by a date of birth such as "15/08/2010"; false for any other text. */
export function is_minor(born: string): boolean {
  const parts = born.split('/').map((part) => Number.parseInt(part, 10));
  if (parts.length !== 3) return false;
  const [day, month, year] = parts as [number, number, number];
  const [this_year, this_month, this_day] = today().split('-').map(Number) as [number, number, number];
  const had_birthday = this_month > month || (this_month === month && this_day >= day);
  return this_year - year - (had_birthday ? 0 : 1) < 18;
}
