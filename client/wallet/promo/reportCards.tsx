/*
 * Draws the parts of a promo report: the totals, a bar chart by day, the columns of the group
 * table, the funnel and the top customers. Each component takes its slice of the report answer and
 * keeps no state, so a new answer simply redraws them. The table columns work on rows from
 * groupsOf instead, since they need the name and share added there. Sums may arrive as text, so
 * they pass through Number before any arithmetic.
 */
import { promo_rupees as rs } from '../../../contract/promo.ts';
import type { PromoReportAnswer as Report } from '../../../contract/promo-desk.ts';
import { Bar, barSize } from '../../kit/Bar.tsx';
import { Card } from '../../kit/Card.tsx';
import { Counts } from '../../kit/Counts.tsx';
import { formatCount } from '../../kit/format.ts';
import type { Column } from '../../office/columns.tsx';
import type { Group } from './report.ts';

export function Totals({ n, users, volume, given, avg_bonus, max_bonus }: Report['summary']) {
  // Without a positive order value there is nothing to divide by, and the line under the figure
  // stays empty. A bonus of 50 on orders of 2000 reads "bonus is 2.50% of it".
  const share =
    Number(volume) > 0 ? `bonus is ${((100 * Number(given)) / Number(volume)).toFixed(2)}% of it` : '';
  return (
    <Card>
      <Counts
        className="grid-cols-2 wide:grid-cols-4"
        counts={[
          ['Bonus given', rs(given), `avg ${rs(avg_bonus)} · max ${rs(max_bonus)}`],
          ['Times used', formatCount(n)],
          ['Customers', formatCount(users)],
          ['Order value', rs(volume), share],
        ]}
      />
    </Card>
  );
}

export function DayChart({
  title,
  series,
  of,
}: {
  title: string;
  series: Report['series'];
  of: 'given' | 'n';
}) {
  // The highest day sets the scale, and the other bars are parts of it. The 1 keeps the divisor
  // above zero when all days are 0, and gives Math.max a finite answer for an empty series. A
  // highest day below 1 therefore does not fill the chart.
  const most = Math.max(1, ...series.map((day) => Number(day[of])));
  return (
    <Card title={title}>
      {series.length === 0 && <p className="text-soft">No data in this period.</p>}
      <div className="scroll-thin flex gap-0.5 overflow-x-auto">
        {series.map((day) => {
          // The same text is the tooltip and the name for screen readers, and carries the full
          // date. Under the bar only the day of the month fits: "2028-03-07" shows 7.
          const tip = `${day.d}: ${of === 'n' ? formatCount(day.n) : rs(day.given)}`;
          return (
            <div key={day.d} role="img" aria-label={tip} title={tip} className="min-w-4 max-w-10 flex-1">
              <div className="flex h-28 items-end hover:bg-sunk">
                <span
                  className="flex-1 rounded-t-[3px] bg-brand"
                  style={{ height: barSize(Number(day[of]) / most, 3) }}
                />
              </div>
              <p className="text-center text-faint text-xs">{Number(day.d.slice(8))}</p>
            </div>
          );
        })}
      </div>
    </Card>
  );
}

/**
 * `head` names the first column, as that depends on the chosen group. A row with an empty name
 * shows a dash so that its line does not look blank.
 */
export const groupColumns = (head: string): Column<Group>[] => [
  { head, fills: true, phone: 'head', cell: ({ name }) => name || '–' },
  {
    head: 'Times',
    figures: true,
    phone: 'under',
    // The word "used" shows only below the `wide` breakpoint; from there on it is hidden.
    cell: ({ n }) => (
      <>
        {formatCount(n)}
        <span className="wide:hidden"> used</span>
      </>
    ),
  },
  { head: 'Customers', figures: true, cell: ({ users }) => formatCount(users) },
  { head: 'Order value', figures: true, cell: ({ volume }) => rs(volume) },
  { head: 'Bonus given', figures: true, phone: 'end', cell: ({ given }) => rs(given) },
  {
    head: 'Share',
    figures: true,
    // `share` is a whole percent while Bar takes a fraction, so 25 is passed on as 0.25.
    cell: ({ share }) => (
      <span className="block min-w-20">
        {share}%<Bar part={share / 100} />
      </span>
    ),
  },
];

/**
 * Dropped and expired codes are added into one figure, so the card does not tell them apart.
 */
export function Funnel({ applied, used, dropped, expired }: Report['funnel']) {
  // With no applied codes this is 0 and the text says 0%, where a plain division would give NaN.
  // 10 used of 40 applied gives 0.25, which fills a quarter of the bar and reads 25%.
  const part = applied && used / applied;
  return (
    <Card title="Applied vs paid">
      <Counts
        className="mb-3 grid-cols-3 items-end"
        counts={[
          ['Code applied', formatCount(applied)],
          ['Order done, bonus paid', formatCount(used)],
          ['Not completed', formatCount(dropped + expired)],
        ]}
      />
      <Bar part={part} />
      <p className="mt-2 text-dense text-soft">
        {Math.round(100 * part)}% of applied codes ended in a bonus.
      </p>
    </Card>
  );
}

export const TopCustomers = ({
  of,
  onPick,
}: {
  /**
   * The list is shown in the order it arrives. The username is the key, so a customer may stand in
   * it only once.
   */
  of: Report['top_users'];
  onPick: (username: string) => void;
}) => (
  <Card title="Top customers">
    {of.length === 0 && <p className="text-soft">Nobody yet.</p>}
    {of.map(({ username, n, given }) => (
      <p key={username} className="flex items-center justify-between gap-3 text-dense tabular-nums">
        <button
          type="button"
          className="min-h-11 font-medium text-brand hover:underline"
          onClick={() => onPick(username)}
        >
          {username}
        </button>
        {formatCount(n)}× · {rs(given)}
      </p>
    ))}
  </Card>
);
