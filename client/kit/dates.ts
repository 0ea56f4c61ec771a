import { rightTime } from '../frame/time.ts';
import { dateText } from './format.ts';

const DAY = 86_400_000;

/** How far India's clock is ahead of the world's. */
const AHEAD = 5.5 * 3_600_000;

/** Counts the days of India, which are the service's, wherever somebody sits. */
export const dayOf = (moment: number) => Math.floor((moment + AHEAD) / DAY);

/** "2026-01-05" */
const isoDate = (day: number) => new Date(day * DAY).toISOString().slice(0, 10);

/** Before the first order of any site: the beginning of all days. */
export const ALWAYS = '2000-01-01';

export const daysAgo = (days: number, now = new Date(rightTime())) => isoDate(dayOf(now.getTime()) - days);

export const todayIso = () => daysAgo(0);

/** Whoever was born on this day has his birthday today. It may be a 29 February of a year that had none. */
export const yearsAgo = (years: number, today = todayIso()) =>
  today.replace(/^\d+/, (year) => String(Number(year) - years));

/** The last day of the month so many months after this one. */
export function monthEnd(months: number, now = new Date(rightTime())) {
  const [year, month] = daysAgo(0, now).split('-').map(Number);
  return isoDate(Date.UTC(year!, month! + months, 0) / DAY);
}

export function quickRanges(now = new Date(rightTime())): [label: string, from: string, to: string][] {
  const today = daysAgo(0, now);
  return [
    ['Today', today, today],
    ['Yesterday', daysAgo(1, now), daysAgo(1, now)],
    ['7 days', daysAgo(6, now), today],
    ['This month', `${today.slice(0, 8)}01`, today],
  ];
}

/** A time in a list, where this year goes without saying: "05 Jan, 15:04". */
export const listDate = (value: unknown) => dateText(value).replace(` ${todayIso().slice(0, 4)}`, '');
