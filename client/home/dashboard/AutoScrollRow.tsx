/*
 * Moves a horizontal row on by one item at each tick and returns to the start after the end. A
 * touch, press or wheel turn asks for a longer rest.
 */
import { type ReactNode, useRef } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { useAdvance } from './useAdvance.ts';

/**
 * Must match the gap-2.5 class below, which is 10px at the usual root size.
 */
const GAP = 10;
const AFTER_TOUCH = 8_000;

/** A row that shows by itself what does not fit, one item after the other. */
export function AutoScrollRow({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  const rest = useAdvance(() => {
    const { scrollLeft, scrollWidth, clientWidth, firstElementChild } = row.current!;
    const most = scrollWidth - clientWidth;
    if (!firstElementChild || most <= 4) return;
    // With items 112 wide the row goes to 0, 122, 244. The 4px allowance catches positions that
    // stop just short of the end.
    const left =
      scrollLeft >= most - 4 ? 0 : scrollLeft + firstElementChild.getBoundingClientRect().width + GAP;
    row.current!.scrollTo({ left, behavior: scrollBehavior() });
  }, 3_200);
  const touched = () => rest(AFTER_TOUCH);
  return (
    <div
      ref={row}
      onTouchStart={touched}
      onPointerDown={touched}
      onWheel={touched}
      className="scroll-quiet -mx-4 flex gap-2.5 overflow-x-auto px-4 py-1 *:shrink-0"
    >
      {children}
    </div>
  );
}
