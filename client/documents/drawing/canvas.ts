import { pause } from '../../frame/pause.ts';
import { type Ink, loadedPicture, type Paint, write } from '../../receipt/picture-parts.ts';
import { ownAddress } from '../own-address.ts';
import { shortened } from './fitting.ts';

/** A paper is kept for years, so a slow connection may take its time. */
const PATIENCE = 20_000;

export const TEAL = { deep: '#083f3b', dark: '#0b5d57', main: '#0f766e', light: '#99f6e4' };
export const AMBER = { bronze: '#92400e', dark: '#b45309', main: '#f59e0b', light: '#fde68a' };

/** Nothing for a picture of another server: a canvas that has drawn one cannot be saved. */
export const loadDocImage = (address: string) =>
  loadedPicture(address.startsWith('data:image/') ? address : (ownAddress(address) ?? ''), PATIENCE);

/** Ours on every site, also where a partner has his own. */
export const loadLogo = () => loadDocImage('/brand/kavro-logo.png');

/** A canvas draws with the font files that are there at that moment. Without one it takes the device's letters. */
export const loadFonts = (...styles: string[]) =>
  Promise.race([
    Promise.allSettled(styles.map((style) => document.fonts.load(style, 'A₹'))),
    pause(PATIENCE),
  ]);

export function blankPaper(width: number, height: number): Ink {
  const ink = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d');
  if (!ink) throw new Error('Could not make the picture.');
  ink.textBaseline = 'alphabetic';
  ink.imageSmoothingQuality = 'high';
  return ink;
}

export const measureIn = (ink: Ink, style: string) => (text: string) => {
  ink.font = style;
  return ink.measureText(text).width;
};

/** How small the letters may get: a paper that leaves out somebody's surname names nobody. */
const SMALLEST = 0.5;

/** Writes a long text smaller, and of a very long one what fits then. Tells how wide that is. */
export function writeShortened(
  ink: Ink,
  text: string,
  x: number,
  y: number,
  style: string,
  color: Paint,
  room: number,
  floor?: number,
): number {
  const measure = measureIn(ink, style);
  const kept = shortened(text, room / SMALLEST, measure, floor);
  write(ink, kept, x, y, style, color, room);
  return Math.min(measure(kept), room);
}
