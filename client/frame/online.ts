/*
 * Lets a component follow the browser's connection state: React listens through `watch` and reads
 * `navigator.onLine` again after either window event.
 */
import { useSyncExternalStore } from 'react';

function watch(changed: () => void) {
  window.addEventListener('online', changed);
  window.addEventListener('offline', changed);
  return () => {
    window.removeEventListener('online', changed);
    window.removeEventListener('offline', changed);
  };
}

/** True while the device reports a connection. */
export const useOnlineStatus = () => useSyncExternalStore(watch, () => navigator.onLine);
