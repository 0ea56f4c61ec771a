/*
 * Draws the pictures for the recharge headings as inline SVG. Art sets the shared 120 by 64
 * canvas, the white outline and the size, and each drawing overrides fill or stroke where it
 * differs. Shapes are painted in order, so a later one covers an earlier one.
 */
import type { ReactNode } from 'react';

// Small drawings beside the first question of a recharge. They say nothing that the words do not.

const Art = ({ children }: { children: ReactNode }) => (
  <svg
    aria-hidden="true"
    viewBox="0 0 120 64"
    fill="none"
    stroke="#fff"
    strokeWidth="3"
    strokeLinecap="round"
    className="h-10 w-auto shrink-0 wide:h-20"
  >
    {children}
  </svg>
);

/**
 * Drawn with radius 8 around its own origin, then scaled and moved to x and y. With r = 7 the
 * scale is 0.875, so the sign and its line width shrink along with the rim.
 */
const Coin = ({ x, y, r = 8 }: { x: number; y: number; r?: number }) => (
  <g transform={`translate(${x} ${y}) scale(${r / 8})`}>
    <circle r="8" fill="#f0b457" stroke="none" />
    <path d="M-3-4h6M-3-1h6M-2-4c5 0 5 6-1 6l4 4" stroke="#5b3a00" strokeWidth="1.6" strokeLinejoin="round" />
  </g>
);

/**
 * A phone between waves. The sign must follow the white square that it stands on, or the square
 * would hide it.
 */
export const MobileHeroArt = () => (
  <Art>
    <rect x="43" y="3" width="34" height="58" rx="7" fill="#ffffff22" />
    <rect x="50" y="18" width="20" height="20" rx="5" fill="#fff" stroke="none" />
    <path
      d="M56 23h9M56 27h9M57 23c7 0 7 8-1 8l6 5"
      stroke="#0f766e"
      strokeWidth="2"
      strokeLinejoin="round"
    />
    <path d="M55 53h10" />
    <path d="M34 24q-5 8 0 16M26 19q-9 13 0 26M86 24q5 8 0 16M94 19q9 13 0 26" opacity=".75" />
    <Coin x={16} y={14} r={7} />
    <Coin x={107} y={50} />
  </Art>
);

/**
 * A screen with a play mark, and a dish with its waves at the right.
 */
export const DthHeroArt = () => (
  <Art>
    <rect x="12" y="14" width="58" height="38" rx="6" fill="#ffffff22" />
    <path d="M30 60h22" />
    <path d="m37 25 12 8-12 8z" fill="#fff" strokeLinejoin="round" />
    <path d="M84 30a17 17 0 0 0 24 24zM96 42l8-8M94 56l-4 5h14" strokeLinejoin="round" fill="#ffffff22" />
    <path d="M104 25q8 1 9 9M105 17q15 1 16 16" opacity=".75" />
    <Coin x={84} y={12} r={7} />
  </Art>
);

/**
 * The right side of the card is at x = 90. The coins beside it begin at 100 - 6 = 94 and 100 - 8 =
 * 92, so they stay clear of it.
 */
export const GiftCardArt = () => (
  <Art>
    <rect x="24" y="10" width="66" height="44" rx="8" fill="#ffffff22" />
    <path d="M24 26h66" opacity=".6" />
    <path d="m50 32 14 8-14 8z" fill="#fff" strokeLinejoin="round" />
    <Coin x={16} y={20} r={7} />
    <Coin x={100} y={14} r={6} />
    <Coin x={100} y={48} />
  </Art>
);
