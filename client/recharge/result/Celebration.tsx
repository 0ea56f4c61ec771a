/*
 * Shows coloured pieces of random place, size and timing and buzzes the phone once, where the
 * browser can. It is hidden from screen readers and stays until the parent removes it.
 */
import { useEffect, useState } from 'react';
import './celebration.css';

const COLORS = ['#0d9488', '#f59e0b', '#ec4899', '#6366f1', '#22c55e', '#ef4444', '#0ea5e9'];
const PIECES = 48;
/**
 * Milliseconds, by turns buzzing and pausing: two short buzzes, then a long one.
 */
const BUZZ = [35, 55, 35, 55, 120];

const between = (least: number, most: number) => least + Math.random() * (most - least);

function piece(at: number) {
  const width = between(6, 12);
  // Every third piece is an oval, as its height is 1.6 times its width: 10 wide makes 16 high.
  return {
    left: `${between(0, 100)}%`,
    width,
    height: width * 1.6,
    background: COLORS[at % COLORS.length],
    borderRadius: at % 3 === 0 ? '50%' : 2,
    rotate: `${between(0, 360)}deg`,
    animationDelay: `${between(0, 0.5)}s`,
    animationDuration: `${between(2.2, 3.6)}s`,
  };
}

/** Shop and customer notice from the corner of an eye that it worked. */
export function Celebration() {
  // The initializer draws the random values once; drawn in the render, they would make the pieces
  // jump at each update.
  const [pieces] = useState(() => Array.from({ length: PIECES }, (_, at) => piece(at)));
  useEffect(() => void navigator.vibrate?.(BUZZ), []);
  return (
    <div aria-hidden className="celebration">
      {pieces.map((style, at) => (
        <span key={at} style={style} />
      ))}
    </div>
  );
}
