/*
 * Draws a member's registration certificate and hands back the finished canvas. The logo and the
 * fonts are awaited first, then the ground is laid and the title, statement, boxes and foot are
 * written on it from top to bottom, with the seal last. The ink is centred once for the whole
 * paper, so an x given for a text is its middle. Places are fixed, and texts of unknown length are
 * fitted into a given room instead of moving what follows.
 */
import { todayIso } from '../../kit/dates.ts';
import { formatDocDate } from '../../kit/loose-date.ts';
import { font, INK, type Ink, plate, write } from '../../receipt/picture-parts.ts';
import { AMBER, blankPaper, loadFonts, loadLogo, measureIn, TEAL, writeShortened } from './canvas.ts';
import {
  CENTRE,
  drawBackground,
  drawDivider,
  drawLaurel,
  drawPlaque,
  drawSeal,
  HEIGHT,
  WIDTH,
} from './certificate-ornaments.ts';
import { shortened } from './fitting.ts';
import { certificateNumber, docRoleLabel, isVerified, type MemberDocInfo } from './member.ts';
import './serif.css';
import { centredPicture, gradient, line, outline } from './shapes.ts';

const ROOM = 1334;

const serif = (weight: number | 'italic', size: number) => `${weight} ${size}px Lora, Georgia, serif`;

function drawTitle(ink: Ink, company: string) {
  write(ink, company.toUpperCase(), CENTRE, 258, serif(700, 28), TEAL.dark, ROOM);
  const bronze = gradient(ink, [0, -64, 0, 4], AMBER.bronze, AMBER.dark, '#e08e0b');
  write(ink, 'CERTIFICATE', CENTRE, 372, serif(700, 84), bronze, 620);
  drawLaurel(ink, -1);
  drawLaurel(ink, 1);
  const subtitle = 'O F   A U T H O R I S E D   R E G I S T R A T I O N';
  write(ink, subtitle, CENTRE, 424, serif(600, 28), TEAL.dark);
  drawDivider(ink, 456);
}

function drawStatement(ink: Ink, { name, username, shop, role, company }: MemberDocInfo) {
  write(ink, 'This is to certify that', CENTRE, 520, serif('italic', 28), INK.grey);
  // The returned width is the one after shortening and squeezing, so the rule below follows the
  // name as it is printed. A name 700 wide gets a rule of 820, from 467 to 1287; a very long one
  // stops at ROOM.
  const written = writeShortened(ink, name || username, CENTRE, 628, serif(700, 88), TEAL.deep, ROOM, 6);
  const half = Math.min(written + 120, ROOM) / 2;
  line(ink, [CENTRE - half, 652, CENTRE + half, 652], AMBER.dark, 2.5);
  write(ink, shop, CENTRE, 704, serif(600, 32), AMBER.bronze, ROOM);
  const lines = [
    `is a duly registered ${docRoleLabel(role)} of ${company}`,
    'and is authorised to offer recharge, bill payment and other digital services.',
  ];
  for (const [at, text] of lines.entries())
    write(ink, text, CENTRE, 768 + at * 42, serif(400, 28), INK.dark, ROOM);
}

function drawBoxes(ink: Ink, member: MemberDocInfo) {
  const style = font(700, 32);
  // Our own words are written smaller instead: a day in September would lose its year.
  const cut = (value: string) => shortened(value, 310, measureIn(ink, style));
  // Only the username and an unfinished KYC state come from outside as free text and are cut. An
  // empty state shows a dash, and the stored word "Completed" is printed as "Verified".
  const boxes = [
    ['USER ID', cut(member.username)],
    ['MEMBER TYPE', docRoleLabel(member.role)],
    ['REGISTERED ON', formatDocDate(member.joined, true) || '—'],
    ['KYC STATUS', isVerified(member) ? 'Verified' : cut(member.kyc) || '—'],
  ] as const;
  for (const [at, [caption, value]] of boxes.entries()) {
    // Boxes of 340 with gaps of 22 lie evenly around the centre: their middles are at 334, 696,
    // 1058 and 1420. The subtracted 1.5 is half of the last index, so it has to change with the
    // number of boxes.
    const x = CENTRE + (at - 1.5) * (340 + 22);
    plate(ink, x - 170, 862, 340, 118, 16, '#ffffffd9');
    outline(ink, '#0f766e59', 2);
    write(ink, caption, x, 912, font(700, 20), AMBER.dark);
    write(ink, value, x, 960, style, TEAL.deep, 310);
  }
}

function drawFoot(ink: Ink, member: MemberDocInfo) {
  const contact = [member.site, member.supportMail, member.support].filter(Boolean).join('   •   ');
  write(ink, `Issued on ${formatDocDate(todayIso(), true)}`, 857, 1098, serif(600, 24), INK.dark);
  write(ink, contact, 857, 1136, font(400, 18), INK.grey, 760);
  const number = `Certificate No. ${certificateNumber(member)}`;
  // The plaque comes before the number, or it would cover it. Its width uses the same limit of 700
  // as the text: a number 300 wide gets 348, and one that is squeezed gets 748.
  drawPlaque(ink, 857, 1145, Math.min(measureIn(ink, font(700, 18))(number), 700) + 48, 33);
  write(ink, number, 857, 1168, font(700, 18), TEAL.dark, 700);

  // Reaches from 1052 to 1200 and so hides the frame lines that would run through the signatory's
  // text.
  drawPlaque(ink, 1419, 1052, 330, 148);
  line(ink, [1274, 1118, 1564, 1118], INK.dark, 2);
  write(ink, 'Authorised Signatory', 1419, 1152, serif(600, 26), INK.dark, 270);
  write(ink, member.company, 1419, 1182, font(400, 20), INK.grey, 270);
}

export async function drawCertificate(member: MemberDocInfo): Promise<HTMLCanvasElement> {
  // Drawing starts after the fonts have settled or run out of time, because letters already on a
  // canvas do not change when a font arrives later.
  const [logo] = await Promise.all([
    loadLogo(),
    loadFonts(serif(400, 28), serif('italic', 28), font(400, 18)),
  ]);
  const ink = blankPaper(WIDTH, HEIGHT);
  ink.textAlign = 'center';
  drawBackground(ink, logo);
  // A missing logo leaves this space blank; nothing below moves up.
  if (logo) centredPicture(ink, logo, CENTRE, 118 + 52, 104);
  drawTitle(ink, member.company);
  drawStatement(ink, member);
  drawBoxes(ink, member);
  drawFoot(ink, member);
  drawSeal(ink);
  return ink.canvas;
}
