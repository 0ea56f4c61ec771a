import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import { fair_line } from '../database/fair-line.ts';
import type { Account } from '../frame/account.ts';
import { ApiException } from '../frame/answer.ts';
import { media_folder } from '../frame/config.ts';
import { save_failed, write_whole } from '../frame/data-files.ts';
import { param_file } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { photo_file } from '../frame/photos.ts';
import { most_megapixels, read_picture, too_large_to_open } from '../frame/picture-bytes.ts';

const LARGEST = 4 * 1024 * 1024;
const SIDE = 512;

/** Some pictures of a few hundred bytes take long to open: one at a time leaves the process its other threads. */
const one_by_one = fair_line(1);
const MOST_SECONDS = 5;

const bad = (words: string) => new ApiException(words, 'BAD_FILE');

/** Whose photo is under way. A dozen of his that wait for their turn would take a hundred megabytes. */
const under_way = new Set<number>();

export async function upload_photo({ id }: Account): Promise<void> {
  await throttle(`photo:${id}`, 20, 3600);
  if (under_way.has(id)) throw new ApiException('Your last photo is still being prepared.', 'BUSY');
  under_way.add(id);
  await keep_photo(id).finally(() => under_way.delete(id));
}

/** Takes a JPEG or PNG, cuts the middle square out of it and keeps that as the member's photo. */
async function keep_photo(id: number): Promise<void> {
  const file = param_file('photo');
  if (!file) throw bad('Please choose a photo.');
  if (file.bytes.length > LARGEST) throw bad('Photo is too large (max 4 MB).');
  const picture = await read_picture(file.bytes);
  if (!picture) throw bad('Invalid photo (JPG / PNG only).');
  if (too_large_to_open(picture))
    throw bad(`Photo is too large (max ${most_megapixels(picture)} megapixels).`);

  const unwritable = save_failed('Photo folder is not writable.');
  await mkdir(media_folder(), { recursive: true, mode: 0o755 }).catch(unwritable);
  // Never enlarged: one of 1,000 by 1 would become 512,000 wide before its middle is cut out.
  const side = Math.min(SIDE, picture.width, picture.height);
  const square = sharp(picture.bytes)
    .rotate()
    .flatten({ background: '#fff' })
    .resize(side, side, { fit: 'cover' })
    .jpeg({ quality: 85 })
    .timeout({ seconds: MOST_SECONDS });
  const photo = await one_by_one(String(id), () => square.toBuffer()).catch(() => {
    // A picture that only looks like one has no place in a public folder.
    throw bad('Invalid photo (JPG / PNG only).');
  });
  await write_whole(join(media_folder(), photo_file(id)), photo).catch(
    save_failed('Could not save the photo.'),
  );
}

export const remove_photo = ({ id }: Account): Promise<void> =>
  rm(join(media_folder(), photo_file(id)), { force: true });
