/*
 * Sets the security promise beside a list of points from SAFETY_POINTS, on a dark panel with a
 * large faint shield behind both.
 */
import { Check, ShieldCheck } from 'lucide-react';
import type { CSSProperties } from 'react';
import { SAFETY_POINTS } from '../page-content.ts';

/**
 * The shield is absolutely positioned and would be painted over ordinary content, so the header
 * and the list are `relative` and, coming later in the markup, lie above it. overflow-hidden cuts
 * off the part that sticks out of the panel. Each point is its own key and must be unique.
 */
export const Safety = () => (
  <section className="lp-section">
    <div className="lp-deep lp-rv relative grid gap-7 overflow-hidden rounded-sheet px-5 py-8 text-white wide:px-10 wide:py-12 side:grid-cols-2 side:items-center side:gap-12">
      <ShieldCheck
        aria-hidden
        strokeWidth={0.7}
        className="absolute -right-14 -bottom-20 size-80 text-white/10 side:right-auto side:left-44"
      />
      <header className="relative">
        <p className="mb-2 font-semibold text-[#5eead4] text-dense">Security</p>
        <h2 className="lp-title text-balance font-semibold">
          Your money and your customers' data, <span className="text-[#5eead4]">protected</span>
        </h2>
      </header>
      <ul className="relative grid gap-2.5">
        {SAFETY_POINTS.map((point, place) => (
          <li
            key={point}
            style={{ '--i': place } as CSSProperties}
            className="lp-rv flex items-center gap-3 rounded-field bg-white/10 px-4 py-3 font-medium"
          >
            <Check aria-hidden strokeWidth={3} className="size-4.5 shrink-0 text-[#5eead4]" />
            {point}
          </li>
        ))}
      </ul>
    </div>
  </section>
);
