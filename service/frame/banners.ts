/*
 * Keeps the banner list as one JSON file in the banners folder under the media folder, and gives
 * the apps a reduced form of it. A change runs inside with_banners, which hands over the stored
 * list, and the work itself must call banners_save to have it written. The public form reads the
 * file without going through with_banners.
 */
import { existsSync, readFileSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { media_folder } from './config.ts';
import { save_failed, with_file, write_whole } from './data-files.ts';
import { read_json, write_json } from './json.ts';
import { picture_address } from './pictures.ts';

export type Banner = { id: string; file: string; title: string; link: string };

export const BANNER_MAX = 10;

export const banners_dir = (): string => join(media_folder(), 'banners');

const list_file = () => join(banners_dir(), 'list.json');

const stored_list = (): unknown =>
  existsSync(list_file()) ? read_json(readFileSync(list_file(), 'utf8')) : [];

/**
 * For showing only: a stored value that is no list counts as empty here. A change must not start
 * from this reading, since saving it would replace the damaged file with an almost empty list.
 */
function banners_list(): Banner[] {
  const stored = stored_list();
  return Array.isArray(stored) ? stored : [];
}

/** For whoever changes the list: nobody else does meanwhile, and one that cannot be read is left as it is. */
export const with_banners = <T>(work: (list: Banner[]) => Promise<T>): Promise<T> =>
  with_file('banners', () => {
    const stored = stored_list();
    if (Array.isArray(stored)) return work(stored);
    return save_failed('The banner list cannot be read, so it was not changed.')(`${list_file()} is damaged`);
  });

export async function banners_save(list: Banner[]): Promise<void> {
  const unwritable = save_failed('Banner folder is not writable.');
  await mkdir(banners_dir(), { recursive: true, mode: 0o755 }).catch(unwritable);
  await write_whole(list_file(), write_json(list)).catch(save_failed('Could not save the banner list.'));
}

/** The banners as the apps show them. */
export const banners_public = (): Array<{ id: string; title: string; link: string; image: string }> =>
  banners_list().flatMap(({ id, file, title, link }) => {
    const image = file && picture_address(`banners/${file}`);
    // A banner without a file name or a picture address is left out; a missing title or link
    // becomes an empty text.
    return image ? [{ id, title: title ?? '', link: link ?? '', image }] : [];
  });
