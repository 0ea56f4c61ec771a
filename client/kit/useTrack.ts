import { useRef, useState } from 'react';
import { scrollBehavior } from '../frame/motion.ts';

/** A row of slides as wide as the row itself, and the one in view. */
export function useTrack() {
  const track = useRef<HTMLDivElement>(null);
  const [at, setAt] = useState(0);
  const place = () => {
    const { scrollLeft, clientWidth } = track.current!;
    return Math.round(scrollLeft / Math.max(1, clientWidth));
  };
  return {
    at,
    track,
    place,
    onScroll: () => setAt(place()),
    goTo: (slide: number) =>
      track.current?.scrollTo({ left: slide * track.current.clientWidth, behavior: scrollBehavior() }),
  };
}
