/** "2026-01-05" of a moment, in the person's own time zone. */
const isoDate = (day: Date) =>
  [day.getFullYear(), day.getMonth() + 1, day.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

/** Before the first order of any site: the beginning of all days. */
export const ALWAYS = '2000-01-01';

export const todayIso = () => isoDate(new Date());

export const daysAgo = (days: number, now = new Date()) =>
  isoDate(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days));

/** The last day of the month so many months after this one. */
export const monthEnd = (months: number, now = new Date()) =>
  isoDate(new Date(now.getFullYear(), now.getMonth() + months + 1, 0));

export function quickRanges(now = new Date()): [label: string, from: string, to: string][] {
  const today = daysAgo(0, now);
  return [
    ['Today', today, today],
    ['Yesterday', daysAgo(1, now), daysAgo(1, now)],
    ['7 days', daysAgo(6, now), today],
    ['This month', `${today.slice(0, 8)}01`, today],
  ];
}
