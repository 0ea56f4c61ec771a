import { calls_counted, throttle, throttle_clear, too_many, uncount, wait_words } from './limits.ts';
import { LIMITS, type Limit } from './try-limits.ts';

/** A limit, and whose it is: an account, a caller, a network or a day. */
export type Count = readonly [limit: keyof typeof LIMITS, whose: string | number];

const key = ([limit, whose]: Count) => `${limit}:${whose}`;

const limit_of = ([limit]: Count): Limit => LIMITS[limit];

/** Counts a call, such as one that sends a code, and refuses the one too many. */
export async function count(...one: Count): Promise<void> {
  const { most, seconds, words } = limit_of(one);
  await throttle(key(one), most, seconds, words);
}

/** Forgets what was counted, for whoever has a new password or PIN. */
export const forgive = (...counts: Count[]): Promise<number> => throttle_clear(...counts.map(key));

/**
 * Whether what somebody typed is right. Only wrong tries count, but each is counted before it is compared: those that arrive
 * together would otherwise all be compared before the first one counts. What was right, or never compared, is taken back.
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
    if (right !== false && counted.length > 0) await uncount(...counted.map(key));
    const forgiven = right ? counted.filter((one) => limit_of(one).forgiving) : [];
    if (forgiven.length > 0) await forgive(...forgiven);
  }
}

/** Refuses where a limit is used up, and gives those that a right try clears. */
async function pass_limits(counts: readonly Count[]): Promise<Count[]> {
  const calls = await calls_counted(...counts.map(key));
  for (const [at, one] of counts.entries()) {
    const { most, seconds, words = wait_words(seconds) } = limit_of(one);
    if (calls[at]! >= most) throw too_many(words);
  }
  return counts.filter((one, at) => calls[at]! > 0 && limit_of(one).forgiving);
}

/**
 * The same for PINs. Every sale brings one, and several sales at once must not refuse each other, so only wrong ones are
 * written down. A right one passes the limits again: it is worth nothing once too many wrong ones stand before it.
 */
export async function right_pin(counts: readonly Count[], compare: () => Promise<boolean>): Promise<boolean> {
  await pass_limits(counts);
  if (!(await compare())) {
    for (const one of counts) await count(...one);
    return false;
  }
  const forgiven = await pass_limits(counts);
  if (forgiven.length > 0) await forgive(...forgiven);
  return true;
}
