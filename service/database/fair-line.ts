type Line = <T>(whose_turn: () => string, work: () => Promise<T>) => Promise<T>;

/**
 * A line in which everybody has his turn: whoever comes once waits for one of each other, not for the thousands that one
 * of them has sent. `places` says how many are served at once. After `most_ms` somebody gives up.
 */
export function fair_line(places: number, most_ms?: number): Line {
  let free = places;
  /** By who waits, the next one to have his turn first. */
  const waiting = new Map<string, Set<() => void>>();

  const turn = (who: string) =>
    new Promise<void>((go, fail) => {
      const his = waiting.get(who) ?? new Set();
      const give_up = () => {
        leave(who, next);
        fail(new Error(`No turn within ${most_ms} ms`));
      };
      const timer = most_ms === undefined ? undefined : setTimeout(give_up, most_ms);
      const next = () => {
        clearTimeout(timer);
        go();
      };
      waiting.set(who, his.add(next));
    });

  function leave(who: string, next: () => void): void {
    const his = waiting.get(who)!;
    his.delete(next);
    if (his.size === 0) waiting.delete(who);
  }

  /** Gives a place to whoever is next. The rest of his waits behind all others. */
  function pass_on(): void {
    const [first] = waiting;
    if (!first) {
      free++;
      return;
    }
    const [who, his] = first;
    const [next] = his;
    waiting.delete(who);
    waiting.set(who, his);
    leave(who, next!);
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
