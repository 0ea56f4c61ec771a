import { useCallback, useMemo, useState } from 'react';

type Key = string | number;

/** The ticked rows of a list, by their keys. They stay ticked through other filters and pages. */
export function useTicks() {
  const [keys, setKeys] = useState<ReadonlySet<Key>>(new Set());
  const set = useCallback(
    (some: readonly Key[], ticked: boolean) =>
      setKeys(
        (before) => new Set(ticked ? [...before, ...some] : [...before].filter((key) => !some.includes(key))),
      ),
    [],
  );
  return useMemo(() => ({ keys, set, clear: () => setKeys(new Set()) }), [keys, set]);
}

export type Ticks = ReturnType<typeof useTicks>;
