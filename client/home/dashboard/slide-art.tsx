/*
 * Holds the drawings for the service slides as ready-made elements, looked up by the slide's key.
 * They are built once when the module loads and used again on each render, so they can hold no
 * state or colours of a particular slide. A key without a drawing gives undefined, and the slide
 * then shows its text alone. SVG paints in the order written, so the later shapes lie on top: the
 * white bank card over the blue one, and each coin of the loans stack over the one below.
 */
import type { ReactNode } from 'react';

/**
 * Must stand above SLIDE_ART, which calls it while the module loads. Shapes are placed on a field
 * 120 wide and 88 high; the svg has no size of its own, so the slide's span sets the width and the
 * drawing scales with it. `fill="none"` passes down to the shapes, so a line drawn with a stroke
 * alone stays open, and a shape that should be filled must name its colour.
 */
const drawing = (content: ReactNode) => (
  <svg viewBox="0 0 120 88" fill="none" role="presentation">
    {content}
  </svg>
);

/** What stands on a service's slide, by the slide's key. */
export const SLIDE_ART: Partial<Record<string, ReactNode>> = {
  cards: drawing(
    <>
      <g transform="rotate(-14 60 44)">
        <rect x="22" y="14" width="74" height="46" rx="7" fill="#93c5fd" />
        <rect x="22" y="23" width="74" height="9" fill="#1e3a8a" />
      </g>
      <g transform="rotate(8 62 52)">
        <rect x="28" y="30" width="74" height="46" rx="7" fill="#fff" />
        <rect x="36" y="39" width="13" height="10" rx="2.5" fill="#fbbf24" />
        <rect x="36" y="59" width="34" height="4" rx="2" fill="#93c5fd" />
        <rect x="36" y="66" width="22" height="4" rx="2" fill="#bfdbfe" />
        <circle cx="91" cy="65" r="5" fill="#1d4ed8" />
        <circle cx="85" cy="65" r="5" fill="#60a5fa" />
      </g>
      <path d="M103 6l2.6 7 7 2.6-7 2.6-2.6 7-2.6-7-7-2.6 7-2.6z" fill="#fde68a" />
    </>,
  ),
  loans: drawing(
    <>
      {[70, 60, 50].map((y) => (
        <g key={y}>
          <rect x="16" y={y} width="42" height="11" rx="5.5" fill="#f59e0b" />
          <rect x="16" y={y - 2} width="42" height="9" rx="4.5" fill="#fcd34d" />
        </g>
      ))}
      <circle cx="74" cy="54" r="21" fill="#fff" />
      <circle cx="74" cy="54" r="16.5" stroke="#15803d" strokeWidth="2" />
      <path
        d="M67 46h14M67 51.5h14M70 46c8 0 8 11 0 11h-3l10 9"
        stroke="#15803d"
        strokeWidth="2.6"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <path
        d="M66 26l16-6 12 4 16-15M100 8h11v11"
        stroke="#bbf7d0"
        strokeWidth="4"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </>,
  ),
  travel: drawing(
    <>
      <path
        d="M8 66C28 36 46 68 70 40"
        stroke="#a5f3fc"
        strokeWidth="2.5"
        strokeDasharray="1 6"
        strokeLinecap="round"
      />
      <path
        d="M68 42l38-30c5-4 10 1 6 6L86 58l4 22-6 4-10-19-11 9 1 9-4 3-5-12-12-5 3-4 9 1 10-11-19-10 4-6z"
        fill="#fff"
        transform="translate(14 -2) scale(.84)"
      />
      <path d="M8 82a9 9 0 0 1 10-9 12 12 0 0 1 23 2 7 7 0 0 1 5 7z" fill="#cffafe" />
    </>,
  ),
  ott: drawing(
    <>
      <rect x="14" y="12" width="92" height="56" rx="8" fill="#fff" />
      <rect x="20" y="18" width="80" height="44" rx="4" fill="#fda4af" />
      <circle cx="60" cy="40" r="14" fill="#fff" />
      <path d="M56 33l11 7-11 7z" fill="#be123c" />
      <path d="M46 78h28M60 68v10" stroke="#fff" strokeWidth="5" strokeLinecap="round" />
    </>,
  ),
  games: drawing(
    <>
      <path
        d="M36 24h48c16 0 24 14 26 36 1 16-14 20-22 8l-6-8H38l-6 8C24 80 9 76 10 60c2-22 10-36 26-36z"
        fill="#fff"
      />
      <path d="M38 36v14M31 43h14" stroke="#6d28d9" strokeWidth="5" strokeLinecap="round" />
      <circle cx="82" cy="36" r="4" fill="#fbbf24" />
      <circle cx="82" cy="50" r="4" fill="#22c55e" />
      <circle cx="75" cy="43" r="4" fill="#38bdf8" />
      <circle cx="89" cy="43" r="4" fill="#f43f5e" />
    </>,
  ),
};
