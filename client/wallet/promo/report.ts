/*
 * Prepares the figures of a promo report for the screen and for CSV. promoRangeDates offers the
 * periods to ask for; groupsOf takes the rows of an answer and adds a readable name and a share to
 * each. Its result is the Group type, which groupsCsv then writes out, so the table and the file
 * carry the same names and shares. usesCsv is apart from that path and writes single uses.
 */
import { csvText } from '../../../contract/csv.ts';
import {
  PROMO_GROUPS,
  type PromoGroup,
  type PromoOptions,
  type PromoReportAnswer,
  type PromoUse,
} from '../../../contract/promo-desk.ts';
import { daysAgo, monthEnd } from '../../kit/dates.ts';
import { inWords } from '../../kit/words.ts';
import { nameIn, WEEKDAYS } from './words.ts';

/**
 * Both ends of a range count, which is why "7 days" starts six days ago and "1 year" 364. `now` is
 * a parameter so that a test can fix the day.
 */
export function promoRangeDates(now = new Date()): Record<string, { from: string; to: string }> {
  const ago = (days: number) => daysAgo(days, now);
  const since = (days: number) => ({ from: ago(days), to: ago(0) });
  // The range starts on the first of the month that `to` lies in: "2028-02-29" keeps "2028-02-"
  // and gives "2028-02-01".
  const month = (to: string) => ({ from: `${to.slice(0, 8)}01`, to });
  return {
    Today: since(0),
    Yesterday: { from: ago(1), to: ago(1) },
    '7 days': since(6),
    '30 days': since(29),
    'This month': month(ago(0)),
    'Last month': month(monthEnd(-1, now)),
    '90 days': since(89),
    '1 year': since(364),
  };
}

type Names = Pick<PromoOptions, 'services' | 'methods' | 'operators'>;

/**
 * An id that the lists do not know is shown as it stands. Hour "7" becomes "07:00". Weekday keys
 * count from Monday as 0, unlike the days of a rule, and one outside 0 to 6 falls back to the key.
 */
function keyWords(group: PromoGroup, key: string, { services, methods, operators }: Names): string {
  if (group === 'service') return nameIn(services, key);
  if (group === 'gateway') return nameIn(methods, key);
  if (group === 'operator') return nameIn(operators, key);
  if (group === 'usertype') return inWords(key);
  if (group === 'hour') return `${key.padStart(2, '0')}:00`;
  return group === 'weekday' ? (WEEKDAYS[Number(key)] ?? key) : key;
}

/** The groups as they are shown, each with its share of the bonus in whole percent. */
export function groupsOf(rows: PromoReportAnswer['rows'], group: PromoGroup, names: Names) {
  // With no bonus at all the sum is 0, and the 1 in its place makes the shares 0 instead of NaN. A
  // row with 30 of 120 gets 25. Shares are rounded one by one, so they need not add up to 100:
  // three equal rows show 33 each.
  const all = rows.reduce((sum, { given }) => sum + Number(given), 0) || 1;
  return rows.map((row) => ({
    ...row,
    name: keyWords(group, String(row.k), names),
    share: Math.round((100 * Number(row.given)) / all),
  }));
}

export type Group = ReturnType<typeof groupsOf>[number];

/**
 * The first heading follows the chosen group; the other columns are the same for all groups. It
 * expects rows that have been through groupsOf, as plain report rows have no `name` or `share`.
 */
export const groupsCsv = (groups: Group[], group: PromoGroup) =>
  csvText(
    groups,
    [
      [PROMO_GROUPS[group], (row) => row.name],
      ['Times', (row) => row.n],
      ['Customers', (row) => row.users],
      ['Order value', (row) => row.volume],
      ['Bonus given', (row) => row.given],
      ['Share %', (row) => row.share],
    ],
    { crlf: true },
  );

export const usesCsv = (uses: PromoUse[], { services }: Names) =>
  csvText(
    uses,
    [
      ['Time', (use) => use.created_at],
      ['Code', (use) => use.code],
      ['User', (use) => use.username],
      ['Account type', (use) => use.usertype],
      ['Service', (use) => nameIn(services, use.service)],
      ['Gateway', (use) => use.method],
      ['Operator', (use) => use.operator],
      ['Order', (use) => use.order_id],
      ['Amount', (use) => use.amount],
      ['Bonus', (use) => use.bonus],
    ],
    { crlf: true },
  );
