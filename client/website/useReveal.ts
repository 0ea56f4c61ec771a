import { useEffect, useRef } from 'react';
import { prefersReducedMotion } from '../frame/motion.ts';

/** Whether to wait until something is seen before it shows. */
export const revealsOnScroll = () => 'IntersectionObserver' in window && !prefersReducedMotion();

/** Goes on a page's root: everything below with the class `lp-rv` moves into place once it is seen. */
export function useReveal<Root extends HTMLElement = HTMLDivElement>() {
  const root = useRef<Root>(null);
  useEffect(() => {
    const hidden = [...(root.current?.querySelectorAll('.lp-rv') ?? [])];
    if (!revealsOnScroll()) {
      for (const element of hidden) element.classList.add('in');
      return;
    }
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) {
          if (!isIntersecting) continue;
          target.classList.add('in');
          observer.unobserve(target);
        }
      },
      { threshold: 0.12, rootMargin: '0px 0px -40px' },
    );
    for (const element of hidden) observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return root;
}
