/*
 * Turns a receipt into the bytes for a thermal printer, as ESC/POS text or as a picture in black
 * dots. For a picture, the laid-out lines are painted down a tall canvas, and each call of
 * drawLine returns the y at which the next one starts. The used part is then reduced to one bit a
 * dot and sent in bands between the reset and the final feed and cut.
 */
import type { Receipt } from '../receipt.ts';
import { filledLines, wrappedLines } from '../wrapped-lines.ts';
import { EscPosBuffer, escposText, FEED_AND_CUT, RESET } from './escpos.ts';
import { type PrintHeader, type PrintLine, receiptPrintLayout } from './layout.ts';
import type { Paper, PrinterSettings } from './settings.ts';

const FONTS = '"Noto Sans Bengali", "Segoe UI", Arial, sans-serif';
const MARGIN = 8;
const TALLEST = 4000;
/**
 * Dot rows in one image command. It has to stay below 256, because the command below sends the
 * height in its low byte and leaves the high byte 0.
 */
const BAND = 200;

/** Draws one line of the receipt and gives how far down it reached. */
function drawLine(
  ink: CanvasRenderingContext2D,
  line: PrintLine,
  y: number,
  dots: number,
  base: number,
): number {
  const width = dots - 2 * MARGIN;
  const font = (weight: number, size: number) => {
    ink.font = `${weight} ${size}px ${FONTS}`;
  };
  const measure = (text: string) => ink.measureText(text).width;
  // The last argument squeezes a word that is wider than the paper, or its ends would be missing.
  const write = (text: string, align: 'left' | 'center' | 'right', top: number) => {
    ink.textAlign = align;
    ink.fillText(text, { left: MARGIN, center: dots / 2, right: dots - MARGIN }[align], top, width);
  };

  switch (line.kind) {
    case 'rule':
      if (line.heavy) ink.fillRect(MARGIN, y + 3, width, 3);
      else for (let x = MARGIN; x < dots - MARGIN; x += 12) ink.fillRect(x, y + 4, 7, 2);
      return y + 14;

    case 'bar':
      ink.fillRect(0, y + 4, dots, base + 14);
      ink.fillStyle = '#fff';
      font(800, base);
      write(line.text, 'center', y + 9);
      // The context is shared by all lines, so the next ones would print white on white without
      // this.
      ink.fillStyle = '#000';
      return y + base + 28;

    case 'text': {
      const size = { xl: 3 * base, big: base + 14, tall: base + 3, none: base - 3 }[line.size];
      font(line.size === 'xl' || line.size === 'big' ? 800 : line.bold ? 700 : 500, size);
      for (const part of filledLines(line.text, width, measure)) {
        write(part, 'center', y);
        y += size + 8;
      }
      return y;
    }

    case 'pair': {
      font(500, base - 2);
      write(line.label, 'left', y);
      const labelWidth = measure(line.label);
      font(700, base - 2);
      // At 58 mm the width is 384 - 16 = 368 dots: a label of 150 and a value of 220 need 382 with
      // the gap of 12, so the value moves below its label.
      const besides = labelWidth + measure(line.value) + 12 <= width;
      if (!besides) y += base + 2;
      for (const part of besides ? [line.value] : wrappedLines(line.value, width, measure)) {
        write(part, 'right', y);
        y += base + 2;
      }
      return y + 6;
    }
  }
}

/** Eight dots a byte, the leftmost in its highest bit. */
function bitsOf({ data, width, height }: ImageData): Uint8Array {
  // The width must be a multiple of 8, as 576 and 384 are, or rows would not start on a whole
  // byte.
  const bits = new Uint8Array((width / 8) * height);
  for (let dot = 0; dot < width * height; dot++) {
    const [red, green, blue] = [data[dot * 4]!, data[dot * 4 + 1]!, data[dot * 4 + 2]!];
    // Dot 10 lies in byte 1 and sets 0x80 >> 2 = 0x20. Grey edges of letters turn black below a
    // brightness of 150.
    if (0.3 * red + 0.59 * green + 0.11 * blue < 150) bits[dot >> 3]! |= 0x80 >> (dot & 7);
  }
  return bits;
}

/** The receipt as a picture, for names in scripts that the printer has no letters for. */
function escposRaster(receipt: Receipt, paper: Paper, header?: PrintHeader): Uint8Array<ArrayBuffer> {
  const dots = paper === 80 ? 576 : 384;
  const base = paper === 80 ? 24 : 22;
  const canvas = document.createElement('canvas');
  canvas.width = dots;
  canvas.height = TALLEST;
  const ink = canvas.getContext('2d', { willReadFrequently: true });
  if (!ink) return escposText(receipt, paper, header);

  // An unpainted canvas is transparent and reads as zeros, which bitsOf would print as solid
  // black.
  ink.fillStyle = '#fff';
  ink.fillRect(0, 0, dots, TALLEST);
  ink.fillStyle = '#000';
  ink.textBaseline = 'top';
  let y = 6;
  for (const line of receiptPrintLayout(receipt, header)) y = drawLine(ink, line, y, dots, base);
  const height = Math.min(TALLEST, Math.ceil(y + 6));

  const row = dots / 8;
  const bits = bitsOf(ink.getImageData(0, 0, dots, height));
  const out = new EscPosBuffer().raw(RESET);
  // A height of 450 goes out as bands of 200, 200 and 50 rows.
  for (let top = 0; top < height; top += BAND) {
    const lines = Math.min(BAND, height - top);
    out.raw([0x1d, 0x76, 0x30, 0, row, 0, lines, 0], bits.subarray(top * row, (top + lines) * row));
  }
  return out.raw(FEED_AND_CUT).bytes();
}

/**
 * A style that nobody has chosen gives text.
 */
export const renderReceiptBytes = (
  receipt: Receipt,
  { style, paper }: PrinterSettings,
  header?: PrintHeader,
) => (style === 'picture' ? escposRaster : escposText)(receipt, paper, header);
