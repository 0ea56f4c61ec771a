import { useEffect, useRef } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';

/** Brings a card into view once it has risen into its place. */
export function useInView() {
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    const show = () => card.current?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
    const timer = setTimeout(show, 180);
    return () => clearTimeout(timer);
  }, []);
  return card;
}
