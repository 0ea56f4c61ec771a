import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { home_folder, local_config, media_folder } from '../frame/config.ts';

/** Where a demo home finds its outside world. */
export type OutsideWorld = { url: string; mail_port: number };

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

/** Without a salt the names of photos can be guessed. A home that has photos keeps what named them. */
export function draw_photo_salt(): void {
  const file = join(home_folder(), 'local.json');
  const settings = JSON.parse(readFileSync(file, 'utf8'));
  const pictures = existsSync(media_folder()) ? readdirSync(media_folder()) : [];
  if ('photo_salt' in settings || pictures.some((name) => /^p\d+_\w+\.jpg$/.test(name))) return;
  settings.photo_salt = randomBytes(16).toString('hex');
  write_private(file, settings);
  // This process may have read the file already.
  local_config().photo_salt = settings.photo_salt;
}
