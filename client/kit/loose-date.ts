import { MONTHS, written_day } from '../../contract/dates.ts';

/** The calendar day in the person's own time zone; null for what is no day, such as "0000-00-00" or 31 February. */
function parseLooseDate(value: unknown): Date | null {
  const text = String(value ?? '').trim();
  const day = written_day(text);
  const date = new Date(day ? `${day}T00:00` : text);
  return Number.isNaN(date.getTime()) || (day && date.getDate() !== Number(day.slice(-2))) ? null : date;
}

/** "05 Jan 2025", or "5 January 2025"; empty for no date and for the years that stand for an unknown one. */
export function formatDocDate(value: unknown, long = false): string {
  const date = value instanceof Date ? value : parseLooseDate(value);
  if (!date || !(date.getFullYear() >= 1920)) return '';
  return long
    ? `${date.getDate()} ${date.toLocaleString('en-IN', { month: 'long' })} ${date.getFullYear()}`
    : `${String(date.getDate()).padStart(2, '0')} ${MONTHS[date.getMonth()]} ${date.getFullYear()}`;
}
