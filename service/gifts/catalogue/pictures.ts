// The brands' pictures in our own public folder. Lists show a small copy of each: 5 kB in place of up to 800.

import { createHash } from 'node:crypto';
import { existsSync, readdirSync } from 'node:fs';
import { readdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import { media_folder } from '../../frame/config.ts';
import { write_whole } from '../../frame/data-files.ts';
import type { Picture } from '../../frame/picture-bytes.ts';
import { per_request } from '../../frame/request.ts';
import { api_public_base } from '../../frame/site.ts';

/** The longest side that each kind is stored with. */
const SIDES = { thumb: 640, logo: 256, icon: 256 };

export type PictureKind = keyof typeof SIDES;
export const KINDS = Object.keys(SIDES) as PictureKind[];

/** In the place of a file's name: it was tried, and is not tried again until its address changes. */
export const FAILED = '-';

export const is_stored = (file: string): boolean => file !== '' && file !== FAILED;

export const hbl_logo_dir = (): string => join(media_folder(), 'giftcards');

const hbl_small_name = (file: string): string => `${file.replace(/\.\w+$/, '')}-m.webp`;

export const has_small_copy = (file: string): boolean =>
  existsSync(join(hbl_logo_dir(), hbl_small_name(file)));

/** Once for a whole list: to ask the disk about each of its pictures would hold up everybody else. */
const folder_now = () =>
  per_request('gift_pictures', () => ({
    address: `${api_public_base()}/media/giftcards`,
    files: new Set(existsSync(hbl_logo_dir()) ? readdirSync(hbl_logo_dir()) : []),
  }));

export function hbl_logo_url(file: string, small = true): string {
  if (!is_stored(file)) return '';
  const { address, files } = folder_now();
  return `${address}/${small && files.has(hbl_small_name(file)) ? hbl_small_name(file) : file}`;
}

const within = (bytes: Buffer, side: number) =>
  sharp(bytes).resize(side, side, { fit: 'inside', withoutEnlargement: true });

/** A GIF stays as it is, since it may move; so does what cannot be shrunk. */
async function hbl_shrink({ bytes, format, width, height }: Picture, side: number): Promise<Buffer> {
  if (format === 'gif' || Math.max(width, height) <= side) return bytes;
  return within(bytes, side)
    .toFormat(format, format === 'png' ? { compressionLevel: 8 } : { quality: 86 })
    .toBuffer()
    .catch(() => bytes);
}

/** Tells whether the copy exists afterwards. */
export async function hbl_make_small(file: string): Promise<boolean> {
  if (has_small_copy(file)) return true;
  try {
    const whole = await readFile(join(hbl_logo_dir(), file));
    const small = await within(whole, 360).webp({ quality: 82 }).toBuffer();
    await write_whole(join(hbl_logo_dir(), hbl_small_name(file)), small);
    return true;
  } catch {
    return false;
  }
}

/** Takes the place of the brand's earlier picture of this kind. Its name follows its bytes, so that no cache is ever stale. */
export async function store_picture(brand_id: string, kind: PictureKind, picture: Picture): Promise<string> {
  const bytes = await hbl_shrink(picture, SIDES[kind]);
  const hash = createHash('md5').update(bytes).digest('hex').slice(0, 8);
  const file = `${brand_id}-${kind}-${hash}.${picture.extension}`;
  await write_whole(join(hbl_logo_dir(), file), bytes);
  const earlier = new RegExp(String.raw`^${brand_id}-${kind}-(?!${hash})[0-9a-f]{8}(-m)?\.\w+$`);
  for (const name of await readdir(hbl_logo_dir()))
    if (earlier.test(name)) await rm(join(hbl_logo_dir(), name), { force: true });
  await hbl_make_small(file);
  return file;
}
