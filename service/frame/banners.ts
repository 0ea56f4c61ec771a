import { existsSync, readFileSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { media_folder } from './config.ts';
import { save_failed, write_whole } from './data-files.ts';
import { read_json, write_json } from './json.ts';
import { picture_address } from './pictures.ts';

export type Banner = { id: string; file: string; title: string; link: string };

export const BANNER_MAX = 10;

export const banners_dir = (): string => join(media_folder(), 'banners');

const list_file = () => join(banners_dir(), 'list.json');

export function banners_list(): Banner[] {
  const stored = existsSync(list_file()) ? read_json(readFileSync(list_file(), 'utf8')) : null;
  return Array.isArray(stored) ? stored : [];
}

export async function banners_save(list: Banner[]): Promise<void> {
  const unwritable = save_failed('Banner folder is not writable.');
  await mkdir(banners_dir(), { recursive: true, mode: 0o755 }).catch(unwritable);
  await write_whole(list_file(), write_json(list)).catch(save_failed('Could not save the banner list.'));
}

/** The banners as the apps show them. */
export const banners_public = (): Array<{ id: string; title: string; link: string; image: string }> =>
  banners_list().flatMap(({ id, file, title, link }) => {
    const image = file && picture_address(`banners/${file}`);
    return image ? [{ id, title: title ?? '', link: link ?? '', image }] : [];
  });
