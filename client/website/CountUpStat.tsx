import { useRef } from 'react';
import { formatCount } from '../kit/format.ts';
import { useCountUp } from '../kit/useCountUp.ts';
import { useInView } from '../kit/useInView.ts';
import { revealsOnScroll } from './useReveal.ts';

/** A figure such as "20+" or "24/7" that counts up when it is first seen. */
export function CountUpStat({ text }: { text: string }) {
  // "24/7" splits into "24" and "/7", and only the 24 counts up. A text that does not begin with a
  // digit gives no match, so digits stays undefined and the text is shown unchanged.
  const [, digits, rest] = /^(\d+)([\s\S]*)$/.exec(text) ?? [];
  const figure = useRef<HTMLSpanElement>(null);
  // The target stays 0 until the figure is in view, which holds the count back until then. Where
  // revealsOnScroll says no, the counted value is ignored and the final digits stand there at
  // once.
  const shown = useCountUp(useInView(figure, 0.4) ? Number(digits ?? 0) : 0, 1_100);
  return (
    <span ref={figure} className="tabular-nums">
      {digits === undefined ? text : `${formatCount(revealsOnScroll() ? Math.round(shown) : digits)}${rest}`}
    </span>
  );
}
