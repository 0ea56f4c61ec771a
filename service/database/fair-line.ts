/**
 * A line in which everybody has his turn: whoever comes once waits for one of each other, not for the thousands that one
 * of them has sent. `places` says how many are served at once, and nobody takes the last of them from all others, however
 * long his own take. After `most_ms` somebody gives up.
 */
export function fair_line(places: number, most_ms = Number.POSITIVE_INFINITY) {
  let free = places;
  /** How many of each are being served. */
  const served = new Map<string, number>();
  /** By who waits, the next one to have his turn first. */
  const waiting = new Map<string, Set<() => void>>();

  const has_room = (who: string) => free > 0 && (served.get(who) ?? 0) < places - 1;

  function begin(who: string): void {
    free--;
    served.set(who, (served.get(who) ?? 0) + 1);
  }

  function end(who: string): void {
    free++;
    const others = served.get(who)! - 1;
    if (others > 0) served.set(who, others);
    else served.delete(who);
  }

  function leave(who: string, go: () => void): void {
    const his = waiting.get(who)!;
    his.delete(go);
    if (his.size === 0) waiting.delete(who);
  }

  function call_next(): void {
    for (const [who, his] of waiting) {
      if (!has_room(who)) continue;
      const [go] = his;
      // The rest of his waits behind all others.
      waiting.delete(who);
      waiting.set(who, his);
      leave(who, go!);
      begin(who);
      go!();
      return;
    }
  }

  const turn = (who: string) =>
    new Promise<void>((go, fail) => {
      const his = waiting.get(who) ?? new Set();
      waiting.set(who, his.add(go));
      if (most_ms === Number.POSITIVE_INFINITY) return;
      const give_up = () => {
        if (!his.has(go)) return;
        leave(who, go);
        fail(new Error(`No turn within ${most_ms} ms`));
      };
      setTimeout(give_up, most_ms).unref();
    });

  return async function in_line<T>(who: string, work: () => Promise<T>): Promise<T> {
    if (has_room(who)) begin(who);
    else await turn(who);
    try {
      return await work();
    } finally {
      end(who);
      call_next();
    }
  };
}
