import { screenDataCache, sessionNumber } from '../frame/caches.ts';

// What `useLoad` does, without React.

export interface Loaded<T> {
  data: T | null;
  /** Empty when there is none. The data of the last success stays beside it, unless that was for other inputs. */
  error: string;
  loading: boolean;
  /** The inputs that the data was loaded for. */
  of?: Inputs;
}

type Inputs = readonly unknown[];

export const differ = (one: Inputs | undefined, other: Inputs) =>
  one?.some((input, at) => !Object.is(input, other[at])) ?? false;

/** Nothing of it is there yet. What stands below it and waits as well is not pushed away from under a finger. */
export const isAwaited = ({ data, loading }: Pick<Loaded<unknown>, 'data' | 'loading'>) =>
  data === null && loading;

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
  let shownFor: Inputs | undefined;
  return async (load: () => Promise<T>, key?: string, inputs: Inputs = []) => {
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
      if (latest !== call) return;
      shownFor = inputs;
      show({ data, error: '', loading: false, of: inputs });
    } catch (failure) {
      // Today's rows must not stand under "Yesterday".
      const gone = key === undefined && differ(shownFor, inputs) && { data: null };
      if (latest === call) show({ error: messageOf(failure), loading: false, ...gone });
    }
  };
}

/** The person has thought better of it. Nothing went wrong, so there is nothing to read. */
export class CalledOff extends Error {}

export function messageOf(failure: unknown): string {
  if (failure instanceof CalledOff) return '';
  return (failure instanceof Error && failure.message) || 'Something went wrong. Please try again.';
}
