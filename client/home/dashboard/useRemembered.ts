import { useEffect, useState } from 'react';
import { localStore, parsed } from '../../frame/storage.ts';

/** The last known value until there is a new one, so that the screen starts in the shape that it will have. */
export function useRemembered<T>(place: string, value: T | null): T | null {
  const [kept] = useState(() => parsed(localStore.get(place)) as T | null);
  useEffect(() => {
    if (value !== null) localStore.set(place, JSON.stringify(value));
  }, [place, value]);
  return value ?? kept;
}
