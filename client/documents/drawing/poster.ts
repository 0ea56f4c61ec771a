/*
 * Draws the poster with which a member invites friends and hands back its canvas. The QR code,
 * logo and font are fetched together before drawing starts, then the ground is laid and the words,
 * the earning and the code panel are put on it. A rate above zero decides the headline, the
 * promise and whether the earning is shown at all.
 */
import { PRODUCT } from '../../frame/product.ts';
import { qrCanvas } from '../../kit/qr.ts';
import { font, type Ink, plate, write } from '../../receipt/picture-parts.ts';
import { withoutScheme } from '../own-address.ts';
import { AMBER, blankPaper, loadFonts, loadLogo } from './canvas.ts';
import { around, centredPicture, dotGrid, ring, star, times, wash, widthAt } from './shapes.ts';

interface Invitation {
  name: string;
  /** The member's referral id, and the registration link that carries it. */
  code: string;
  link: string;
  /** Rupees that he earns for each friend. */
  rate: number;
}

const [WIDTH, HEIGHT] = [1080, 1350];
const CENTRE = WIDTH / 2;
const ROOM = 960;
const [WINE, WHITE] = ['#831843', '#ffffff'];

const SPARKLES = [
  [150, 190, 34],
  [940, 470, 26],
  [170, 960, 22],
  [920, 900, 38],
] as const;

function drawBackground(ink: Ink, logo?: HTMLImageElement) {
  // The light pink keeps to the corner: white words stand at the foot.
  wash(ink, WINE, '#9d174d', '#be185d', '#db2777', '#f472b6');
  for (const at of times(6)) ring(ink, WIDTH - 60, 80, 90 + at * 60, '#ffffff1f', 3);
  for (const at of times(5)) ring(ink, 40, HEIGHT - 70, 90 + at * 60, '#ffffff1f', 3);
  dotGrid(ink, 44, 620, 8, 8, 26, '#ffffff38');
  for (const [x, y, size] of SPARKLES) star(ink, x, y, 4, size, size / 4, '#ffffff66');
  if (!logo) return;
  // The plate follows the logo's width with 32 pixels free on either side. Its middle is at 56 +
  // 63 = 119, where the logo is centred.
  const wide = widthAt(logo, 90) + 64;
  plate(ink, CENTRE - wide / 2, 56, wide, 126, 34);
  centredPicture(ink, logo, CENTRE, 56 + 63, 90);
}

function drawEarning(ink: Ink, rate: number) {
  plate(ink, CENTRE - 250, 400, 500, 150, 40, '#fef3c7');
  write(ink, 'YOU EARN', CENTRE, 452, font(700, 30), AMBER.bronze);
  // Whole rupees go without decimals and others get two: 25 gives ₹25 and 12.5 gives ₹12.50.
  write(ink, `₹${rate.toFixed(Number.isInteger(rate) ? 0 : 2)}`, 480, 526, font(900, 76), WINE, 250);
  write(ink, 'per friend', 690, 526, font(700, 30), AMBER.bronze);
}

function drawCode(ink: Ink, qr: HTMLCanvasElement, code: string) {
  // The origin stays where it is; around() serves only to drop the shadow settings again. Without
  // that the QR code and the words below would cast a shadow too.
  around(ink, 0, 0, () => {
    Object.assign(ink, { shadowColor: '#4c051966', shadowBlur: 50, shadowOffsetY: 16 });
    plate(ink, CENTRE - 250, 590, 500, 560, 44);
  });
  ink.drawImage(qr, CENTRE - 180, 626, 360, 360);
  write(ink, 'Scan to register', CENTRE, 1036, font(800, 32), WINE);
  plate(ink, CENTRE - 200, 1060, 400, 66, 33, '#fce7f3');
  write(ink, `Referral ID  ${code}`, CENTRE, 1104, font(700, 30), WINE, 364);
}

export async function drawReferPoster({ name, code, link, rate }: Invitation): Promise<HTMLCanvasElement> {
  // The code is made at the 360 pixels it is drawn at, so its modules are not blurred by scaling.
  const [qr, logo] = await Promise.all([
    qrCanvas(link, { width: 360, dark: WINE }),
    loadLogo(),
    loadFonts(font(800, 84)),
  ]);
  const ink = blankPaper(WIDTH, HEIGHT);
  ink.textAlign = 'center';
  drawBackground(ink, logo);
  write(ink, rate > 0 ? 'Refer & Earn' : 'Join us', CENTRE, 300, font(800, 84), WHITE);
  const promise =
    rate > 0
      ? 'Invite a friend. Get paid when they join.'
      : `Invite your friends to ${PRODUCT.toUpperCase()}.`;
  write(ink, promise, CENTRE, 362, font(600, 38), '#fce7f3');
  // Without a rate this space stays empty and the code panel keeps its place.
  if (rate > 0) drawEarning(ink, rate);
  drawCode(ink, qr, code);
  if (name) write(ink, `${name} invites you`, CENTRE, 1210, font(600, 32), WHITE, ROOM);
  write(ink, 'Recharge • Bills • PAN Card • UPI ATM • more', CENTRE, 1262, font(400, 28), WHITE);
  // Prints the link only up to the first "/#", while the QR code carries it in full. A link
  // without that mark is printed whole, and split() gives at least one part, so the first one
  // exists.
  write(ink, withoutScheme(link).split('/#')[0]!, CENTRE, 1312, font(700, 30), WHITE, ROOM);
  return ink.canvas;
}
