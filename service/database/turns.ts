type Line = { busy: number; waiting: Array<() => void> };

/** Lines by name: in each, so many works run at a time, and further ones wait in the order in which they came. */
export function lines(most: number) {
  const by_name = new Map<unknown, Line>();
  return async <T>(name: unknown, work: () => Promise<T>): Promise<T> => {
    const line = by_name.get(name) ?? { busy: 0, waiting: [] };
    by_name.set(name, line);
    if (line.busy < most) line.busy++;
    else await new Promise<void>((go) => line.waiting.push(go));
    try {
      return await work();
    } finally {
      // Whoever is next takes over the place.
      const next = line.waiting.shift();
      if (next) next();
      else if (--line.busy === 0) by_name.delete(name);
    }
  };
}
