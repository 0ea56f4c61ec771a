// Pictures and papers are made small on the phone, before they travel.

import type { PDFDocument } from '@cantoo/pdf-lib';
import { UPLOAD_BYTES } from '../../../contract/pan-offline.ts';
import { base64 } from '../../frame/share.ts';
import { drawn } from '../../kit/smaller-picture.ts';
import { bytesOf, PDF_ADDRESS, sizeOf } from './data-address.ts';

export const PICTURE_TYPES = ['image/jpeg', 'image/png'];

const fail = (words: string) => (): never => {
  throw new Error(words);
};

/** The best quality that stays under the size; the worst when none does. */
function encoded(canvas: HTMLCanvasElement, qualities: number[], under: number): string {
  let address = '';
  for (const quality of qualities) {
    address = canvas.toDataURL('image/jpeg', quality);
    if (sizeOf(address) < under) break;
  }
  return address;
}

const PICTURE_BYTES = 120_000;

export async function shrinkPicture(file: File): Promise<string> {
  if (!PICTURE_TYPES.includes(file.type)) throw new Error('Choose a JPG or PNG picture.');
  const picture = await createImageBitmap(file).catch(fail('The picture could not be read.'));
  try {
    for (const longest of [800, 600, 450]) {
      const address = encoded(drawn(picture, longest), [0.85, 0.75, 0.65, 0.5], PICTURE_BYTES);
      if (sizeOf(address) < PICTURE_BYTES) return address;
    }
  } finally {
    picture.close();
  }
  throw new Error('The picture is too big. Choose a smaller one.');
}

/** A browser turns a picture as its camera noted, and a PDF does not: the note is made unreadable. */
function unturned(jpeg: Uint8Array): Blob {
  const bytes = Uint8Array.from(jpeg);
  for (
    let at = 2;
    bytes[at] === 0xff && bytes[at + 1] !== 0xda;
    at += 2 + bytes[at + 2]! * 256 + bytes[at + 3]!
  )
    if (bytes[at + 1] === 0xe1) bytes[at + 4] = 0;
  return new Blob([bytes], { type: 'image/jpeg' });
}

/** Longest side and quality of the scans, tried until the PDF fits: at first nobody sees a difference. */
const SCANS: Array<[longest: number, quality: number]> = [
  [2000, 0.75],
  [1700, 0.65],
  [1400, 0.6],
  [1200, 0.5],
  [1000, 0.4],
];

async function shrinkScans({ context }: PDFDocument, longest: number, quality: number): Promise<void> {
  const { PDFName, PDFRawStream } = await import('@cantoo/pdf-lib');
  const streams = context
    .enumerateIndirectObjects()
    .flatMap(([ref, stream]) => (stream instanceof PDFRawStream ? [{ ref, stream }] : []));
  const maskOf = ({ stream }: (typeof streams)[number]) => stream.dict.get(PDFName.of('SMask'));
  // A mask has to stay grey.
  const masks = new Set(streams.map(maskOf));
  for (const { ref, stream } of streams) {
    const entry = (name: string) => String(stream.dict.lookup(PDFName.of(name)));
    const size = stream.contents.length;
    const isJpeg =
      entry('Subtype') === '/Image' &&
      entry('Filter').includes('DCTDecode') &&
      !entry('Filter').includes('Flate');
    if (!isJpeg || size < 40_000 || masks.has(ref)) continue;
    const picture = await createImageBitmap(unturned(stream.contents)).catch(() => null);
    if (!picture) continue;
    const canvas = drawn(picture, longest);
    picture.close();
    const smaller = bytesOf(canvas.toDataURL('image/jpeg', quality));
    if (smaller.length === 0 || smaller.length >= size) continue;
    const mask = maskOf({ ref, stream });
    const image = {
      Type: 'XObject',
      Subtype: 'Image',
      Width: canvas.width,
      Height: canvas.height,
      ColorSpace: 'DeviceRGB',
      BitsPerComponent: 8,
      Filter: 'DCTDecode',
      ...(mask && { SMask: mask }),
    };
    context.assign(ref, context.stream(smaller, image));
  }
}

/** In the plain style that PAAM reads. */
async function written(pdf: Uint8Array, scans?: (typeof SCANS)[number]): Promise<string> {
  const { PDFDocument } = await import('@cantoo/pdf-lib');
  const source = await PDFDocument.load(pdf, { ignoreEncryption: true, updateMetadata: false });
  // Its pages could be copied, and nobody could read them.
  if (source.isEncrypted) throw new Error('Encrypted');
  if (scans) await shrinkScans(source, ...scans);
  const plain = await PDFDocument.create();
  for (const page of await plain.copyPages(source, source.getPageIndices())) plain.addPage(page);
  if (plain.getPageCount() === 0) throw new Error('No pages');
  return PDF_ADDRESS + (await plain.saveAsBase64({ useObjectStreams: false }));
}

/**
 * Writes a PDF anew as PAAM takes it. Its scans stay as they are unless it is too large: somebody there has to read
 * them. Unless strict, one that resists comes back as it is.
 */
export async function preparePdf(address: string, strict = false): Promise<string> {
  await import('@cantoo/pdf-lib').catch(
    fail('The PDF cannot be prepared without a connection. Please try again.'),
  );
  try {
    const pdf = bytesOf(address);
    let prepared = await written(pdf);
    for (const scans of SCANS) {
      if (sizeOf(prepared) <= UPLOAD_BYTES) break;
      // Each time from the scans as they came, or every try would blur them further.
      prepared = await written(pdf, scans);
    }
    return prepared;
  } catch {
    if (!strict) return address;
    throw new Error(
      'This PDF could not be prepared (it may be password-protected or damaged). Open it, print it to a new PDF and upload that.',
    );
  }
}

/** What a phone can still work on. */
const MOST_MB = 8;

export async function prepareDocuments(file: File): Promise<string> {
  const advice = 'Compress it or remove pages, then try again.';
  if (file.type !== 'application/pdf') throw new Error('Documents must be one PDF file.');
  if (file.size > MOST_MB * 1_000_000) throw new Error(`The PDF is bigger than ${MOST_MB} MB. ${advice}`);
  const prepared = await preparePdf(
    PDF_ADDRESS + (await base64(file).catch(fail('The file could not be read.'))),
    true,
  );
  if (sizeOf(prepared) > UPLOAD_BYTES)
    throw new Error(`After preparing, the PDF is bigger than 1 MB. ${advice}`);
  return prepared;
}
