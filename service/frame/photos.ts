import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import { fetch_one, fetch_value } from '../database/sql.ts';
import { from_base64 } from './base64.ts';
import { db_credentials, local_config, media_folder } from './config.ts';
import { write_whole } from './data-files.ts';
import { is_record, read_json } from './json.ts';
import { log } from './log.ts';
import { as_jpeg, read_picture, too_large_to_open } from './picture-bytes.ts';
import { picture_address } from './pictures.ts';

/** A public picture under a name that outsiders cannot guess. */
export function photo_file(id: number): string {
  const salt = String(local_config().photo_salt ?? 'kavro-photo-');
  const digest = createHash('sha256').update(`${salt}${id}-${db_credentials().name}`).digest('hex');
  return `p${id}_${digest.slice(0, 12)}.jpg`;
}

/** The address of the account's photo; empty when there is none. */
export async function photo_url(id: number): Promise<string> {
  const name = photo_file(id);
  const path = join(media_folder(), name);
  if (!existsSync(path)) await ensure_default_photo(id, path);
  return picture_address(name);
}

const HOUR = 3600_000;

const rest_flag = (id: number): string => join(media_folder(), `n${id}.flag`);

/** For whoever has just stored a KYC photo: it shows at once. */
export const end_photo_rest = (id: number): Promise<void> => rm(rest_flag(id), { force: true });

/** Until somebody uploads a photo, the one of his KYC serves; without any, the search rests for an hour. */
async function ensure_default_photo(id: number, path: string): Promise<void> {
  const searched = rest_flag(id);
  try {
    const last = await stat(searched).catch(() => null);
    if (last && Date.now() - last.mtimeMs < HOUR) return;
    const photo = await kyc_photo(id);
    if (!photo) return await writeFile(searched, '');
    const upright = sharp(photo).rotate().flatten({ background: '#fff' });
    await write_whole(path, await as_jpeg(upright, 88).catch(() => photo));
    await rm(searched, { force: true });
  } catch (error) {
    log('portal_api', error, `default photo of account ${id}:`);
  }
}

async function kyc_photo(id: number): Promise<Buffer | null> {
  const kyc = await fetch_one<{ aadhaar_image: string | null; kyc_response: string | null }>(
    'SELECT aadhaar_image, kyc_response FROM kyc_users WHERE user_id = ? ORDER BY id DESC LIMIT 1',
    [id],
  );
  const photo =
    (await decode_photo(kyc?.aadhaar_image ?? '')) ??
    (await find_photo_in(read_json(kyc?.kyc_response ?? '')));
  if (photo) return photo;
  const older = await fetch_value<string | null>('SELECT kyc_data FROM loginusers WHERE id = ?', [id]);
  return find_photo_in(read_json(older ?? ''));
}

const USUAL_NAMES = ['image', 'photo', 'photo_link', 'profile_image'];

/** Finds a picture anywhere in a decoded JSON value, under the usual names first. */
async function find_photo_in(value: unknown): Promise<Buffer | null> {
  if (typeof value === 'string') return decode_photo(value);
  if (typeof value !== 'object' || value === null) return null;
  const usual = is_record(value) ? USUAL_NAMES.map((name) => value[name]) : [];
  const nested = Object.values(value).filter((member) => typeof member === 'object');
  for (const member of [...usual, ...nested]) {
    const found = await find_photo_in(member);
    if (found) return found;
  }
  return null;
}

/** Reads a Base64 picture, plain or as a data address. */
async function decode_photo(text: string): Promise<Buffer | null> {
  const whole = text.trim();
  if (whole.length < 300) return null;
  const bytes = from_base64(whole.replace(/^data:image[^,]*,/i, ''));
  if (!bytes || bytes.length < 200) return null;
  const picture = await read_picture(bytes, ['jpeg', 'png', 'webp', 'gif']);
  return picture && !too_large_to_open(picture) ? picture.bytes : null;
}
