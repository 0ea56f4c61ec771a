import { useCallback, useSyncExternalStore } from 'react';

/** Follows a media query as the window changes. */
export function useMedia(query: string) {
  const watch = useCallback(
    (changed: () => void) => {
      const media = window.matchMedia(query);
      media.addEventListener('change', changed);
      return () => media.removeEventListener('change', changed);
    },
    [query],
  );
  return useSyncExternalStore(watch, () => window.matchMedia(query).matches);
}

/** Too narrow for tables. */
export const useNarrow = () => useMedia('(max-width: 719px)');
