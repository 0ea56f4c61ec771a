/*
 * Draws the pull indicator: a ring that fills with the distance pulled, the logo turning along
 * with it, and a line of text. followPulls watches the gesture and reports distance and refreshing
 * state through show; this component only renders what it is told.
 */
import { useEffect, useState } from 'react';
import { AT_REST, followPulls, RELEASE_AT } from './pull-to-refresh.ts';

const RADIUS = 26;
/**
 * The ring's circumference, about 163.4 units. The dash is as long as the whole ring, and its
 * offset hides the part not yet reached: halfway to release, 81.7 units stay hidden.
 */
const ROUND = 2 * Math.PI * RADIUS;
/**
 * Delays in milliseconds that spread three waves evenly over their 1200 ms animation.
 */
const WAVES = [0, 400, 800];

/** In the installed app, pulling the page down at its top reloads it. */
export function PullToRefresh() {
  const [{ px, refreshing }, show] = useState(AT_REST);
  // What followPulls returns serves as the effect's cleanup, and the empty list starts it once per
  // mount.
  useEffect(() => followPulls(show), []);
  // A refresh keeps the indicator up even when the distance is back at 0.
  if (!px && !refreshing) return null;

  // Capped at 1, so pulling past RELEASE_AT neither overfills the ring nor breaks the exact
  // comparison below.
  const part = Math.min(1, px / RELEASE_AT);
  const ready = part === 1;
  // The indicator sits 24 pixels above its pulled distance, so it slides in from the top edge. The
  // ring is turned by -90 degrees because an SVG circle starts at three o'clock, and this one
  // should fill from the top.
  return (
    <div
      role="status"
      className="pointer-events-none fixed inset-x-0 top-0 z-50 flex flex-col items-center gap-2"
      style={{ transform: `translateY(${px - 24}px)` }}
    >
      <div className="relative size-15 rounded-full bg-card shadow-lift">
        {refreshing &&
          WAVES.map((delay) => (
            <span
              key={delay}
              className="absolute inset-0 animate-ping rounded-full bg-brand opacity-20"
              style={{ animationDelay: `${delay}ms`, animationDuration: '1200ms' }}
            />
          ))}
        <svg className="absolute inset-0 -rotate-90" viewBox="0 0 60 60" aria-hidden="true">
          <circle
            cx="30"
            cy="30"
            r={RADIUS}
            className={`fill-none ${ready ? 'stroke-brand' : 'stroke-faint'}`}
            strokeWidth="4"
            strokeLinecap="round"
            strokeDasharray={ROUND}
            strokeDashoffset={ROUND * (1 - part)}
          />
        </svg>
        <img
          className="absolute inset-3.5 size-8 rounded-full"
          src="/brand/kavro-icon.png"
          alt=""
          style={{ transform: refreshing ? undefined : `rotate(${px * 3.2}deg)` }}
        />
      </div>
      <p className="rounded-full bg-card px-3 py-1 text-sm font-semibold text-soft shadow-card">
        {refreshing ? 'Refreshing…' : ready ? 'Release to refresh' : 'Pull to refresh'}
      </p>
    </div>
  );
}
