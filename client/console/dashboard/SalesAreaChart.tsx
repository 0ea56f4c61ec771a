/*
 * Draws sales per day as a smooth line over a fading area, with a dot for each day. `chartPoints`
 * turns the days into places in the drawing, `curve` joins them into a path, and the area closes
 * that same path along the floor. The captions are HTML laid over the SVG, placed by the same
 * coordinates turned into percentages.
 */
import { Fragment } from 'react';
import { formatMoney } from '../../kit/format.ts';
import type { Day } from './answer.ts';

const WIDTH = 560;
const HEIGHT = 190;
const SIDE = 8;
const TOP = 22;
const BOTTOM = 26;
/**
 * 190 - 22 - 26 = 142 units for the curve; the space above and below is kept for the captions.
 */
const DRAWN = HEIGHT - TOP - BOTTOM;
const FLOOR = HEIGHT - BOTTOM;

/** Where each day's sales lie; a single day stands in the middle. */
function chartPoints(days: readonly Day[]) {
  // Amounts come as text, hence `Number`. The least top of 1 keeps a week of zeros from dividing
  // by 0 and puts it on the floor. A day with half the highest amount lies at 22 + 0.5 * 142 = 93.
  const most = Math.max(1, ...days.map(({ amt }) => Number(amt)));
  // Seven days have six gaps of 544 / 6 = 90.67 units. The least divisor of 1 serves a single day,
  // which has no gap.
  const step = (WIDTH - 2 * SIDE) / Math.max(1, days.length - 1);
  return days.map((day, at) => ({
    ...day,
    x: days.length === 1 ? WIDTH / 2 : SIDE + at * step,
    y: TOP + (1 - Number(day.amt) / most) * DRAWN,
  }));
}

type Point = ReturnType<typeof chartPoints>[number];

/** A calm curve: it leaves and reaches every point level. */
const curve = (points: readonly Point[]) =>
  points
    .map(({ x, y }, at) => {
      const before = points[at - 1];
      if (!before) return `M${x} ${y}`;
      // Both control points lie halfway across, at the heights of their own ends, which makes the
      // curve level there. From (10, 164) to (90, 22) this gives `C50 164 50 22 90 22`.
      const middle = (before.x + x) / 2;
      return `C${middle} ${before.y} ${middle} ${y} ${x} ${y}`;
    })
    .join('');

/**
 * "12600" becomes "13k", and anything below 500 becomes "0k"; the dot's title has the full amount.
 */
const inThousands = (amount: string) => `${Math.round(Number(amount) / 1000)}k`;
/**
 * Cuts by position, so the date must begin as year-month-day: "2031-04-09" becomes "09/04".
 */
const shortDay = (date: string) => `${date.slice(8, 10)}/${date.slice(5, 7)}`;

/**
 * Needs at least one day, because the area's path reads the first and last point. Dates serve as
 * keys and must differ.
 */
export function SalesAreaChart({ days }: { days: readonly Day[] }) {
  const points = chartPoints(days);
  const line = curve(points);
  return (
    <div className="relative mx-4 mt-3 mb-2 text-brand">
      <svg
        viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
        role="img"
        aria-label="Sales of the last days"
        className="w-full overflow-visible"
      >
        <linearGradient id="sales-area" x2="0" y2="1">
          <stop stopColor="currentColor" stopOpacity="0.28" />
          <stop offset="1" stopColor="currentColor" stopOpacity="0" />
        </linearGradient>
        {[0.25, 0.5, 0.75].map((share) => (
          <line
            key={share}
            x1={SIDE}
            x2={WIDTH - SIDE}
            y1={TOP + share * DRAWN}
            y2={TOP + share * DRAWN}
            className="stroke-line"
          />
        ))}
        <path d={`${line}L${points.at(-1)!.x} ${FLOOR}L${points[0]!.x} ${FLOOR}Z`} fill="url(#sales-area)" />
        <path d={line} fill="none" stroke="currentColor" strokeWidth="2.5" />
        {points.map(({ x, y, date, amt, n }, at) => (
          <circle
            key={date}
            cx={x}
            cy={y}
            r="4.5"
            className="animate-rise fill-current stroke-card"
            strokeWidth="2"
            style={{ animationDelay: `${300 + 90 * at}ms` }}
          >
            <title>{`${date}: ${formatMoney(amt)} (${n})`}</title>
          </circle>
        ))}
      </svg>
      {points.map(({ x, y, date, amt }) => (
        <Fragment key={date}>
          <Words x={x} y={y - 10} className="-translate-y-full text-ink">
            {inThousands(amt)}
          </Words>
          <Words x={x} y={FLOOR + 6} className="text-faint">
            {shortDay(date)}
          </Words>
        </Fragment>
      ))}
    </div>
  );
}

/** Over the drawing, not in it: that grows and shrinks with the page, and its words must not. */
const Words = ({
  x,
  y,
  className,
  children,
}: {
  /**
   * In units of the drawing, not pixels: 280 of 560 becomes 50%. This fits as long as the wrapper
   * has the same shape as the drawing.
   */
  x: number;
  y: number;
  className: string;
  children: string;
}) => (
  <span
    aria-hidden
    className={`pointer-events-none absolute -translate-x-1/2 text-xs leading-none tabular-nums ${className}`}
    style={{ left: `${(x / WIDTH) * 100}%`, top: `${(y / HEIGHT) * 100}%` }}
  >
    {children}
  </span>
);
