import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';

let left: { visit: string; value: unknown } | undefined;

/** State that is there again when the person comes back to this page, say from an invoice. A new visit starts anew. */
export function useKept<T extends object>(fresh: () => T) {
  const { key, search } = useLocation();
  const visit = key + search;
  const [value, set] = useState(() => (left?.visit === visit ? (left.value as T) : fresh()));
  useEffect(() => {
    left = { visit, value };
  }, [visit, value]);
  return [value, (changes: Partial<T>) => set((before) => ({ ...before, ...changes }))] as const;
}
