import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { home_folder, local_config, media_folder } from '../frame/config.ts';
import { photo_file } from '../frame/photos.ts';

/** Where a demo home finds its outside world. */
type OutsideWorld = { url: string; mail_port: number };

/** Makes the folder with its places. Only its owner can list it; the database's own user passes through. */
export function make_home_folder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o711 });
  mkdirSync(join(folder, 'private'), { recursive: true, mode: 0o700 });
  mkdirSync(join(folder, 'media'), { recursive: true });
}

/** The outside world of a demo home; nothing when the home is new or has a configuration of its own. */
export const known_outside_world = () => local_config().demo as OutsideWorld | undefined;

/** A home becomes a demo unless somebody has configured it. */
export const is_demo_home = (): boolean =>
  !existsSync(join(home_folder(), 'local.json')) || known_outside_world() !== undefined;

/** For files that hold secrets. */
export const write_private = (file: string, content: object): void =>
  writeFileSync(file, `${JSON.stringify(content, null, 2)}\n`, { mode: 0o600 });

/**
 * Without a salt the names of photos can be guessed. Those that stand already get new ones, which a running service
 * learns when it starts again. Tells whether there was none.
 */
export function draw_photo_salt(): boolean {
  const file = join(home_folder(), 'local.json');
  const settings = JSON.parse(readFileSync(file, 'utf8'));
  if ('photo_salt' in settings) return false;
  const pictures = existsSync(media_folder()) ? readdirSync(media_folder()) : [];
  const members = pictures.flatMap((name) => /^p(\d+)_\w+\.jpg$/.exec(name)?.[1] ?? []).map(Number);
  const known = members.map((id) => [id, photo_file(id)] as const);
  settings.photo_salt = randomBytes(16).toString('hex');
  write_private(file, settings);
  // This process may have read the file already.
  local_config().photo_salt = settings.photo_salt;
  for (const [id, name] of known)
    if (pictures.includes(name)) renameSync(join(media_folder(), name), join(media_folder(), photo_file(id)));
  return true;
}
