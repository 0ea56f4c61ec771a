/*
 * Draws counted parts as a ring of arcs, with their sum in the middle and a legend beside it.
 * Every arc is a whole circle of which a dash pattern shows one stretch. A running sum starts it
 * where the part before ended, so the ring follows the order of `parts`.
 */
import { formatCount } from '../../kit/format.ts';

const RADIUS = 42;
/**
 * The ring's length, about 263.89. Counts 3 and 1 give a first arc of 0.75 * 263.89 - 2 = 195.92
 * from 0, and a second of 63.97 from 197.92.
 */
const ROUND = 2 * Math.PI * RADIUS;
const GAP = 2;

interface Props {
  /**
   * Colours are the keys of the arcs and labels those of the legend, so neither may repeat.
   */
  parts: readonly { label: string; count: number; color: string }[];
}

/** How today's orders ended. */
export function ResultDonut({ parts }: Props) {
  // A total of 0 makes the shares below NaN, so the arcs are drawn only above 0.
  const total = parts.reduce((sum, { count }) => sum + count, 0);
  let before = 0;
  const arcs = parts.map(({ count, color }) => {
    const arc = {
      color,
      length: Math.max(0, (count / total) * ROUND - GAP),
      start: (before / total) * ROUND,
    };
    before += count;
    return arc;
  });
  return (
    <div className="flex items-center gap-5">
      <svg viewBox="0 0 110 110" role="img" aria-label="Today's recharges by result" className="size-27.5">
        <g fill="none" strokeWidth="12" transform="rotate(-90 55 55)">
          <circle cx="55" cy="55" r={RADIUS} className="stroke-sunk" />
          {total > 0 &&
            arcs.map(({ color, length, start }) => (
              <circle
                key={color}
                cx="55"
                cy="55"
                r={RADIUS}
                stroke={color}
                strokeDasharray={`${length} ${ROUND - length}`}
                strokeDashoffset={-start}
              />
            ))}
        </g>
        <text x="55" y="57" textAnchor="middle" className="fill-ink font-semibold text-xl tabular-nums">
          {formatCount(total)}
        </text>
        <text x="55" y="71" textAnchor="middle" className="fill-faint text-xs">
          orders
        </text>
      </svg>
      <ul className="grid gap-1.5 text-dense">
        {parts.map(({ label, count, color }) => (
          <li key={label} className="flex items-center gap-2">
            <span aria-hidden className="size-2.5 rounded-full" style={{ background: color }} />
            <span className="text-soft">{label}</span>
            <b className="ml-auto pl-3 font-semibold tabular-nums">{formatCount(count)}</b>
          </li>
        ))}
      </ul>
    </div>
  );
}
