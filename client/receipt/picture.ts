/*
 * Turns a receipt into a PNG for the customer. It loads pictures and fonts, wraps and measures all
 * text, sizes the canvas from that, and only then draws from top to bottom with `y` as the running
 * position. The order matters: sizing wipes the canvas, and the card's background would cover
 * anything drawn earlier. The measured heights and the steps of `y` describe the same layout, so a
 * change to one needs the same change in the other.
 */
import { PRODUCT } from '../frame/product.ts';
import { disc, drawBadge, drawBrand, font, INK, loadedPicture, plate, write } from './picture-parts.ts';
import { type Receipt, receiptTone, statusWord, titleWords, withoutPrivateRows } from './receipt.ts';
import { wrappedLines } from './wrapped-lines.ts';

export interface PictureOptions {
  logo?: string;
  name?: string;
  /** A number to call, when the site has one. */
  help?: string;
}

const WIDTH = 720;
const MARGIN = 28;
const SIDE = 64;
const VALUE_WIDTH = 360;
const LINE = 32;
const CENTRE = WIDTH / 2;
/**
 * 720 less 64 on both sides leaves 592. Values take 360 of it and a gap 20, so labels wrap at 212.
 */
const INSIDE = WIDTH - 2 * SIDE;

const LABEL = font(500, 23);
const VALUE = font(700, 25);
const TITLE = font(600, 27);
const AMOUNT = font(800, 66);

const TONES = {
  ok: { color: '#059669', tint: '#dff3ec' },
  bad: { color: '#dc2626', tint: '#fbe3e3' },
  wait: { color: '#d97706', tint: '#fbefdc' },
  plain: { color: '#0d9488', tint: '#dcf1ef' },
};

/** A canvas draws with what is there at that moment, so each letter's font file has to be there before. */
async function fontsFor({ title, sign, amount, rows }: Receipt, name: string) {
  // Joins the row texts as well, so a script that occurs in a single row still has its font file
  // requested. A failed load is ignored, and the drawing goes on with a fallback font.
  const letters = [title, sign, amount, name, ...rows.flat()].join('');
  await document.fonts.load(AMOUNT, letters).catch(() => {});
}

/**
 * `toBlob` gives null when it cannot encode, and an error it throws, as for a tainted canvas, ends
 * as null too.
 */
const asPng = (canvas: HTMLCanvasElement) =>
  new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png')).catch(() => null);

