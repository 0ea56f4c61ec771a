import { useEffect, useState } from 'react';
import { revealsOnScroll } from '../useReveal.ts';

/** The section that last came to the height at which one reads. At first that is the first one. */
export function useActiveSection(ids: string[]): string {
  const [active, setActive] = useState(ids[0] ?? '');
  const names = ids.join(' ');
  useEffect(() => {
    if (!revealsOnScroll()) return;
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) if (isIntersecting) setActive(target.id);
      },
      { rootMargin: '-20% 0px -70%' },
    );
    for (const id of names.split(' ')) {
      const section = document.getElementById(id);
      if (section) observer.observe(section);
    }
    return () => observer.disconnect();
  }, [names]);
  return active;
}
