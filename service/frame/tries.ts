import {
  calls_counted,
  throttle,
  throttle_clear,
  too_many,
  uncount,
  wait_words,
  within_limit,
} from './limits.ts';
import { LIMITS, type Limit } from './try-limits.ts';

/** A limit, and whose it is: a network, a typed name, or the number of an account or device. */
export type Count = readonly [limit: keyof typeof LIMITS, whose: string | number];

const key = ([limit, whose]: Count) => `${limit}:${whose}`;

/** Counts a call, such as one that sends a code, and refuses the one too many. */
export async function count(...one: Count): Promise<void> {
  const { most, seconds, words }: Limit = LIMITS[one[0]];
  await throttle(key(one), most, seconds, words);
}

/** Counts what is left out beyond its limit, and refuses nobody. */
export function may_go_on(...one: Count): Promise<boolean> {
  const { most, seconds } = LIMITS[one[0]];
  return within_limit(key(one), most, seconds);
}

/** Gives back a call that was counted. */
export const give_back = (...one: Count): Promise<number> => uncount([key(one)], []);

/** Whether the next one would pass all of these. */
export async function have_room(...counts: Count[]): Promise<boolean> {
  const calls = await calls_counted(...counts.map(key));
  return counts.every(([limit], at) => calls[at]! < LIMITS[limit].most);
}

/** Forgives what was counted, for whoever has a new password or PIN. */
export const forgive = (...counts: Count[]): Promise<number> => throttle_clear(...counts.map(key));

/**
 * Whether what somebody typed is right. The try is counted before it is compared: those that arrive together would
 * otherwise all be compared before the first one counts. A right one takes back its own count and no other, and so does
 * one that was never compared.
 */
export async function right_try(counts: readonly Count[], compare: () => Promise<boolean>): Promise<boolean> {
  const counted: Count[] = [];
  let right: boolean | undefined;
  try {
    for (const one of counts) {
      await count(...one);
      counted.push(one);
    }
    right = await compare();
    return right;
  } finally {
    const forgiven = counted.filter(([limit]) => right && 'forgiving' in LIMITS[limit]);
    if (right !== false && counted.length > 0) await uncount(counted.map(key), forgiven.map(key));
  }
}

/** Refuses where a limit is used up, and gives those that a right one clears. */
export async function pass_limits(counts: readonly Count[]): Promise<Count[]> {
  const calls = await calls_counted(...counts.map(key));
  for (const [at, [limit]] of counts.entries()) {
    const { most, seconds, words = wait_words(seconds) }: Limit = LIMITS[limit];
    if (calls[at]! >= most) throw too_many(words);
  }
  return counts.filter(([limit], at) => calls[at]! > 0 && 'forgiving' in LIMITS[limit]);
}

/**
 * The same for what is nearly always right and compared in no time, like the PIN of every sale: it writes only where
 * one was wrong. Whoever is shut out is refused before the comparison, so that not even the time tells him how it ended.
 * Many that arrive together may all get past that, so a right one has to pass the limits again, in one line with the
 * wrong ones that count.
 */
export async function right_or_count(
  counts: readonly Count[],
  compare: () => Promise<boolean>,
): Promise<boolean> {
  await pass_limits(counts);
  if (!(await compare())) {
    for (const one of counts) await count(...one);
    return false;
  }
  const forgiven = await pass_limits(counts);
  if (forgiven.length > 0) await forgive(...forgiven);
  return true;
}
