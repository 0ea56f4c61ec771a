import { useLayoutEffect, useState } from 'react';

/** What is left, as "4:05". */
export function formatCountdown(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1_000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** The time, renewed every second while somebody looks at it. */
export function useNowClock(active: boolean): number {
  const [now, setNow] = useState(Date.now);
  // Before it is drawn: the last time may be minutes old.
  useLayoutEffect(() => {
    if (!active) return;
    setNow(Date.now());
    const timer = setInterval(() => setNow(Date.now()), 1_000);
    return () => clearInterval(timer);
  }, [active]);
  return now;
}
