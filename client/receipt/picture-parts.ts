/*
 * Holds the drawing pieces from which the receipt picture is put together on a canvas. They share
 * the context handed to them and leave some of its state changed, such as font, fill colour and
 * current path, so a caller sets what it needs before each step. Text goes wherever the caller's
 * `textAlign` and `textBaseline` put it. Pictures have to be loaded before the drawing starts,
 * since the drawing functions themselves do not wait.
 */
import { pause } from '../frame/pause.ts';
import type { ReceiptTone } from './receipt.ts';

export type Ink = CanvasRenderingContext2D;
export type Paint = string | CanvasGradient;

export const INK = { dark: '#0b1f1d', grey: '#5c706d', line: '#e3ebea', plate: '#ffffff', frame: '#0f766e' };

export const font = (weight: number, size: number) =>
  `${weight} ${size}px Inter, "Noto Sans Bengali", "Noto Sans Devanagari", "Segoe UI", system-ui, sans-serif`;

/** Writes smaller what would be wider than `width`. */
export function write(
  ink: Ink,
  text: string,
  x: number,
  y: number,
  style: string,
  color: Paint,
  width = Number.POSITIVE_INFINITY,
) {
  ink.font = style;
  ink.fillStyle = color;
  // Never enlarges: text 480 wide with room for 300 is scaled by 0.625, and text 200 wide stays at
  // 1. Empty text measures 0, and the division then gives Infinity, which also ends as 1.
  const size = Math.min(1, width / ink.measureText(text).width);
  ink.save();
  // Moving the origin to the anchor first makes the text shrink towards it, so centred text stays
  // centred and right-aligned text keeps its edge.
  ink.translate(x, y);
  ink.scale(size, size);
  ink.fillText(text, 0, 0);
  ink.restore();
}

export function disc(ink: Ink, x: number, y: number, radius: number, color: Paint, opacity = 1) {
  ink.globalAlpha = opacity;
  ink.fillStyle = color;
  ink.beginPath();
  ink.arc(x, y, radius, 0, 2 * Math.PI);
  ink.fill();
  // Goes back to 1, not to the earlier value, so an opacity set by the caller does not survive
  // this call.
  ink.globalAlpha = 1;
}

/** Browsers of 2022 draw no rounded rectangle by themselves. */
export function roundedPath(
  ink: Ink,
  [x, y, width, height]: [number, number, number, number],
  radius: number,
) {
  // The radius is held to half the shorter side, because larger corners would run into each other.
  const [right, bottom, round] = [x + width, y + height, Math.min(radius, width / 2, height / 2)];
  ink.beginPath();
  ink.moveTo(x + round, y);
  ink.arcTo(right, y, right, bottom, round);
  ink.arcTo(right, bottom, x, bottom, round);
  ink.arcTo(x, bottom, x, y, round);
  ink.arcTo(x, y, right, y, round);
  ink.closePath();
}

export function plate(
  ink: Ink,
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  color: Paint = INK.plate,
) {
  ink.fillStyle = color;
  // The path stays current after the fill, and `drawCard` relies on that to clip to the card.
  roundedPath(ink, [x, y, width, height], radius);
  ink.fill();
}

/** A picture ready for drawing; nothing when it fails to load or keeps the customer waiting. */
export async function loadedPicture(src: string, patience = 3000): Promise<HTMLImageElement | undefined> {
  if (!src) return;
  const picture = new Image();
  // Has to be set before `src`. A picture from another origin loaded without it would taint the
  // canvas, and the canvas could then not be exported.
  picture.crossOrigin = 'anonymous';
  picture.src = src;
  // A failed decode becomes false instead of an error. A width of 0 counts as failure too, since
  // `fitted` divides by it.
  const ready = picture.decode().then(
    () => picture.naturalWidth > 0,
    () => false,
  );
  return (await Promise.race([ready, pause(patience)])) ? picture : undefined;
}

