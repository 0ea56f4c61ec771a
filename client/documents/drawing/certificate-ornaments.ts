/*
 * Holds the size of the certificate and draws what surrounds its words: the ground with frames and
 * corners, plaques, laurels, a divider and the seal. The ground covers the whole paper and so has
 * to be drawn first; the other ornaments are laid over it. Shapes that repeat are drawn around a
 * moved, mirrored or turned origin, which around() undoes afterwards. Several outlines stroke the
 * path left by the shape just before them, so those pairs must stay together.
 */
import { disc, font, type Ink, plate, write } from '../../receipt/picture-parts.ts';
import { AMBER, TEAL } from './canvas.ts';
import {
  around,
  gradient,
  line,
  outline,
  polygon,
  ring,
  star,
  TURN,
  times,
  wash,
  watermark,
  waves,
} from './shapes.ts';

export const [WIDTH, HEIGHT] = [1754, 1240];
export const CENTRE = WIDTH / 2;

const CREAM = '#fffdf6';
const GOLD = '#c98a1b';

const CORNERS = [
  { x: 0, y: 0, size: 330 },
  { x: WIDTH, y: 0, size: 150 },
  { x: 0, y: HEIGHT, size: 150 },
  { x: WIDTH, y: HEIGHT, size: 330 },
];

function rosette(ink: Ink, radius: number, color: string) {
  // Steps of 5 degrees from 0 to 175 are enough, since an ellipse looks the same after half a
  // turn.
  for (const at of times(36)) {
    ink.beginPath();
    ink.ellipse(CENTRE, 640, radius, radius * 0.36, (at * Math.PI) / 36, 0, TURN);
    outline(ink, color, 1.2);
  }
}

function corner(ink: Ink, { x, y, size }: (typeof CORNERS)[number]) {
  around(ink, x, y, () => {
    // From here on 1 means the full size of the corner, and a minus sign turns the triangle
    // inwards from the right or bottom edge. At the bottom right, a reach of 0.8 is 264 pixels to
    // the left and upwards.
    ink.scale(x ? -size : size, y ? -size : size);
    const layers = [
      [1, '#0f766e26'],
      [0.84, AMBER.main],
      [0.8, TEAL.main],
      [0.56, TEAL.deep],
    ] as const;
    // The largest comes first, as each later triangle covers the inner part of the one before and
    // leaves only a band of it.
    for (const [reach, color] of layers) polygon(ink, [0, 0, reach, 0, 0, reach], color);
  });
}

function frame(ink: Ink, inset: number, color: string, width: number) {
  ink.beginPath();
  ink.rect(inset, inset, WIDTH - 2 * inset, HEIGHT - 2 * inset);
  outline(ink, color, width);
}

export function drawBackground(ink: Ink, logo?: HTMLImageElement) {
  wash(ink, CREAM, '#fdf8ea', '#f9efd6');
  rosette(ink, 520, '#0f766e12');
  rosette(ink, 380, '#b4530912');
  waves(ink, 26, 120, 40, '#0f766e0d');
  if (logo) watermark(ink, logo, { x: CENTRE, y: 640, height: 430, turn: -0.12, opacity: 0.06 });
  for (const each of CORNERS) corner(ink, each);
  frame(ink, 54, TEAL.dark, 8);
  frame(ink, 70, GOLD, 3);
  frame(ink, 92, '#0f766e80', 1.5);
  for (const { x, y } of CORNERS) {
    // Puts the dot on the corner of the innermost frame, which is inset by the same 92: x is 92 on
    // the left and 1754 - 92 = 1662 on the right.
    disc(ink, Math.abs(x - 92), Math.abs(y - 92), 12, AMBER.main);
    outline(ink, CREAM, 3);
  }
}

/** Lies over the frames where a text would be struck through by them. */
export function drawPlaque(ink: Ink, x: number, top: number, width: number, height: number) {
  plate(ink, x - width / 2, top, width, height, 14, CREAM);
  outline(ink, GOLD, 2);
}

/** A branch that bends around the title from the left (-1) or the right (1). */
export function drawLaurel(ink: Ink, side: -1 | 1) {
  const [radius, from, step] = [78, 1.0, -0.27];
  around(ink, CENTRE + side * 372, 360, () => {
    // Mirrors the left branch, so one set of angles serves both sides.
    ink.scale(side, 1);
    ink.translate(18 - radius, -14);
    ink.beginPath();
    ink.arc(0, 0, radius, from + 0.2, from + 7 * step, true);
    outline(ink, AMBER.dark, 2.5);
    for (const at of times(8)) {
      // Seven places carry a leaf on either side of the stem. The eighth, at the tip, has a single
      // one that follows the stem.
      for (const spread of at === 7 ? [0] : [-0.95, 0.5]) {
        around(ink, 0, 0, () => {
          ink.rotate(from + at * step);
          ink.translate(radius, 0);
          ink.rotate(spread);
          ink.beginPath();
          ink.quadraticCurveTo(-10, -13, 0, -29);
          ink.quadraticCurveTo(10, -13, 0, 0);
          ink.fillStyle = spread < 0 ? AMBER.dark : GOLD;
          ink.fill();
        });
      }
    }
  });
}

export function drawDivider(ink: Ink, y: number) {
  for (const side of [-1, 1]) line(ink, [CENTRE + side * 24, y, CENTRE + side * 220, y], GOLD, 2);
  // Two tips with equal outer and inner radius give four corners at quarter turns: a square
  // standing on its point.
  star(ink, CENTRE, y, 2, 10, 10, AMBER.dark);
}

export function drawSeal(ink: Ink) {
  around(ink, 300, 1100, () => {
    for (const side of [-1, 1]) {
      const tail = [2, 40, 52, 30, 84, 102, 55, 96, 42, 120];
      polygon(
        ink,
        tail.map((value, at) => (at % 2 ? value : side * value)),
        side < 0 ? '#b91c1c' : '#991b1b',
      );
    }
    star(ink, 0, 0, 40, 86, 74, gradient(ink, [-70, -70, 70, 70], '#fcd34d', AMBER.main, '#d97706'));
    outline(ink, AMBER.dark, 1.5);
    ring(ink, 0, 0, 60, '#fffbeb', 3);
    write(ink, 'GENUINE', 0, -10, font(800, 20), '#5f2a08');
    write(ink, 'PARTNER', 0, 14, font(800, 20), '#5f2a08');
    for (const x of [-22, 0, 22]) star(ink, x, 34, 5, 9, 3.8, '#5f2a08');
  });
}
