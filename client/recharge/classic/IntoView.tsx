import { type ReactNode, useEffect, useRef } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';

/** What a button far above has opened comes into view by itself. */
export function IntoView({ children }: { children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => void place.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'start' }), []);
  return (
    <div ref={place} className="scroll-mt-4">
      {children}
    </div>
  );
}