const fitted = (picture: HTMLImageElement, width: number, height: number) => {
  // The smaller ratio keeps the whole picture inside the box, and small pictures grow: 100 by 50
  // in a box of 300 by 56 becomes 112 by 56.
  const scale = Math.min(width / picture.naturalWidth, height / picture.naturalHeight);
  return { width: picture.naturalWidth * scale, height: picture.naturalHeight * scale };
};

function drawFitted(
  ink: Ink,
  picture: HTMLImageElement,
  x: number,
  y: number,
  width: number,
  height: number,
) {
  const size = fitted(picture, width, height);
  // `x` and `y` are the centre of the box, while `drawImage` wants the top left corner.
  ink.drawImage(picture, x - size.width / 2, y - size.height / 2, size.width, size.height);
}

export interface Brand {
  logo?: HTMLImageElement;
  name: string;
  service?: HTMLImageElement;
}

/** The brand's logo, or its name, on a plate; the service's logo beside it. Both are centred together. */
export function drawBrand(ink: Ink, { logo, name, service }: Brand, centre: number, y: number) {
  const nameFont = font(800, 40);
  ink.font = nameFont;
  // The font must already be set here, as the name is measured with it. The cap of 300 matches the
  // width at which `write` starts shrinking.
  const wide = logo ? fitted(logo, 300, 56).width : Math.min(300, ink.measureText(name).width);
  const plateWidth = wide + 48;
  // The service adds 121: a gap of 41 and a plate of 80. With a logo 200 wide the plate is 248,
  // the group 369, and around a centre of 360 it runs from 175.5 to 544.5.
  const left = centre - (plateWidth + (service ? 41 + 80 : 0)) / 2;
  const middle = left + plateWidth / 2;

  plate(ink, left, y - 40, plateWidth, 80, 24);
  if (logo) drawFitted(ink, logo, middle, y, 300, 56);
  else write(ink, name, middle, y, nameFont, INK.frame, 300);
  if (!service) return;

  const right = left + plateWidth;
  ink.fillStyle = INK.dark;
  ink.globalAlpha = 0.15;
  ink.fillRect(right + 20, y - 26, 1.5, 52);
  ink.globalAlpha = 1;
  plate(ink, right + 41, y - 40, 80, 80, 24);
  drawFitted(ink, service, right + 81, y, 60, 60);
}

/**
 * Points are offsets from the badge's centre, with y growing downwards.
 */
type Stroke = [x: number, y: number][];

const ARROW_IN: Stroke[] = [
  [
    [15, -15],
    [-14, 14],
  ],
  [
    [-14, -8],
    [-14, 14],
    [8, 14],
  ],
];
const GLYPHS: Record<Exclude<ReceiptTone, 'plain'>, Stroke[]> = {
  ok: [
    [
      [-19, 1],
      [-6, 14],
      [19, -13],
    ],
  ],
  bad: [
    [
      [-14, -14],
      [14, 14],
    ],
    [
      [14, -14],
      [-14, 14],
    ],
  ],
  wait: [
    [
      [0, -20],
      [0, 2],
      [14, 10],
    ],
  ],
};

/** What became of the order, or which way the money went. */
export function drawBadge(ink: Ink, tone: ReceiptTone, sign: string, color: string, x: number, y: number) {
  disc(ink, x, y, 60, color, 0.2);
  disc(ink, x, y, 46, color);
  // Negating both coordinates is a half turn, so the arrow to the lower left points to the upper
  // right: [15, -15] becomes [-15, 15]. The other glyphs are never turned.
  const turn = tone === 'plain' && sign !== '+' ? -1 : 1;
  ink.strokeStyle = '#fff';
  ink.lineWidth = 8;
  ink.lineCap = 'round';
  ink.lineJoin = 'round';
  ink.beginPath();
  for (const stroke of tone === 'plain' ? ARROW_IN : GLYPHS[tone]) {
    for (const [at, [right, down]] of stroke.entries()) {
      // The first point of each stroke moves without drawing, which keeps the two bars of the
      // cross apart within one path.
      ink[at ? 'lineTo' : 'moveTo'](x + right * turn, y + down * turn);
    }
  }
  ink.stroke();
}
