// Draws the pictures of the site: our own brand, and neutral badges for firms whose marks are not ours to ship.
// Run it after a change here: node client/logos/draw.ts

import { mkdir, readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { HeartPulse, IdCard, type LucideIcon, ReceiptText, Tickets } from 'lucide-react';
import { chromium } from 'playwright-core';
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import sharp from 'sharp';

/**
 * The size serves twice: for the drawing and for the browser window it is photographed in.
 */
type Picture = { width: number; height: number; svg: string };

/**
 * The viewBox equals the size, so one unit in a drawing is one pixel of the picture.
 */
const box = (width: number, height: number, drawing: string): Picture => ({
  width,
  height,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${drawing}</svg>`,
});

/**
 * Drawings refer to this by its id, so each one that fills with url(#sea) must carry the
 * definition itself.
 */
const GRADIENT = `<defs><linearGradient id="sea" x1="0" y1="0" x2="1" y2="1">
  <stop offset="0" stop-color="#12857b"/><stop offset=".55" stop-color="#0b5d57"/><stop offset="1" stop-color="#1b4f7a"/>
</linearGradient></defs>`;

/** A K whose arms are money going out and money coming in, on a field of 100. */
const MARK = `<g fill="none" stroke-width="12" stroke-linecap="round" stroke-linejoin="round">
  <path d="M35 26v48" stroke="#fff"/><path d="M67 26 47 47" stroke="#fff"/><path d="m47 53 20 21" stroke="#7be3d5"/>
</g>`;

/**
 * Corner and inset are shares of the size. The ground fills the whole square, and only the mark
 * shrinks: at 512 with an inset of 0.1 it moves in by 51.2 and is scaled by 4.096, which makes its
 * field 409.6 wide and leaves 51.2 on each side.
 */
const icon = (size: number, { corner = 0, inset = 0 } = {}) =>
  box(
    size,
    size,
    `${GRADIENT}<rect width="${size}" height="${size}" rx="${size * corner}" fill="url(#sea)"/>
     <g transform="translate(${size * inset} ${size * inset}) scale(${(size * (1 - 2 * inset)) / 100})">${MARK}</g>`,
  );

/**
 * The tile of 112 leaves 12 above and below in a height of 136, and the scale of 1.12 fits the
 * mark's field of 100 to it. The width is fixed and not measured from the text, so another name
 * needs another width.
 */
const wordmark = box(
  404,
  136,
  `${GRADIENT}<rect y="12" width="112" height="112" rx="32" fill="url(#sea)"/>
   <g transform="translate(0 12) scale(1.12)">${MARK}</g>
   <text x="136" y="103" font-size="100" font-weight="700" letter-spacing="-4"
     ><tspan fill="#0f766e">Kav</tspan><tspan fill="#0b1f1d">ro</tspan></text>`,
);

// The networks have the colours of their plans in the recharge, so that a shop tells them apart at a glance.
const navy = '#1e3a8a';
const red = '#b91c1c';
const violet = '#6d28d9';
const green = '#166534';

// Quiet colours for everybody else, none of them near the one that the firm is known by.
const slate = '#4d6475';
const moss = '#4f6b54';
const clay = '#80604d';
const plum = '#6d5878';
const lagoon = '#3f6c70';

/**
 * The coordinates in initials and service, such as the centre at 72, are written out for this size
 * and have to change with it.
 */
const TILE = 144;
const tile = (color: string, drawing: string) =>
  box(TILE, TILE, `<rect width="${TILE}" height="${TILE}" rx="36" fill="${color}"/>${drawing}`);

/** Like the letters that stand in for a missing picture: dark on a light tile, which holds on any colour. */
const initials = (letters: string, color: string) =>
  tile(
    '#fff',
    `<rect width="${TILE}" height="${TILE}" rx="36" fill="${color}" opacity=".14"/>
     <text x="72" y="74" fill="${color}" font-weight="700" font-size="${letters.length > 2 ? 48 : 62}"
      text-anchor="middle" dominant-baseline="central" letter-spacing="-1">${letters}</text>`,
  );

/**
 * The icon renders as an svg of its own inside the tile, placed by x and y: 36 + 72 + 36 fills the
 * 144. JSX can't stand in a .ts file, hence createElement.
 */
const service = (Icon: LucideIcon, color: string) =>
  tile(
    color,
    renderToStaticMarkup(createElement(Icon, { x: 36, y: 36, size: 72, color: '#fff', strokeWidth: 1.9 })),
  );

const nameplate = (name: string, color: string) => {
  // An estimate of 38 a letter plus 72 for both margins, as nothing measures the text: seven
  // letters give 338, nine give 414.
  const width = 72 + name.length * 38;
  return box(
    width,
    TILE,
    `<rect width="${width}" height="${TILE}" rx="36" fill="${color}"/>
     <text x="${width / 2}" y="74" fill="#fff" font-weight="650" font-size="58" text-anchor="middle"
       dominant-baseline="central">${name}</text>`,
  );
};

/**
 * Each key is a path below the public folder without its ending. Those under operators, upiapps
 * and gateways must match the names that names.ts builds its addresses from, where a gateway has
 * lost its spaces; that is why one firm can need several keys with the same drawing.
 */
const pictures: Record<string, Picture> = {
  favicon: icon(64, { corner: 0.24 }),
  'brand/kavro-logo': wordmark,
  // Where the e-PAN portal looks for it.
  'img/kavro_logo': wordmark,
  'brand/kavro-icon': icon(264),
  'brand/icon-192': icon(192, { corner: 0.22 }),
  'brand/icon-512': icon(512, { corner: 0.22 }),
  'brand/icon-maskable-512': icon(512, { inset: 0.1 }),
  'brand/apple-touch-icon': icon(180),
  'brand/utiitsl-logo': nameplate('UTIITSL', slate),
  'brand/protean-logo': nameplate('Protean', moss),
  'brand/nsdl-bank-logo': nameplate('NSDL Bank', plum),

  'operators/google play': initials('GP', slate),
  'operators/airtel': initials('Ai', red),
  'operators/airtel dth': initials('AD', red),
  'operators/jio': initials('Ji', navy),
  'operators/vodafone': initials('Vi', violet),
  'operators/bsnl topup': initials('BS', green),
  'operators/dish tv': initials('Di', lagoon),
  'operators/tata sky': initials('TP', moss),
  'operators/sun dth': initials('Su', slate),
  'operators/videocon dth': initials('d2h', clay),
  'operators/cesc - west bengal': initials('CE', plum),
  'operators/wbsedcl - west bengal': initials('WB', lagoon),
  'operators/protean': initials('Pr', moss),
  'operators/uti coupon': service(Tickets, '#a64b06'),
  'operators/p pan card': service(IdCard, '#4338ca'),
  'operators/insurance': service(HeartPulse, '#be123c'),
  'operators/biller': service(ReceiptText, '#be185d'),

  'upiapps/phonepe': initials('Ph', moss),
  'upiapps/paytm': initials('Pt', clay),
  'upiapps/gpay': initials('GP', slate),
  'upiapps/bhim': initials('Bh', lagoon),

  'gateways/razorpay': initials('Rp', moss),
  'gateways/payu': initials('PU', plum),
  'gateways/phonepe': initials('Ph', moss),
  'gateways/smartupi': initials('SU', slate),
  'gateways/tez': initials('Te', lagoon),
  'gateways/gpay': initials('GP', slate),
  'gateways/googlepay': initials('GP', slate),
  'gateways/paytm': initials('Pt', clay),
  'gateways/upi': initials('UPI', lagoon),
  'gateways/cashfree': initials('Cf', plum),
};

/**
 * The font goes into each page as data, so the page has nothing to fetch. The resolved address is
 * a file URL in a string, which readFile would take for a plain path.
 */
const font = await readFile(
  fileURLToPath(import.meta.resolve('@fontsource-variable/inter/files/inter-latin-wght-normal.woff2')),
);
/**
 * playwright-core brings no browser along, so one must be installed; CHROMIUM names it where it
 * isn't at the usual path.
 */
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' });
const page = await browser.newPage();
// One after another, since all pictures share the one page.
for (const [name, { width, height, svg }] of Object.entries(pictures)) {
  // The screenshot covers just the window, so this sets the size of the picture.
  await page.setViewportSize({ width, height });
  // Without the reset, the body's default margin would push the drawing aside and cut it off at
  // the far edges.
  await page.setContent(`<style>
    @font-face { font-family: Inter; font-weight: 100 900; src: url(data:font/woff2;base64,${font.toString('base64')}) }
    body { margin: 0; font-family: Inter } svg { display: block }
  </style>${svg}`);
  // A screenshot taken before the font is ready could show the letters in another one.
  await page.evaluate(() => document.fonts.ready);
  // Starts from the folder of this script, so it doesn't matter where it is run from.
  const file = join(import.meta.dirname, '../public', `${name}.png`);
  await mkdir(dirname(file), { recursive: true });
  // Leaving out the page's white keeps the rounded corners transparent. The palette limits a
  // picture to 256 colours, which makes the file smaller.
  await sharp(await page.screenshot({ omitBackground: true }))
    .png({ palette: true, quality: 95, effort: 10 })
    .toFile(file);
}
// An open browser would keep the script from ending.
await browser.close();
