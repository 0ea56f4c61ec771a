export type Line = <T>(who: string, work: () => Promise<T>) => Promise<T>;

type Bounds = {
  /** The last free place is only for whoever has none. */
  keep_one?: boolean;
  /** After so many milliseconds somebody gives up. */
  most_ms?: number;
};

/** Whoever had so many turns within the hour stands in one line with all who had more. */
const MANY_TURNS = 5;

/**
 * A line in which everybody has his turn: whoever comes once waits neither for the thousands that one of the others has
 * sent, nor for a crowd that comes again and again: who had the fewest turns is next. `places` says how many are served
 * at once.
 */
export function fair_line(places: number, { keep_one, most_ms }: Bounds = {}): Line {
  let free = places;
  const served = new Map<string, number>();
  /** By who waits, the next one to have his turn first. Those who had none yet stand in the first line, and so on. */
  const lines = Array.from({ length: MANY_TURNS + 1 }, () => new Map<string, Set<() => void>>());
  let [turns, since] = [new Map<string, number>(), 0];

  const line_of = (who: string) =>
    lines.find((line) => line.has(who)) ?? lines[Math.min(turns.get(who) ?? 0, MANY_TURNS)]!;

  const turn = (who: string) =>
    new Promise<void>((go, fail) => {
      const line = line_of(who);
      const give_up = () => {
        leave(who, next);
        fail(new Error(`No turn within ${most_ms} ms`));
      };
      const timer = most_ms === undefined ? undefined : setTimeout(give_up, most_ms);
      const next = () => {
        clearTimeout(timer);
        go();
      };
      line.set(who, (line.get(who) ?? new Set()).add(next));
    });

  function leave(who: string, next: () => void): void {
    const line = line_of(who);
    const his = line.get(who)!;
    his.delete(next);
    if (his.size === 0) line.delete(who);
  }

  function count_turn(who: string): void {
    if (Date.now() - since > 3_600_000) [turns, since] = [new Map(), Date.now()];
    turns.set(who, (turns.get(who) ?? 0) + 1);
  }

  const may_begin = (who: string) => free > (keep_one && served.has(who) ? 1 : 0);

  function begin(who: string): void {
    free--;
    served.set(who, (served.get(who) ?? 0) + 1);
  }

  function end(who: string): void {
    free++;
    const left = served.get(who)! - 1;
    if (left > 0) served.set(who, left);
    else served.delete(who);
  }

  const next_one = () =>
    free > 0
      ? lines
          .values()
          .flatMap((line) => line.keys())
          .find(may_begin)
      : undefined;

  /** Gives what is free to whoever is next. The rest of his waits behind all others. */
  function pass_on(): void {
    for (let who = next_one(); who !== undefined; who = next_one()) {
      const line = line_of(who);
      const his = line.get(who)!;
      const [next] = his;
      leave(who, next!);
      count_turn(who);
      if (line.delete(who)) line_of(who).set(who, his);
      begin(who);
      next!();
    }
  }

  return async (who, work) => {
    if (may_begin(who)) begin(who);
    else await turn(who);
    try {
      return await work();
    } finally {
      end(who);
      pass_on();
    }
  };
}
