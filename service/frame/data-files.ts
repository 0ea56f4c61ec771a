import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { chmod, link, mkdir, open, readFile, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { ErrorCode } from '../../contract/answer.ts';
import { with_lock } from '../database/locks.ts';
import { data_file, home_folder } from './config.ts';
import { ApiException } from './errors.ts';
import { is_record, read_json, read_record, write_json } from './json.ts';
import { log } from './log.ts';

/** Writes a file whole: a reader sees the old one or the new one, never half of either. */
export const write_whole = (path: string, content: string | Buffer, mode = 0o644): Promise<void> =>
  by_draft(path, content, mode, rename);

/** Writes a file whole unless there is one. Of two who try at once the first wins, without any lock. */
export const write_once = (path: string, content: string, mode: number): Promise<void> =>
  by_draft(path, content, mode, link).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EEXIST') throw error;
  });

async function by_draft(path: string, content: string | Buffer, mode: number, put: typeof rename) {
  await mkdir(dirname(path), { recursive: true, mode: 0o755 });
  const draft = `${path}.${randomBytes(6).toString('hex')}`;
  try {
    const file = await open(draft, 'w', mode);
    try {
      await file.writeFile(content);
      await file.sync();
    } finally {
      await file.close();
    }
    await chmod(draft, mode);
    await put(draft, path);
  } finally {
    await rm(draft, { force: true });
  }
}

/** For the `catch` of a write: the user reads these words, the log what was in the way. */
export const save_failed =
  (words: string, code: ErrorCode = 'SERVER_ERROR') =>
  (error: unknown): never => {
    log('files', error, words);
    throw new ApiException(words, code, 500);
  };

/** A settings file as an object; missing or unreadable counts as empty. */
export function read_settings(name: string): Record<string, unknown> {
  return read_record(read_private(name));
}

const busy = () => {
  throw new Error('Another change of this file takes too long');
};

/** Runs the work while nobody else changes the file, whichever process he is in. */
export const with_file = <T>(name: string, work: () => Promise<T>): Promise<T> =>
  with_lock(`kavro_file_${name}`, 10, work, busy);

/**
 * Changes a settings file under its lock: what others changed meanwhile stays.
 * A file that cannot be read is left as it is, and the change fails.
 */
export const change_settings = (
  name: string,
  change: (current: Record<string, unknown>) => Record<string, unknown>,
  mode = 0o640,
): Promise<Record<string, unknown>> =>
  with_file(name, async () => {
    const path = data_file(name);
    const current = existsSync(path) ? read_json(await readFile(path, 'utf8')) : {};
    if (!is_record(current)) throw new Error(`${name} is damaged`);
    const changed = change(current);
    await write_whole(path, write_json(changed), mode);
    return changed;
  });

/** The text of a private file; empty when there is none. */
export function read_private(name: string): string {
  const path = data_file(name);
  return existsSync(path) ? readFileSync(path, 'utf8').trim() : '';
}

/** Whether something was made with a secret already: then a missing one is lost, and a new one would open nothing. */
export type InUse = () => Promise<boolean>;

const lost = (name: string) =>
  new Error(`private/${name} is missing or damaged. Restore the home folder of this database.`);

/** A home whose disk is away looks like a new one. */
export const is_home_away = (): boolean => !existsSync(join(home_folder(), 'local.json'));

/** Draws a secret of this installation, unless the one that there was is only out of reach. */
export async function draw_secret(name: string, bytes: number, in_use: InUse): Promise<string> {
  if (is_home_away() || (await in_use())) throw lost(name);
  return randomBytes(bytes).toString('hex');
}

/** A secret to check something with. That only reads: a new one would make every right answer wrong. */
export function known_secret(name: string, bytes: number): string {
  const known = read_private(name);
  if (known.length < bytes * 2) throw lost(name);
  return known;
}

/** A secret made once for this installation and kept in a private file; one that is too short is replaced. */
export async function kept_secret(
  name: string,
  bytes: number,
  { shortest = bytes * 2, in_use = async () => false }: { shortest?: number; in_use?: InUse } = {},
): Promise<string> {
  const known = read_private(name);
  if (known.length >= shortest) return known;
  return with_file(name, async () => {
    const made_meanwhile = read_private(name);
    if (made_meanwhile.length >= shortest) return made_meanwhile;
    const made = await draw_secret(name, bytes, in_use);
    await write_whole(data_file(name), made, 0o600);
    return made;
  });
}
