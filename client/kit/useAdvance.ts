import { useCallback, useEffect, useRef } from 'react';
import { useMedia } from './useMedia.ts';

/**
 * Moves something on by itself every so often, while the page is looked at and the person wants motion. What comes
 * back makes it rest for so many milliseconds, as after a touch.
 */
export function useAdvance(step: () => void, every: number, on = true) {
  const still = useMedia('(prefers-reduced-motion: reduce)');
  const restUntil = useRef(0);
  const newest = useRef(step);
  newest.current = step;

  useEffect(() => {
    if (!on || still) return;
    const timer = setInterval(() => {
      if (!document.hidden && Date.now() >= restUntil.current) newest.current();
    }, every);
    return () => clearInterval(timer);
  }, [every, on, still]);

  return useCallback((ms: number) => {
    restUntil.current = Date.now() + ms;
  }, []);
}
