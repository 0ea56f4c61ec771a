export type Line = <T>(who: string, work: () => Promise<T>) => Promise<T>;

type Bounds = {
  /** The last free place is only for whoever has none. */
  keep_one?: boolean;
  /** After so many milliseconds somebody gives up. */
  most_ms?: number;
};

type Caller = {
  /** In milliseconds, how long he was served since the line was empty, within the bounds below. */
  used: number;
  served: number;
  waiting: Set<() => void>;
};

/** Whoever stayed away may take so much before those who came again and again, and not all that he has left to them. */
const SAVED = 500;
/** One long work, which may itself have waited for others, puts nobody further behind them. */
const OWED = 20;

/**
 * A line in which everybody is served as long as everybody else: who has taken the least time is next. So whoever wants
 * little hardly waits, neither for the thousands that one of the others has sent, nor for a crowd that comes again and
 * again. `places` says how many are served at once.
 */
export function fair_line(places: number, { keep_one, most_ms }: Bounds = {}): Line {
  let free = places;
  /** What each of those who come all the time has used by now. */
  let level = 0;
  const callers = new Map<string, Caller>();
  /** Among those who have used the same, whoever stands here first is next. */
  const waiting = new Set<Caller>();

  function arrive(who: string): Caller {
    const caller = callers.get(who) ?? { used: 0, served: 0, waiting: new Set() };
    callers.set(who, caller);
    return caller;
  }

  function leave(caller: Caller, next: () => void): void {
    caller.waiting.delete(next);
    if (caller.waiting.size === 0) waiting.delete(caller);
  }

  const turn = (caller: Caller) =>
    new Promise<void>((go, fail) => {
      const give_up = () => {
        leave(caller, next);
        fail(new Error(`No turn within ${most_ms} ms`));
      };
      const timer = most_ms === undefined ? undefined : setTimeout(give_up, most_ms);
      const next = () => {
        clearTimeout(timer);
        go();
      };
      caller.waiting.add(next);
      waiting.add(caller);
    });

  const may_begin = ({ served }: Caller) => free > (keep_one && served > 0 ? 1 : 0);

  function begin(caller: Caller): void {
    free--;
    caller.served++;
    caller.used = Math.max(caller.used, level - SAVED);
  }

  function end(caller: Caller, took: number): void {
    free++;
    caller.served--;
    level += took / Math.max(waiting.size, 1);
    caller.used = Math.min(caller.used + took, level + OWED);
    if (free < places || waiting.size > 0) return;
    callers.clear();
    level = 0;
  }

  function next_one(): Caller | undefined {
    let next: Caller | undefined;
    if (free > 0)
      for (const caller of waiting)
        if (!(next && next.used <= caller.used) && may_begin(caller)) next = caller;
    return next;
  }

  /** Gives what is free to whoever is next. The rest of his waits behind all who have used no more. */
  function pass_on(): void {
    for (let caller = next_one(); caller; caller = next_one()) {
      const [next] = caller.waiting;
      leave(caller, next!);
      if (waiting.delete(caller)) waiting.add(caller);
      begin(caller);
      next!();
    }
  }

  return async (who, work) => {
    const caller = arrive(who);
    if (may_begin(caller)) begin(caller);
    else await turn(caller);
    const began = performance.now();
    try {
      return await work();
    } finally {
      end(caller, performance.now() - began);
      pass_on();
    }
  };
}
