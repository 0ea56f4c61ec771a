import { useEffect, useRef } from 'react';

/** The field to type into. It waits a moment, since the frame takes the focus away when the route changes. */
export function useFirstFocus() {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    const frame = requestAnimationFrame(() => field.current?.focus({ preventScroll: true }));
    return () => cancelAnimationFrame(frame);
  }, []);
  return field;
}
