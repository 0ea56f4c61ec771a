import { type ReactNode, useRef } from 'react';
import { scrollBehavior } from '../frame/motion.ts';
import { useAdvance } from './useAdvance.ts';
import { useInView } from './useInView.ts';

const GAP = 10;

interface Props {
  /** Milliseconds from one item to the next, and of rest after a touch. */
  every?: number;
  afterTouch?: number;
  children: ReactNode;
}

/** A row that shows by itself what does not fit, one item after the other. */
export function AutoScrollRow({ every = 3_200, afterTouch = 8_000, children }: Props) {
  const row = useRef<HTMLDivElement>(null);
  const rest = useAdvance(
    () => {
      const { scrollLeft, scrollWidth, clientWidth, firstElementChild } = row.current!;
      const most = scrollWidth - clientWidth;
      if (!firstElementChild || most <= 4) return;
      const left =
        scrollLeft >= most - 4 ? 0 : scrollLeft + firstElementChild.getBoundingClientRect().width + GAP;
      row.current!.scrollTo({ left, behavior: scrollBehavior() });
    },
    every,
    useInView(row),
  );
  const touched = () => rest(afterTouch);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices that somebody is busy with its items
    <div
      ref={row}
      onTouchStart={touched}
      onPointerDown={touched}
      onWheel={touched}
      onKeyUp={touched}
      className="scroll-quiet -mx-4 flex gap-2.5 overflow-x-auto px-4 py-1 *:shrink-0"
    >
      {children}
    </div>
  );
}
