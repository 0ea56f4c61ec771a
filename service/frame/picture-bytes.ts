import sharp from 'sharp';

/** How the files of each format begin. */
const FORMATS = {
  jpeg: { extension: 'jpg', begins: /^\xff\xd8\xff/ },
  png: { extension: 'png', begins: /^\x89PNG\r\n/ },
  webp: { extension: 'webp', begins: /^RIFF.{4}WEBP/s },
  gif: { extension: 'gif', begins: /^GIF8[79]a/ },
};

type PictureFormat = keyof typeof FORMATS;

export type Picture = {
  bytes: Buffer;
  format: PictureFormat;
  extension: string;
  /** For a Content-Type. */
  type: string;
  width: number;
  height: number;
  /** Interlaced or progressive: whoever opens it holds the whole picture several times over. */
  interlaced: boolean;
};

/** What a PNG needs to be shown and printed. */
const CHUNKS = new Set(['IHDR', 'PLTE', 'tRNS', 'pHYs', 'eXIf', 'IDAT', 'IEND']);

/** Texts and colour profiles in a PNG are compressed, and some kilobytes of them unfold to gigabytes at the first look. */
function without_extras(png: Buffer): Buffer {
  const kept = [png.subarray(0, 8)];
  for (let at = 8, next: number; at + 8 <= png.length; at = next) {
    next = at + 12 + png.readUInt32BE(at);
    if (CHUNKS.has(png.toString('latin1', at + 4, at + 8))) kept.push(png.subarray(at, next));
  }
  return Buffer.concat(kept);
}

/** A progressive JPEG is written in some ten scans. A small file can hold a hundred thousand, each as large as the picture. */
const MOST_SCANS = 100;
const BEGINS_SCAN = '\xff\xda';

/**
 * Judges a file by its bytes, whatever its name or sender says, and gives it as it may be opened. Null when it is no
 * picture in one of the formats.
 */
export async function read_picture(
  sent: Buffer,
  formats: PictureFormat[] = ['jpeg', 'png'],
): Promise<Picture | null> {
  // Looked at first, so that a stranger's file reaches no reader of any other format.
  const format = formats.find((name) => FORMATS[name].begins.test(sent.toString('latin1', 0, 12)));
  if (!format) return null;
  if (format === 'jpeg' && sent.toString('latin1').split(BEGINS_SCAN, MOST_SCANS + 2).length > MOST_SCANS + 1)
    return null;
  const bytes = format === 'png' ? without_extras(sent) : sent;
  try {
    const { width, height, isProgressive: interlaced } = await sharp(bytes).metadata();
    return {
      bytes,
      format,
      extension: FORMATS[format].extension,
      type: `image/${format}`,
      width,
      height,
      interlaced,
    };
  } catch {
    return null;
  }
}

/**
 * A phone's own pictures have some 12. Only a plain JPEG is opened smaller from the start, and only where its short side
 * allows it.
 */
export const most_megapixels = ({ format, interlaced, width, height }: Picture): number =>
  format === 'jpeg' && !interlaced && Math.min(width, height) >= 2000 ? 64 : 13;

/** A small file can hold a picture that takes a gigabyte when it is opened. */
export const too_large_to_open = (picture: Picture): boolean =>
  picture.width * picture.height > most_megapixels(picture) * 1e6;

export const data_address = ({ type, bytes }: Pick<Picture, 'type' | 'bytes'>): string =>
  `data:${type};base64,${bytes.toString('base64')}`;
