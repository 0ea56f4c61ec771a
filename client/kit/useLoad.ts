import { useCallback, useEffect, useRef, useState } from 'react';
import { firstState, type Loaded, loader } from './loads.ts';

/**
 * Loads what a screen shows, again whenever one of `inputs` changes. Screens that give the same `key` share the last
 * result: the next one starts with it and refreshes it in the background.
 */
export function useLoad<T>(load: () => Promise<T>, inputs: readonly unknown[] = [], key?: string) {
  const [state, setState] = useState(() => ({ key, ...firstState<T>(key) }));
  if (state.key !== key) setState({ key, ...firstState<T>(key) });

  const show = (change: Partial<Loaded<T>>) => setState((before) => ({ ...before, ...change }));
  const run = useRef<ReturnType<typeof loader<T>>>(undefined);
  run.current ??= loader<T>(show);
  const newest = useRef(load);
  newest.current = load;

  const reload = useCallback(() => run.current!(() => newest.current(), key), [key]);
  useEffect(() => void reload(), [reload, ...inputs]);

  return { data: state.data, error: state.error, loading: state.loading, reload };
}
