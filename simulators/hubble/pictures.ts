/*
 * Draws a gift card or a logo as SVG from a brand's title and colour and turns it into a PNG on
 * request. Nothing is stored, so each request draws anew.
 */
import sharp from 'sharp';
import { safe } from '../html.ts';
import { type Answer, bytes, type Visit } from '../visit.ts';
import { LOOKS } from './brands.ts';

const WHITE = 'fill="#fff" font-family="sans-serif" font-weight="700" text-anchor="middle"';

const DRAWINGS: Record<string, (title: string, colour: string) => string> = {
  // Long titles shrink to fit: "KFC" would get 280 and is held at 76, while the 15 characters of
  // "Barbeque Nation" give 840 / 15 = 56.
  card: (title, colour) => `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="400">
    <rect width="640" height="400" fill="${colour}"/>
    <g fill="#fff" opacity=".1"><circle cx="580" cy="20" r="170"/><circle cx="60" cy="420" r="140"/></g>
    <text x="320" y="222" font-size="${Math.min(76, 840 / title.length)}" ${WHITE}>${safe(title)}</text></svg>`,
  logo: (title, colour) => `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128">
    <rect width="128" height="128" fill="${colour}"/>
    <text x="64" y="89" font-size="72" ${WHITE}>${safe(title.charAt(0))}</text></svg>`,
};

/** The picture host: "<brand>/card.png" and "<brand>/logo.png". */
export async function draw_picture({ path }: Visit): Promise<Answer | undefined> {
  // A path that does not match leaves id empty, which no brand has. Once a look is found, kind
  // must be "card" or "logo", which is why DRAWINGS[kind] can be relied on.
  const [, id = '', kind = ''] = /^(\w+)\/(card|logo)\.png$/.exec(path) ?? [];
  const look = LOOKS.get(id);
  if (!look) return undefined;
  const drawing = Buffer.from(DRAWINGS[kind]!(look.title, look.colour));
  return bytes(await sharp(drawing).png().toBuffer(), 'image/png');
}
