import { useCallback, useMemo } from 'react';
import { useSearchParams } from 'react-router';

/**
 * What a screen shows, kept in its address: a view can be shared, and the way back leads through the views before it.
 * `usual` holds the values that the address leaves out; give one that stays the same.
 */
export function useAddress<Key extends string>(usual: Readonly<Record<Key, string>>) {
  const [query, setQuery] = useSearchParams();
  const values = useMemo(() => {
    const keys = Object.keys(usual) as Key[];
    return Object.fromEntries(keys.map((key) => [key, query.get(key) ?? usual[key]])) as Record<Key, string>;
  }, [query, usual]);

  /** `aside` is for what is no view of its own, such as an opened row. */
  const change = useCallback(
    (changes: Partial<Record<Key, string>>, { aside = false } = {}) =>
      setQuery(
        (before) => {
          const next = new URLSearchParams(before);
          for (const [key, value] of Object.entries(changes) as [Key, string][])
            if (value === usual[key]) next.delete(key);
            else next.set(key, value);
          return next;
        },
        { replace: aside },
      ),
    [setQuery, usual],
  );
  return [values, change] as const;
}
