/**
 * A line in which everybody has his turn: whoever comes once waits for one of each other, not for the thousands that one
 * of them has sent. `places` says how many are served at once.
 */
export function fair_line(places: number) {
  let free = places;
  /** By who waits, the next one to have his turn first. */
  const waiting = new Map<string, (() => void)[]>();

  function next(): void {
    const [first] = waiting;
    if (!first) {
      free++;
      return;
    }
    const [who, his] = first;
    waiting.delete(who);
    his.shift()?.();
    if (his.length > 0) waiting.set(who, his);
  }

  return async function in_line<T>(who: string, work: () => Promise<T>): Promise<T> {
    if (free > 0) free--;
    else
      await new Promise<void>((go) => {
        const his = waiting.get(who);
        if (his) his.push(go);
        else waiting.set(who, [go]);
      });
    try {
      return await work();
    } finally {
      next();
    }
  };
}
