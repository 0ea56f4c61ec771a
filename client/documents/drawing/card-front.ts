/*
 * Paints the front of the identity card over a backdrop that is already there: a header band, a
 * round portrait, a chip, the member's facts and a strip with the KYC state. The parts stand at
 * fixed places and share one ink, so a part that changes the alignment or the clip has to put it
 * back before the next one draws. Logo and photo may be missing: the header then goes without its
 * plate, and the portrait shows a letter instead.
 */
import { formatDocDate } from '../../kit/loose-date.ts';
import { disc, font, INK, type Ink, plate, write } from '../../receipt/picture-parts.ts';
import { letters } from '../../receipt/wrapped-lines.ts';
import { AMBER, measureIn, TEAL, writeShortened } from './canvas.ts';
import { docRoleLabel, isVerified, type MemberDocInfo } from './member.ts';
import { around, centredPicture, gradient, line, outline, polygon, ring, widthAt } from './shapes.ts';

const LEFT = 350;
const GREEN = '#157347';

function drawHeader(ink: Ink, company: string, logo?: HTMLImageElement) {
  const { width } = ink.canvas;
  const band = gradient(ink, [0, 0, width, 0], TEAL.deep, TEAL.main);
  polygon(ink, [0, 0, width, 0, width, 120, 861, 160, 0, 160], band);
  plate(ink, 0, 160, 861, 5, 0, AMBER.main);
  if (logo) {
    // A logo of 200 by 100 becomes 160 wide and its plate 188, with the centre at 124. That leaves
    // 14 pixels free on either side.
    const wide = widthAt(logo, 80) + 28;
    plate(ink, 30, 34, wide, 92, 20);
    centredPicture(ink, logo, 30 + wide / 2, 80, 80);
  }
  ink.textAlign = 'right';
  write(ink, 'IDENTITY CARD', 971, 74, font(800, 38), '#ffffff');
  write(ink, company, 971, 110, font(400, 22), TEAL.light, 620);
  ink.textAlign = 'left';
}

function drawPortrait(ink: Ink, name: string, photo?: HTMLImageElement) {
  around(ink, 190, 355, () => {
    ring(ink, 0, 0, 137, TEAL.main, 3);
    disc(ink, 0, 0, 128, '#ffffff');
    outline(ink, AMBER.main, 4);
    disc(ink, 0, 0, 118, photo ? '#ffffff' : gradient(ink, [-90, -90, 90, 90], '#14b8a6', TEAL.dark));
    // Clips to the disc drawn just above, so no other path may begin in between. The clip and the
    // centred text end when around() restores the ink.
    ink.clip();
    ink.textAlign = 'center';
    // The shorter side fills the circle of 236 pixels, so no edge stays bare. A photo of 300 by
    // 400 is drawn 236 wide and about 315 high, one of 400 by 300 about 315 wide and 236 high.
    if (photo) centredPicture(ink, photo, 0, 0, 236 * Math.max(1, photo.naturalHeight / photo.naturalWidth));
    else write(ink, (letters(name.trim())[0] ?? 'U').toUpperCase(), 0, 43, font(700, 120), '#ffffff', 190);
  });
}

function drawChip(ink: Ink) {
  around(ink, 62, 505, () => {
    plate(ink, 0, 0, 70, 54, 9, gradient(ink, [0, 0, 70, 54], AMBER.light, '#e0a526'));
    outline(ink, AMBER.dark, 1.5);
    for (const x of [24, 46]) line(ink, [x, 0, x, 54], AMBER.dark, 1.5);
    // The cross lines run from 0 to 24 and from 46 to 70, which leaves the middle field of the
    // chip open.
    for (const y of [18, 36]) for (const x of [0, 46]) line(ink, [x, y, x + 24, y], AMBER.dark, 1.5);
  });
}

function drawFacts(ink: Ink, member: MemberDocInfo) {
  writeShortened(ink, member.name, LEFT, 250, font(800, 50), TEAL.deep, 621, 6);
  const role = docRoleLabel(member.role).toUpperCase();
  // Measured in the font the label is written in, plus 22 pixels on either side. The two must
  // change together, or the label no longer sits in the middle of its pill.
  const pill = measureIn(ink, font(800, 26))(role) + 44;
  plate(ink, LEFT, 272, pill, 46, 23, gradient(ink, [LEFT, 0, LEFT + pill, 0], TEAL.main, '#0284c7'));
  write(ink, role, LEFT + 22, 305, font(800, 26), '#ffffff');

  const rows = [
    ['User ID', member.username],
    ['Mobile', member.mobile],
    ['Shop', member.shop || '—'],
    ['Member since', formatDocDate(member.joined) || '—'],
  ] as const;
  for (const [at, [caption, value]] of rows.entries()) {
    const y = 378 + at * 52;
    disc(ink, LEFT + 8, y - 8, 6, TEAL.main);
    write(ink, caption, 378, y, font(600, 22), INK.grey);
    writeShortened(ink, value, 580, y, font(800, 28), INK.dark, 411);
  }
}

function drawKyc(ink: Ink, verified: boolean) {
  plate(ink, 0, 580, ink.canvas.width, 58, 0, '#0f766e1f');
  if (!verified) return write(ink, 'KYC PENDING', LEFT, 616, font(800, 22), AMBER.dark);
  // Drawn: a phone's own tick may be a box, or a coloured emoji.
  line(ink, [LEFT + 1, 607, LEFT + 8, 614, LEFT + 20, 600], GREEN, 4.5);
  write(ink, 'KYC VERIFIED PARTNER', LEFT + 32, 616, font(800, 22), GREEN);
}

export function drawFront(
  ink: Ink,
  member: MemberDocInfo,
  logo?: HTMLImageElement,
  photo?: HTMLImageElement,
) {
  drawHeader(ink, member.company, logo);
  drawPortrait(ink, member.name, photo);
  drawChip(ink);
  drawFacts(ink, member);
  drawKyc(ink, isVerified(member));
}
