/*
 * Draws the shop's figures as two cards: daily bars of visits and sales, and the steps from a
 * visit to paid cashback. Both work from the figures they are given and keep no state. DayBars
 * measures against the tallest bar of the period, Journey against the number of visits.
 */
import type { ShopFigures } from '../../../contract/shop-desk.ts';
import { Bar, barSize } from '../../kit/Bar.tsx';
import { Card } from '../../kit/Card.tsx';
import { dateText, formatCount, formatMoney } from '../../kit/format.ts';

export const Legend = ({ look, children }: { look: string; children: string }) => (
  <span className="inline-flex items-center gap-1.5">
    <span aria-hidden className={`size-2.5 rounded-full ${look}`} />
    {children}
  </span>
);

/** Sales are few beside visits, so their bars are drawn five times as high. */
export function DayBars({ days }: { days: ShopFigures['by_day'] }) {
  // A day with 100 visits and 30 sales gives 5 * 30 = 150; if that is the most, its sales bar is
  // full and its visits bar is 100 / 150. The 1 keeps the divisor above zero when there are no
  // days or nothing happened.
  const most = Math.max(1, ...days.flatMap(({ clicks, sales }) => [clicks, 5 * sales]));
  return (
    <Card title="Visits and sales per day">
      <div className="flex h-40 gap-px">
        {days.map(({ d, clicks, sales, commission }) => {
          // Tells the true number of sales, not the fivefold one that is drawn, and serves both as
          // tooltip and as label for screen readers.
          const tip = `${dateText(d)}: ${clicks} visits, ${sales} sales, ${formatMoney(commission)}`;
          return (
            <div
              key={d}
              role="img"
              aria-label={tip}
              title={tip}
              className="flex flex-1 items-end *:flex-1 *:rounded-t-[3px] hover:bg-sunk"
            >
              <span className="bg-edge" style={{ height: barSize(clicks / most, 2) }} />
              <span className="bg-brand" style={{ height: sales && barSize((5 * sales) / most, 4) }} />
            </div>
          );
        })}
      </div>
      <p className="mt-1 flex justify-between text-faint text-xs">
        <span>{dateText(days[0]?.d)}</span>
        <span>{dateText(days.at(-1)?.d)}</span>
      </p>
      <p className="mt-2 flex gap-4 text-sm text-soft">
        <Legend look="bg-edge">visits</Legend>
        <Legend look="bg-brand">sales (x5)</Legend>
      </p>
    </Card>
  );
}

export function Journey({ clicks, sales, confirmed_n, paid_n }: ShopFigures['funnel']) {
  const steps = [
    ['Visited a shop', clicks],
    ['Bought (sale reported)', sales],
    ['Store confirmed', confirmed_n],
    ['Cashback paid', paid_n],
  ] as const;
  return (
    <Card title="Customer journey">
      <ol className="grid gap-4 text-dense">
        {steps.map(([label, count], at) => {
          // The count of the step before, or 0 for the first, which hides the percentage. With 200
          // visits, 10 sales and 4 confirmed, the third step shows 40% while its bar gets 4 / 200.
          const before = steps[at - 1]?.[1] ?? 0;
          return (
            <li key={label}>
              <span className="flex gap-2 tabular-nums">
                <span className="flex-1">{label}</span>
                {before > 0 && <span className="text-faint">{Math.round((100 * count) / before)}%</span>}
                <b className="font-semibold">{formatCount(count)}</b>
              </span>
              <Bar part={count / Math.max(1, clicks)} />
            </li>
          );
        })}
      </ol>
    </Card>
  );
}
