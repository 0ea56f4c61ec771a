import { type RefObject, useEffect, useState } from 'react';

/**
 * Whether the element is on the screen; always, where the browser cannot tell. With `once`, whether so large a part
 * of it has ever been there.
 */
export function useInView(element: RefObject<Element | null>, once?: number): boolean {
  const [seen, setSeen] = useState(!('IntersectionObserver' in window));
  useEffect(() => {
    if (!element.current || !('IntersectionObserver' in window)) return;
    const observer = new IntersectionObserver(
      (entries) => {
        const { isIntersecting } = entries.at(-1)!;
        setSeen(isIntersecting);
        if (isIntersecting && once !== undefined) observer.disconnect();
      },
      { threshold: once ?? 0 },
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element, once]);
  return seen;
}
