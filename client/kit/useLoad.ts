import { useCallback, useEffect, useRef, useState } from 'react';
import { differ, firstState, type Loaded, loader } from './loads.ts';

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
  const newest = useRef({ load, inputs });
  newest.current = { load, inputs };

  const reload = useCallback(
    () => run.current!(() => newest.current.load(), key, newest.current.inputs),
    [key],
  );
  useEffect(() => void reload(), [reload, ...inputs]);

  /** The data is still that of the inputs before: it stands dimmed until the new one is there. */
  const stale = key === undefined && state.data !== null && differ(state.of, inputs);
  return { data: state.data, error: state.error, loading: state.loading, stale, reload };
}
