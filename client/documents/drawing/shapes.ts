import { type Ink, type Paint, plate } from '../../receipt/picture-parts.ts';

/** Corners as x, y, x, y, … */
type Points = readonly number[];

export const TURN = 2 * Math.PI;

export const times = (count: number) => Array.from({ length: count }, (_, at) => at);

/** The colours at even steps between two points. */
export function gradient(
  ink: Ink,
  line: [x0: number, y0: number, x1: number, y1: number],
  ...colors: string[]
) {
  const paint = ink.createLinearGradient(...line);
  for (const [at, color] of colors.entries()) paint.addColorStop(at / (colors.length - 1), color);
  return paint;
}

/** Fills the whole paper, from its top left corner to the opposite one. */
export function wash(ink: Ink, ...colors: string[]) {
  const { width, height } = ink.canvas;
  plate(ink, 0, 0, width, height, 0, gradient(ink, [0, 0, width, height], ...colors));
}

/** Draws around another origin, and leaves the ink as it was. */
export function around(ink: Ink, x: number, y: number, draw: () => void) {
  ink.save();
  ink.translate(x, y);
  draw();
  ink.restore();
}

function trace(ink: Ink, points: Points) {
  ink.beginPath();
  for (let at = 0; at < points.length; at += 2) ink.lineTo(points[at]!, points[at + 1]!);
}

/** Strokes the shape that was drawn last. */
export function outline(ink: Ink, color: Paint, width: number) {
  ink.strokeStyle = color;
  ink.lineWidth = width;
  ink.stroke();
}

export function polygon(ink: Ink, points: Points, color: Paint) {
  trace(ink, points);
  ink.closePath();
  ink.fillStyle = color;
  ink.fill();
}

export function line(ink: Ink, points: Points, color: Paint, width: number) {
  trace(ink, points);
  outline(ink, color, width);
}

export function ring(ink: Ink, x: number, y: number, radius: number, color: Paint, width: number) {
  ink.beginPath();
  ink.arc(x, y, radius, 0, TURN);
  outline(ink, color, width);
}

/** With one tip straight up. Drawn, since not every phone has a font with stars. */
export function star(
  ink: Ink,
  x: number,
  y: number,
  tips: number,
  outer: number,
  inner: number,
  color: Paint,
) {
  const corners = times(2 * tips).flatMap((at) => {
    const [radius, angle] = [at % 2 ? inner : outer, (at * Math.PI) / tips];
    return [x + radius * Math.sin(angle), y - radius * Math.cos(angle)];
  });
  polygon(ink, corners, color);
}

/** Lines across the whole paper, each a little out of step with the one above. */
export function waves(ink: Ink, count: number, top: number, gap: number, color: string) {
  for (const row of times(count)) {
    const points = times(Math.ceil(ink.canvas.width / 8) + 1).flatMap((step) => [
      step * 8,
      top + row * gap + 14 * Math.sin(step / 11 + row * 0.45),
    ]);
    line(ink, points, color, 1.5);
  }
}

export function dotGrid(
  ink: Ink,
  x: number,
  y: number,
  columns: number,
  rows: number,
  gap: number,
  color: string,
) {
  for (const at of times(columns * rows)) {
    plate(
      ink,
      x + (at % columns) * gap,
      y + Math.floor(at / columns) * gap,
      gap / 4,
      gap / 4,
      gap / 8,
      color,
    );
  }
}

export const widthAt = (picture: HTMLImageElement, height: number) =>
  (picture.naturalWidth * height) / picture.naturalHeight;

export function centredPicture(ink: Ink, picture: HTMLImageElement, x: number, y: number, height: number) {
  const width = widthAt(picture, height);
  ink.drawImage(picture, x - width / 2, y - height / 2, width, height);
}

type Mark = { x: number; y: number; height: number; turn: number; opacity: number };

export function watermark(ink: Ink, logo: HTMLImageElement, { x, y, height, turn, opacity }: Mark) {
  around(ink, x, y, () => {
    ink.rotate(turn);
    ink.globalAlpha = opacity;
    centredPicture(ink, logo, 0, 0, height);
  });
}
