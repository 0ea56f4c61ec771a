/*
 * Hashes the joined names into a 32-bit seed, then draws each throw from one running state, so a
 * result depends on the names and on how many throws came before it.
 */
import { createHash } from 'node:crypto';

/** The same throws for the same names. */
export function dice(...names: Array<string | number>) {
  let state = createHash('sha256').update(names.join()).digest().readUInt32BE();
  const below = (limit: number): number => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
  return {
    below,
    one_in: (times: number): boolean => below(times) === 0,
    pick: <T>(choices: readonly T[]): T => choices[below(choices.length)]!,
    // Takes one throw for each card.
    shuffled: <T>(cards: readonly T[]): T[] =>
      cards
        .map((card) => ({ card, place: below(1e9) }))
        .sort((one, other) => one.place - other.place)
        .map(({ card }) => card),
  };
}

export type Dice = ReturnType<typeof dice>;
