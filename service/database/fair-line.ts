type Line = <T>(whose_turn: () => string, work: () => Promise<T>) => Promise<T>;

/** Whoever had so many turns within the hour stands in one line with all who had more. */
const MANY_TURNS = 5;

/**
 * A line in which everybody has his turn: whoever comes once waits neither for the thousands that one of the others has
 * sent, nor for a crowd that comes again and again: who had the fewest turns is next. `places` says how many are served
 * at once. After `most_ms` somebody gives up.
 */
export function fair_line(places: number, most_ms?: number): Line {
  let free = places;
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

  /** Gives a place to whoever is next. The rest of his waits behind all others. */
  function pass_on(): void {
    const line = lines.find(({ size }) => size > 0);
    const [first] = line ?? [];
    if (!line || !first) {
      free++;
      return;
    }
    const [who, his] = first;
    const [next] = his;
    leave(who, next!);
    count_turn(who);
    if (line.delete(who)) line_of(who).set(who, his);
    next!();
  }

  return async (whose_turn, work) => {
    // Who it is matters only where he has to wait.
    if (free > 0) free--;
    else await turn(whose_turn());
    try {
      return await work();
    } finally {
      pass_on();
    }
  };
}

/** The same for work that may take long: nobody gets the last place, so that there is one for all others. */
export function roomy_line(places: number, most_ms?: number): Line {
  const line = fair_line(places, most_ms);
  /** Each waits in a line of his own before he comes into that of all. */
  const own = new Map<string, { line: Line; callers: number }>();
  return async (whose_turn, work) => {
    const who = whose_turn();
    const same = () => who;
    const his = own.get(who) ?? { line: fair_line(places - 1, most_ms), callers: 0 };
    own.set(who, his);
    his.callers++;
    try {
      return await his.line(same, () => line(same, work));
    } finally {
      if (--his.callers === 0) own.delete(who);
    }
  };
}
