import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import type { Account } from '../frame/account.ts';
import { ApiException } from '../frame/answer.ts';
import { media_folder } from '../frame/config.ts';
import { save_failed, write_whole } from '../frame/data-files.ts';
import { param_file } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { photo_file } from '../frame/photos.ts';
import { as_jpeg, MOST_MEGAPIXELS, read_picture, too_large_to_open } from '../frame/picture-bytes.ts';

const LARGEST = 4 * 1024 * 1024;
const SIDE = 512;

const bad = (words: string) => new ApiException(words, 'BAD_FILE');

/** Takes a JPEG or PNG, cuts the middle square out of it and keeps that as the member's photo. */
export async function upload_photo({ id }: Account): Promise<void> {
  await throttle(`photo:${id}`, 20, 3600);
  const file = param_file('photo');
  if (!file) throw bad('Please choose a photo.');
  if (file.bytes.length > LARGEST) throw bad('Photo is too large (max 4 MB).');
  const picture = await read_picture(file.bytes);
  if (!picture) throw bad('Invalid photo (JPG / PNG only).');
  if (too_large_to_open(picture)) throw bad(`Photo is too large (max ${MOST_MEGAPIXELS} megapixels).`);

  const unwritable = save_failed('Photo folder is not writable.');
  await mkdir(media_folder(), { recursive: true, mode: 0o755 }).catch(unwritable);
  // Never enlarged: one of 1,000 by 1 would become 512,000 wide before its middle is cut out.
  const side = Math.min(SIDE, picture.width, picture.height);
  const square = sharp(picture.bytes)
    .rotate()
    .flatten({ background: '#fff' })
    .resize(side, side, { fit: 'cover' });
  const photo = await as_jpeg(square, 85).catch(() => {
    // A picture that only looks like one has no place in a public folder.
    throw bad('Invalid photo (JPG / PNG only).');
  });
  await write_whole(join(media_folder(), photo_file(id)), photo).catch(
    save_failed('Could not save the photo.'),
  );
}

export const remove_photo = ({ id }: Account): Promise<void> =>
  rm(join(media_folder(), photo_file(id)), { force: true });
