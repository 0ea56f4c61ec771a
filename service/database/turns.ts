type Line = { busy: number; waiting: Array<() => void> };

/**
 * Lines by name: in each, so many works run at a time, and further ones wait in the order in which they came. Every request
 * passes here, so nothing more is made for it than it needs.
 */
export function lines(most: number) {
  const by_name = new Map<unknown, Line>();
  const begin = (name: unknown): Line => {
    const line = { busy: 0, waiting: [] };
    by_name.set(name, line);
    return line;
  };
  /** The work is an async function: it never throws before it gives its promise. */
  return <T>(name: unknown, work: () => Promise<T>): Promise<T> => {
    const line = by_name.get(name) ?? begin(name);
    const leave = () => {
      // Whoever is next takes over the place.
      const next = line.waiting.shift();
      if (next) next();
      else if (--line.busy === 0) by_name.delete(name);
    };
    const go = () => {
      const done = work();
      done.then(leave, leave);
      return done;
    };
    if (line.busy === most) return new Promise<void>((next) => line.waiting.push(next)).then(go);
    line.busy++;
    return go();
  };
}
