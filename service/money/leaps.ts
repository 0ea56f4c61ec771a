import { ask_first } from '../frame/doubt.ts';

type Change = {
  name: string;
  before: number;
  after: number;
  /** What others have: it is the measure where nothing stood before. */
  elsewhere?: number;
};

/** A point or a zero that was forgotten makes a figure ten times what was meant. Real changes are smaller. */
const FAR = 5;

const far_apart = (one: number, other: number) => Math.max(one, other) >= Math.min(one, other) * FAR;

function leap({ name, before, after, elsewhere = 0 }: Change): string {
  if (before > 0) return far_apart(before, after) ? `${name}: ${after} in place of ${before}` : '';
  const is_odd = after > 0 && elsewhere > 0 && far_apart(elsewhere, after);
  return is_odd ? `${name}: ${after}, where another plan has ${elsewhere}` : '';
}

/** Asks before a price or a commission becomes another one altogether, together with what else is doubtful. */
export const ask_about_leaps = (changes: Change[], ...others: string[]): void =>
  ask_first(...changes.map(leap), ...others);
