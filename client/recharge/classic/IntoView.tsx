import { type ReactNode, useEffect, useRef } from 'react';

/** What a button far above has opened comes into view by itself. */
export function IntoView({ children }: { children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => void place.current?.scrollIntoView({ behavior: 'smooth', block: 'start' }), []);
  return (
    <div ref={place} className="scroll-mt-4">
      {children}
    </div>
  );
}
