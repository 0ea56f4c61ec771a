/*
 * Sets the verdicts and tallies of the roads as plain text: a table with a row for each road and a
 * sum below, and a list of how turns ended.
 */
import type { Road } from '../roads/road.ts';
import type { Tally } from './load.ts';
import type { Verdict } from './verdict.ts';

/** "3 × this, 1 × that" */
export const counted = (words: string[], between = ', '): string =>
  [...Map.groupBy(words, String)].map(([word, { length }]) => `${length} × ${word}`).join(between);

const line = (name: string, figures: Array<string | number>, apart: string) =>
  `${name.padEnd(28)}${figures.map((figure) => String(figure).padStart(8)).join('')}   ${apart}`.trimEnd();

export function table(verdicts: Map<Road, Verdict>, tallies: Map<Road, Tally>): string {
  const rows = [...verdicts].map(([road, { orders, apart }]) => {
    const states = ['success', 'failed', 'pending'].map(
      (state) => orders.filter((one) => one.state === state).length,
    );
    // An order in a state other than these three shows only in the first figure, so the states
    // need not add up to it. A road without a tally counts as 0 cut off.
    return {
      name: road.name,
      figures: [orders.length, ...states, tallies.get(road)?.get('cut off') ?? 0],
      apart,
    };
  });
  // The first row only tells how many columns to add up, so there must be at least one road: an
  // empty map throws here.
  const sums = rows[0]!.figures.map((_, place) =>
    rows.reduce((sum, { figures }) => sum + figures[place]!, 0),
  );
  return [
    line('', ['orders', 'success', 'failed', 'waiting', 'cut off'], 'counted apart'),
    ...rows.map(({ name, figures, apart }) => line(name, figures, counted(apart))),
    line('all', sums, ''),
  ].join('\n');
}

/** How the turns of each road ended, for whoever wonders why one has so few orders. */
export const turns = (tallies: Map<Road, Tally>): string =>
  [...tallies]
    .flatMap(([{ name }, tally]) => [...tally].map(([end, times]) => `${name}: ${times} × ${end}`))
    .join('\n');
