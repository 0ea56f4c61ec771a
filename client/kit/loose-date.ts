import { MONTHS } from './format.ts';

/** Dates of birth and of joining were stored in many ways over the years. The first that fits holds. */
const FORMS = [
  /^(?<year>\d{4})-(?<month>\d\d?)-(?<day>\d\d?)/,
  /^(?<day>\d\d?)[-/ ](?<month>[a-z]{3})[a-z]{0,6}[-/ ,]*(?<year>\d{4})/i,
  /^(?<day>\d\d?)[-/](?<month>\d\d?)[-/](?<year>\d{4})/,
];

const monthIndex = (month: string) =>
  /\d/.test(month)
    ? Number(month) - 1
    : MONTHS.findIndex((name) => name.toLowerCase() === month.toLowerCase());

/** The calendar day in the person's own time zone; null for what is no day, such as "0000-00-00" or 31 February. */
function parseLooseDate(value: unknown): Date | null {
  const text = String(value ?? '').trim();
  const { year, month, day } = FORMS.map((form) => form.exec(text)?.groups).find(Boolean) ?? {};
  if (!month) {
    const guessed = new Date(text);
    return Number.isNaN(guessed.getTime()) ? null : guessed;
  }
  const date = new Date(Number(year), monthIndex(month), Number(day));
  return date.getMonth() === monthIndex(month) && date.getFullYear() === Number(year) ? date : null;
}

/** "05 Jan 2025", or "5 January 2025"; empty for no date and for the years that stand for an unknown one. */
export function formatDocDate(value: unknown, long = false): string {
  const date = value instanceof Date ? value : parseLooseDate(value);
  if (!date || !(date.getFullYear() >= 1920)) return '';
  return long
    ? `${date.getDate()} ${date.toLocaleString('en-IN', { month: 'long' })} ${date.getFullYear()}`
    : `${String(date.getDate()).padStart(2, '0')} ${MONTHS[date.getMonth()]} ${date.getFullYear()}`;
}
