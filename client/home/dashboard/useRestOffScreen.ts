import { useEffect } from 'react';

/** Marks a block that moves by itself. */
export const MOVING = { 'data-moving': '' };

/** What moves below the fold rests until it comes into view. Looks again when `seen` changes. */
export function useRestOffScreen(seen: unknown) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: other blocks stand on the page then
  useEffect(() => {
    if (!('IntersectionObserver' in window)) return;
    const observer = new IntersectionObserver(
      (blocks) => {
        for (const { target, isIntersecting } of blocks) target.classList.toggle('kv-off', !isIntersecting);
      },
      { rootMargin: '80px' },
    );
    const waiting = setTimeout(() => {
      for (const block of document.querySelectorAll('[data-moving]')) observer.observe(block);
    }, 600);
    return () => {
      clearTimeout(waiting);
      observer.disconnect();
    };
  }, [seen]);
}
