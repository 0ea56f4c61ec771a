/** "2026-01-05" of a moment, in the person's own time zone. */
const isoDate = (day: Date) =>
  [day.getFullYear(), day.getMonth() + 1, day.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

/** Before the first order of any site: the beginning of all days. */
export const ALWAYS = '2000-01-01';

export const todayIso = () => isoDate(new Date());

export function quickRanges(now = new Date()): [label: string, from: string, to: string][] {
  const daysAgo = (days: number) =>
    isoDate(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days));
  const today = daysAgo(0);
  return [
    ['Today', today, today],
    ['Yesterday', daysAgo(1), daysAgo(1)],
    ['7 days', daysAgo(6), today],
    ['This month', `${today.slice(0, 8)}01`, today],
  ];
}
