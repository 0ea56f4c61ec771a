import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { forgetWithSession } from '../frame/caches.ts';

/** By the visit of a page, which the way back repeats. */
const left = new Map<string, unknown>();
forgetWithSession(() => left.clear());

/**
 * State that is there again when the person comes back to this page, say from an order. A new visit starts anew. `name`
 * tells it from others of the page.
 */
export function useKept<T extends object>(fresh: () => T, name = '') {
  const { key, pathname, search } = useLocation();
  const visit = key + pathname + search + name;
  const [value, set] = useState(() => (left.get(visit) as T | undefined) ?? fresh());
  useEffect(() => {
    left.set(visit, value);
  }, [visit, value]);
  return [value, (changes: Partial<T>) => set((before) => ({ ...before, ...changes }))] as const;
}
