// A top account earns on every sale, and to class a month of them by their remarks takes seconds. No commission is
// ever written into a day that has ended, so the sums of such an account's past days are worked out once and kept.

import { as_one_reader } from '../../database/reports.ts';
import { execute, fetch_all } from '../../database/sql.ts';
import { first_open_day, moment, today } from '../../frame/clock.ts';
import { in_time, type Step } from '../../frame/cron.ts';
import { commissions_in_ledger, type Days, type Earned, within } from './commissions.ts';

/** Fewer commissions than this in a day are read from the ledger soon enough. */
export const BUSY = 300;

/** The account of the row that says that a day has been looked at. */
const DONE = '';

const DAY = 86_400_000;
const shifted = (day: string, days: number) => today(moment(`${day} 12:00:00`) + days * DAY);

/** As `commissions_in_ledger`, which is asked only for the days between those that are kept. */
export async function commissions_of(username: string, { from, to }: Days): Promise<Earned[]> {
  const kept = await fetch_all<{ day: string; sums: string }>(
    'SELECT day, sums FROM commission_days WHERE user = ? AND day BETWEEN ? AND ? ORDER BY day DESC',
    [username, from, to],
  );
  const parts: Earned[][] = [];
  let last = to;
  for (const { day, sums } of kept) {
    if (day < last) parts.push(await commissions_in_ledger(username, { from: shifted(day, 1), to: last }));
    parts.push(JSON.parse(sums));
    last = shifted(day, -1);
  }
  if (from <= last) parts.push(await commissions_in_ledger(username, { from, to: last }));
  return parts.flat();
}

const keep = (user: string, day: string, sums: Earned[]) =>
  execute('INSERT IGNORE INTO commission_days (user, day, sums, classes) VALUES (?, ?, ?, 1)', [
    user,
    day,
    JSON.stringify(sums),
  ]);

const DAYS_BACK = 100;
const DAYS_A_RUN = 10;

/** Each busy account with its sums, read as a report is. */
const sums_of = (day: string) =>
  as_one_reader(true, async () => {
    const days = { from: day, to: day };
    const [that_day, ...ends] = within('date_time', days);
    const busy = await fetch_all<{ user: string }>(
      `SELECT user FROM paymentreq WHERE mode = 'COMMISSION' AND status = 'success' AND ${that_day}
       GROUP BY user HAVING COUNT(*) >= ${BUSY}`,
      ends,
    );
    return Promise.all(
      busy.map(async ({ user }) => ({ user, sums: await commissions_in_ledger(user, days) })),
    );
  });

/** Keeps the sums of the newest days that have none yet. It has nothing to tell. */
export const sum_busy_days: Step = async (over) => {
  const open = first_open_day();
  const past = Array.from({ length: DAYS_BACK }, (_, back) => shifted(open, -1 - back));
  const done = await fetch_all('SELECT day FROM commission_days WHERE user = ? AND day >= ?', [
    DONE,
    past.at(-1)!,
  ]);
  const missing = past.filter((day) => !done.some((row) => row.day === day));
  for (const day of in_time(missing.slice(0, DAYS_A_RUN), over)) {
    for (const { user, sums } of await sums_of(day)) await keep(user, day, sums);
    await keep(DONE, day, []);
  }
  return {};
};
