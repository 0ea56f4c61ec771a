/*
 * Draws one side of the identity card and hands back its canvas. It loads the pictures and the
 * font, cuts the paper to rounded corners, lays the backdrop for that side and then lets the front
 * or the back draw its own contents on top.
 */
import { disc, font, type Ink, roundedPath } from '../../receipt/picture-parts.ts';
import { AMBER, blankPaper, loadDocImage, loadFonts, loadLogo, TEAL } from './canvas.ts';
import { drawBack } from './card-back.ts';
import { drawFront } from './card-front.ts';
import type { MemberDocInfo } from './member.ts';
import { dotGrid, polygon, ring, times, wash, watermark, waves } from './shapes.ts';

const [WIDTH, HEIGHT] = [1011, 638];

const SIDES = {
  front: { ground: ['#ffffff', '#effcf9', '#d5f5ee'], pattern: '#0f766e', opacity: 0.06 },
  back: { ground: [TEAL.deep, TEAL.dark, TEAL.main], pattern: '#ffffff', opacity: 0.07 },
};

type Side = keyof typeof SIDES;

function glow(ink: Ink, x: number, y: number, radius: number, color: string) {
  const light = ink.createRadialGradient(x, y, 0, x, y, radius);
  // Two hex digits for opacity are appended, so the colour must be given as # and six digits. The
  // glow fades from about 22 percent to nothing.
  light.addColorStop(0, `${color}38`);
  light.addColorStop(1, `${color}00`);
  disc(ink, x, y, radius, light);
}

function drawBackdrop(ink: Ink, side: Side, logo?: HTMLImageElement) {
  const { ground, pattern, opacity } = SIDES[side];
  wash(ink, ...ground);
  glow(ink, 120, 520, 320, '#2dd4bf');
  glow(ink, 900, 220, 300, '#38bdf8');
  waves(ink, 14, 400, 17, `${pattern}14`);
  dotGrid(ink, 838, 128, 10, 6, 14, `${pattern}40`);
  for (const at of times(5)) ring(ink, WIDTH, HEIGHT, 170 + at * 44, `${pattern}14`, 2);
  if (logo) watermark(ink, logo, { x: 620, y: 390, height: 260, turn: -0.18, opacity });
  // The larger, half transparent triangle goes first; the small solid one then covers its corner.
  for (const [size, color] of [
    [120, `${AMBER.main}80`],
    [70, AMBER.main],
  ] as const) {
    polygon(ink, [WIDTH, HEIGHT, WIDTH - size, HEIGHT, WIDTH, HEIGHT - size], color);
  }
}

export async function drawIdCard(member: MemberDocInfo, side: Side): Promise<HTMLCanvasElement> {
  const [logo, photo] = await Promise.all([
    loadLogo(),
    side === 'front' ? loadDocImage(member.photo) : undefined,
    loadFonts(font(800, 50)),
  ]);
  const ink = blankPaper(WIDTH, HEIGHT);
  roundedPath(ink, [0, 0, WIDTH, HEIGHT], 38);
  // Has to precede the backdrop: what is drawn later stays inside the rounded corners, and the
  // paper outside them remains transparent.
  ink.clip();
  drawBackdrop(ink, side, logo);
  if (side === 'front') drawFront(ink, member, logo, photo);
  else drawBack(ink, member);
  return ink.canvas;
}
