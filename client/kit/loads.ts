import { screenDataCache, sessionNumber } from '../frame/caches.ts';

// What `useLoad` does, without React.

export interface Loaded<T> {
  data: T | null;
  /** Empty when there is none. The data of the last success stays beside it. */
  error: string;
  loading: boolean;
}

let calls = 0;
/** Which call the kept result of a key comes from. */
const keptFrom = new Map<string, number>();

const isKept = (key?: string): key is string => key !== undefined && screenDataCache.has(key);

export const firstState = <T>(key?: string): Loaded<T> => ({
  data: isKept(key) ? (screenDataCache.get(key) as T) : null,
  error: '',
  loading: !isKept(key),
});

/**
 * Loads again and again for one screen. An answer that comes after that of a later call is dropped, and one that comes
 * after the session has ended is not kept for the next person.
 */
export function loader<T>(show: (change: Partial<Loaded<T>>) => void) {
  let latest = 0;
  return async (load: () => Promise<T>, key?: string) => {
    calls += 1;
    const call = calls;
    const session = sessionNumber();
    latest = call;

    show(isKept(key) ? { error: '' } : { error: '', loading: true });
    try {
      const data = await load();
      if (key !== undefined && session === sessionNumber() && call > (keptFrom.get(key) ?? 0)) {
        keptFrom.set(key, call);
        screenDataCache.set(key, data);
      }
      if (latest === call) show({ data, error: '', loading: false });
    } catch (failure) {
      if (latest === call) show({ error: messageOf(failure), loading: false });
    }
  };
}

export const messageOf = (failure: unknown) =>
  (failure instanceof Error && failure.message) || 'Something went wrong. Please try again.';
