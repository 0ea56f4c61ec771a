import type { Receipt } from '../receipt.ts';
import { type PrintHeader, type PrintLine, receiptPrintLayout, type TextSize } from './layout.ts';
import type { Paper } from './settings.ts';

const ESC = 0x1b;
const GS = 0x1d;
export const RESET = [ESC, 0x40];
/** Eight empty lines bring the last one past the cutter; then feed and cut. */
export const FEED_AND_CUT = [...Array(8).fill(0x0a), GS, 0x56, 66, 0];

const LEFT = [ESC, 0x61, 0];
const CENTRE = [ESC, 0x61, 1];
const bold = (on: boolean) => [ESC, 0x45, on ? 1 : 0];
const inverted = (on: boolean) => [GS, 0x42, on ? 1 : 0];
const size = (code: number) => [GS, 0x21, code];

/** Thermal printers know ASCII, and much else can be spelt with it. */
const spelt = (text: string) =>
  text
    .replaceAll('₹', 'Rs.')
    .replace(/[−–—·•]/g, '-')
    .replace(/[‘’]/g, "'")
    .replace(/[“”]/g, '"')
    .replaceAll('…', '...')
    .replace(/\r?\n/g, ' ');

const foldToAscii = (text: string) => spelt(text).replace(/[^\x20-\x7e]/gu, '?');

/** False where a name in Hindi, for one, would come out as question marks. */
export const canWrite = (receipt: Receipt, header?: PrintHeader): boolean =>
  /^[\x20-\x7e]*$/.test(spelt(JSON.stringify(receiptPrintLayout(receipt, header))));

export class EscPosBuffer {
  #bytes: number[] = [];

  raw(...parts: Iterable<number>[]) {
    for (const part of parts) for (const byte of part) this.#bytes.push(byte);
    return this;
  }
  text(text: string) {
    for (const letter of foldToAscii(text)) this.#bytes.push(letter.charCodeAt(0));
    return this;
  }
  line(text = '') {
    return this.text(text).raw([0x0a]);
  }
  bytes() {
    return Uint8Array.from(this.#bytes);
  }
}

/** Words filled into lines of so many characters; a word longer than a line is cut into slices. */
function wrapped(text: string, width: number): string[] {
  const lines: string[] = [];
  let line = '';
  const close = () => {
    if (line) lines.push(line);
    line = '';
  };
  for (const word of foldToAscii(text).split(' ')) {
    if (word.length > width) {
      close();
      for (let at = 0; at < word.length; at += width) lines.push(word.slice(at, at + width));
    } else if (line && line.length + 1 + word.length <= width) {
      line += ` ${word}`;
    } else {
      close();
      line = word;
    }
  }
  close();
  return lines.length ? lines : [''];
}

/** The printer's size code (width factor − 1, height factor − 1) that still lets the text stand well. */
function sizeCode(wanted: TextSize, length: number, columns: number) {
  if (wanted === 'xl') return length <= Math.floor(columns / 3) ? 0x22 : 0x11;
  if (wanted === 'big') return length <= columns / 2 ? 0x11 : 0x01;
  return wanted === 'tall' ? 0x01 : 0x00;
}

function printLine(out: EscPosBuffer, line: PrintLine, columns: number) {
  switch (line.kind) {
    case 'rule':
      return out.raw(LEFT).line((line.heavy ? '=' : '-').repeat(columns));
    case 'bar': {
      const text = foldToAscii(line.text);
      const before = ' '.repeat(Math.max(0, Math.floor((columns - text.length) / 2)));
      out.raw(LEFT, inverted(true), bold(true)).line((before + text).padEnd(columns));
      return out.raw(bold(false), inverted(false));
    }
    case 'text': {
      const code = sizeCode(line.size, foldToAscii(line.text).length, columns);
      out.raw(CENTRE, bold(line.bold), size(code));
      for (const part of wrapped(line.text, Math.floor(columns / ((code >> 4) + 1)))) out.line(part);
      return out.raw(size(0), bold(false));
    }
    case 'pair': {
      out.raw(LEFT);
      const label = foldToAscii(line.label);
      const value = foldToAscii(line.value);
      if (label.length + 1 + value.length <= columns) {
        return out.line(label + value.padStart(columns - label.length));
      }
      for (const part of wrapped(label, columns)) out.line(part);
      for (const part of wrapped(value, columns - 2)) out.line(part.padStart(columns));
    }
  }
}

/** The receipt in the printer's own letters: fast, ASCII only. */
export function escposText(receipt: Receipt, paper: Paper, header?: PrintHeader): Uint8Array<ArrayBuffer> {
  const out = new EscPosBuffer().raw(RESET);
  for (const line of receiptPrintLayout(receipt, header)) printLine(out, line, paper === 80 ? 48 : 32);
  return out.raw(LEFT, FEED_AND_CUT).bytes();
}
