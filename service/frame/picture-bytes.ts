import sharp, { type Sharp } from 'sharp';
import { lines } from '../database/turns.ts';

// It would keep a hundred opened pictures, of up to 150 MB each.
sharp.cache(false);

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
};

/** Judges a file by its bytes, whatever its name or sender says. Null when it is no picture in one of the formats. */
export async function read_picture(
  bytes: Buffer,
  formats: PictureFormat[] = ['jpeg', 'png'],
): Promise<Picture | null> {
  // Looked at first, so that a stranger's file reaches no reader of any other format.
  const format = formats.find((name) => FORMATS[name].begins.test(bytes.toString('latin1', 0, 12)));
  if (!format) return null;
  try {
    const { width, height } = await sharp(bytes).metadata();
    return { bytes, format, extension: FORMATS[format].extension, type: `image/${format}`, width, height };
  } catch {
    return null;
  }
}

export const MOST_MEGAPIXELS = 50;

/** A small file can hold a picture that takes a gigabyte when it is opened. */
export const too_large_to_open = ({ width, height }: Picture): boolean =>
  width * height > MOST_MEGAPIXELS * 1e6;

const one_by_one = lines(1);

/** Opened, the largest take 170 MB each, so the process opens one after another. */
export const as_jpeg = (picture: Sharp, quality: number): Promise<Buffer> =>
  one_by_one('', () => picture.jpeg({ quality }).timeout({ seconds: 20 }).toBuffer());

export const data_address = ({ type, bytes }: Pick<Picture, 'type' | 'bytes'>): string =>
  `data:${type};base64,${bytes.toString('base64')}`;
