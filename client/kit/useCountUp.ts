import { useEffect, useState } from 'react';
import { prefersReducedMotion } from '../frame/motion.ts';

/** A figure on its way from 0 to the goal, slowing down; anew for another goal. */
export function useCountUp(goal: number, ms: number): number {
  const [shown, setShown] = useState(0);
  useEffect(() => {
    if (goal === 0 || prefersReducedMotion()) return setShown(goal);
    const start = performance.now();
    let frame = 0;
    function count() {
      const part = Math.min(1, (performance.now() - start) / ms);
      setShown(goal * (1 - (1 - part) ** 3));
      if (part < 1) frame = requestAnimationFrame(count);
    }
    count();
    return () => cancelAnimationFrame(frame);
  }, [goal, ms]);
  return shown;
}
