import { useCallback, useEffect, useRef, useState } from 'react';
import { screenDataCache, sessionNumber } from '../frame/caches.ts';

let calls = 0;
/** Which call the kept result of a key comes from: an older one that answers later must not replace it. */
const keptFrom = new Map<string, number>();

interface Loaded<T> {
  data: T | null;
  /** Empty when there is none. The data of the last success stays beside it. */
  error: string;
  loading: boolean;
}

function atFirst<T>(key?: string): Loaded<T> {
  const kept = key !== undefined && screenDataCache.has(key);
  return { data: kept ? (screenDataCache.get(key) as T) : null, error: '', loading: !kept };
}

/**
 * Loads what a screen shows, again whenever one of `inputs` changes. Screens that give the same `key` share the last
 * result: the next one starts with it and refreshes it in the background.
 */
export function useLoad<T>(load: () => Promise<T>, inputs: readonly unknown[] = [], key?: string) {
  const [state, setState] = useState(() => atFirst<T>(key));
  const latestLoad = useRef(load);
  latestLoad.current = load;
  const latestCall = useRef(0);

  const reload = useCallback(async () => {
    calls += 1;
    const call = calls;
    const session = sessionNumber();
    latestCall.current = call;
    const show = (change: Partial<Loaded<T>>) => {
      if (latestCall.current === call) setState((before) => ({ ...before, ...change }));
    };

    show(key !== undefined && screenDataCache.has(key) ? { error: '' } : { error: '', loading: true });
    try {
      const data = await latestLoad.current();
      if (key !== undefined && session === sessionNumber() && call > (keptFrom.get(key) ?? 0)) {
        keptFrom.set(key, call);
        screenDataCache.set(key, data);
      }
      show({ data, loading: false });
    } catch (failure) {
      show({ error: messageOf(failure), loading: false });
    }
  }, [key]);

  useEffect(() => void reload(), [reload, ...inputs]);

  return { ...state, reload };
}

export const messageOf = (failure: unknown) =>
  (failure instanceof Error && failure.message) || 'Something went wrong. Please try again.';