/** The receipt as a picture for the customer; nothing when the page cannot draw. */
export async function receiptImage(whole: Receipt, options: PictureOptions = {}): Promise<Blob | null> {
  // The defaults replace only undefined. An empty `logo` stays empty, loads nothing and leads to
  // the name being written.
  const { logo: logoAddress = '/brand/kavro-logo.png', name = PRODUCT, help = '' } = options;
  // Done before anything is measured, so private rows take up no height either.
  const receipt = withoutPrivateRows(whole);
  const canvas = document.createElement('canvas');
  const ink = canvas.getContext('2d');
  if (!ink) return null;
  // Loaded side by side, so two slow logos cost one waiting time and not two.
  const [logo, service] = await Promise.all([
    loadedPicture(logoAddress),
    loadedPicture(receipt.svc),
    fontsFor(receipt, name),
  ]);

  const wrapped = (text: string, width: number, style: string) => {
    // Measuring uses the context's current font, so it must be the one the text is later drawn in.
    ink.font = style;
    return wrappedLines(text, width, (part) => ink.measureText(part).width);
  };
  const title = wrapped(titleWords(receipt.title), INSIDE, TITLE);
  const rows = receipt.rows.map(([label, value]) => {
    const labels = wrapped(label, INSIDE - VALUE_WIDTH - 20, LABEL);
    const values = wrapped(value, VALUE_WIDTH, VALUE);
    // The longer column decides: a label of two lines beside a value of one gives 2 × 32 + 26 =
    // 90.
    return { labels, values, height: LINE * Math.max(labels.length, values.length) + 26 };
  });
  // Mirrors the steps of `y` below, with the same conditions. Status, amount and one title line
  // give 474, so the header ends at 502, which is 26 below the tear at 476.
  const header = 190 + (receipt.status ? 36 : 0) + (receipt.amount ? 82 : 0) + 36 * title.length + 130;
  // Sizing the canvas also clears it and all that was set on it.
  canvas.width = WIDTH;
  canvas.height = MARGIN + header + rows.reduce((sum, { height }) => sum + height, 0) + 150;

  const tone = receiptTone(receipt.status);
  const { color, tint } = TONES[tone];
  drawCard(ink, canvas.height, header, color, tint);

  // Set after the canvas got its size, which would have reset it, and before `drawBrand`, which
  // may write the name.
  ink.textAlign = 'center';
  ink.textBaseline = 'middle';
  let y = MARGIN + 64;
  drawBrand(ink, { logo, name, service }, CENTRE, y);
  y += 118;
  drawBadge(ink, tone, receipt.sign, color, CENTRE, y);
  y += 88;
  if (receipt.status) {
    write(ink, statusWord(receipt.status).toUpperCase(), CENTRE, y + 8, font(800, 23), color, INSIDE);
    y += 36;
  }
  if (receipt.amount) {
    write(ink, receipt.sign + receipt.amount, CENTRE, y + 34, AMOUNT, INK.dark, INSIDE);
    y += 82;
  }
  for (const line of title) {
    // Needs no width limit, as these lines were already wrapped to `INSIDE`.
    write(ink, line, CENTRE, y + 12, TITLE, INK.grey);
    y += 36;
  }
  y += 24;
  drawTear(ink, y);
  y += 34;

  for (const [at, { labels, values, height }] of rows.entries()) {
    // The first row has no line above it, because the tear already separates it from the header.
    if (at) {
      ink.fillStyle = INK.line;
      ink.fillRect(SIDE, y, INSIDE, 1.5);
    }
    // The middle of a text line: the first sits at y + 29, the centre of a one-line row 58 high.
    // Both columns start there, so a shorter one stays at the top.
    const line = (index: number) => y + 13 + LINE * (index + 0.5);
    ink.textAlign = 'left';
    for (const [index, text] of labels.entries()) write(ink, text, SIDE, line(index), LABEL, INK.grey);
    ink.textAlign = 'right';
    for (const [index, text] of values.entries())
      write(ink, text, WIDTH - SIDE, line(index), VALUE, INK.dark);
    y += height;
  }

  // The rows left the alignment at right. One closing line sits at 56; with a help number, the two
  // at 40 and 74 centre on nearly the same height.
  ink.textAlign = 'center';
  write(ink, `Thank you for using ${name}`, CENTRE, y + (help ? 40 : 56), font(600, 22), INK.frame, INSIDE);
  if (help) write(ink, `Help: ${help}`, CENTRE, y + 74, font(500, 21), INK.grey, INSIDE);
  return asPng(canvas);
}

function drawCard(
  ink: CanvasRenderingContext2D,
  height: number,
  header: number,
  color: string,
  tint: string,
) {
  ink.fillStyle = INK.frame;
  ink.fillRect(0, 0, WIDTH, height);
  plate(ink, MARGIN, MARGIN, WIDTH - 2 * MARGIN, height - 2 * MARGIN, 36);
  ink.save();
  // Clipped to the card that the last path drew.
  ink.clip();
  const fade = ink.createLinearGradient(0, MARGIN, 0, MARGIN + header);
  fade.addColorStop(0, tint);
  fade.addColorStop(1, '#fff');
  ink.fillStyle = fade;
  ink.fillRect(MARGIN, MARGIN, WIDTH - 2 * MARGIN, header);
  disc(ink, MARGIN + 30, MARGIN + 40, 130, color, 0.1);
  disc(ink, WIDTH - MARGIN - 20, MARGIN + header - 80, 100, color, 0.1);
  // Lifts the clip, which would otherwise hold for everything drawn afterwards.
  ink.restore();
}

/** A dashed line between two notches, where a ticket would be torn. */
function drawTear(ink: CanvasRenderingContext2D, y: number) {
  ink.strokeStyle = '#b9cac8';
  ink.lineWidth = 2;
  // Undoes the round caps left by `drawBadge`, which would lengthen each dash and nearly close the
  // gaps.
  ink.lineCap = 'butt';
  ink.setLineDash([10, 9]);
  ink.beginPath();
  ink.moveTo(MARGIN + 32, y);
  ink.lineTo(WIDTH - MARGIN - 32, y);
  ink.stroke();
  ink.setLineDash([]);
  // In the frame's colour and centred on the card's edges, the discs look like bites out of the
  // card. Their radius of 20 ends 12 short of the dashes.
  for (const edge of [MARGIN, WIDTH - MARGIN]) disc(ink, edge, y, 20, INK.frame);
}
