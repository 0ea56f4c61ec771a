/*
 * Paints the back of the identity card over a backdrop that is already there. The length of the
 * address decides where the white panel ends, and that end places the username plate and the note
 * for a finder, while the dark strip, the company name and the helpline bar keep fixed heights.
 * The ink has to arrive with left alignment, which is also how it is handed back.
 */
import { formatDocDate } from '../../kit/loose-date.ts';
import { font, INK, type Ink, plate, write } from '../../receipt/picture-parts.ts';
import { AMBER, measureIn, TEAL, writeShortened } from './canvas.ts';
import { addressLines, sentenceLines } from './fitting.ts';
import type { MemberDocInfo } from './member.ts';
import { gradient } from './shapes.ts';

/** Tells where the panel ends: that follows the length of the address. */
function drawPanel(ink: Ink, { address, email, dob, plan }: MemberDocInfo): number {
  const [caption, street] = [font(700, 19), font(600, 24)];
  const lines = addressLines(address || '—', 861, measureIn(ink, street));
  const rows = [
    ['EMAIL', email],
    ['DATE OF BIRTH', formatDocDate(dob)],
    ['PLAN', plan],
  ] as const;
  // One address line puts the first row at 292 and three put it at 350, so the panel ends at 388
  // or at 446. Even then the plate under it ends at 536, above the helpline bar at 556.
  const firstRow = 258 + (lines.length - 1) * 29 + 34;
  const end = firstRow + (rows.length - 1) * 36 + 24;

  plate(ink, 36, 192, 939, end - 192, 22, '#fffffff5');
  write(ink, 'ADDRESS', 62, 226, caption, TEAL.main);
  for (const [at, text] of lines.entries()) write(ink, text, 62, 258 + at * 29, street, INK.dark);
  for (const [at, [label, value]] of rows.entries()) {
    write(ink, label, 62, firstRow + at * 36, caption, TEAL.main);
    writeShortened(ink, value || '—', 290, firstRow + at * 36, font(700, 23), INK.dark, 651);
  }
  return end;
}

/** An ornament that is the same for one member every time. It encodes nothing. */
function drawPseudoBarcode(ink: Ink, seed: string, left: number, top: number) {
  const right = left + 390;
  // The unsigned shift keeps the value from 0 up to 32 bits. A negative one would give negative
  // remainders below, and with them bars of no width or less.
  let value = [...seed].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) >>> 0, 7);
  ink.fillStyle = INK.dark;
  for (let x = left; x + 2 <= right; ) {
    value = (Math.imul(value, 1103515245) + 12345) >>> 0;
    const width = 2 + (value % 4);
    // A remainder of 0 leaves the bar out, which makes a wider gap. The last bar is cut at the
    // edge: 3 pixels before it, a width of 5 becomes 3.
    if ((value >>> 8) % 3) ink.fillRect(x, top, Math.min(width, right - x), 36);
    x += width + 2 + ((value >>> 12) % 3);
  }
}

function fillWrappedText(ink: Ink, text: string, x: number, y: number) {
  const style = font(400, 19);
  for (const [at, part] of sentenceLines(text, 400, measureIn(ink, style)).entries()) {
    write(ink, part, x, y + at * 26, style, '#e6fffa');
  }
}

export function drawBack(ink: Ink, member: MemberDocInfo) {
  const { username, mobile, company, support, supportMail, site } = member;
  const { width } = ink.canvas;
  plate(ink, 0, 44, width, 78, 0, '#05090a');
  plate(
    ink,
    0,
    44,
    width,
    78,
    0,
    gradient(ink, [180, 0, width - 180, 0], '#f59e0b00', '#f5b83d66', '#f59e0b00'),
  );
  write(ink, company.toUpperCase(), 44, 180, font(800, 26), '#ffffff', 780);

  const top = drawPanel(ink, member) + 14;
  plate(ink, 36, top, 430, 76, 14);
  drawPseudoBarcode(ink, username + mobile, 56, top + 10);
  ink.textAlign = 'center';
  write(ink, username, 36 + 215, top + 66, font(700, 20), INK.dark, 390);
  // The note and the helpline bar below give x as the left edge of their text.
  ink.textAlign = 'left';
  fillWrappedText(ink, `This card belongs to ${company}. If found, please call the helpline.`, 500, top + 26);

  plate(ink, 0, 556, width, 82, 0, '#00000059');
  write(ink, `Helpline  ${support || '—'}`, 44, 600, font(800, 30), AMBER.light, 840);
  write(ink, [supportMail, site].filter(Boolean).join('   |   '), 44, 626, font(400, 21), '#e6fffa', 840);
}
