import { statfs } from 'node:fs/promises';
import { fetch_value } from '../database/sql.ts';
import { home_folder } from './config.ts';
import { watch } from './watch.ts';

/** How much of what we may use there is left. */
async function free_part(folder: string): Promise<number> {
  const { blocks, bfree, bavail } = await statfs(folder);
  return bavail / (blocks - bfree + bavail);
}

/** Whether somebody must make room. Nobody here sees the disks of a database on another machine. */
export async function disk_is_filling(): Promise<boolean> {
  const folders = [home_folder(), String(await fetch_value('SELECT @@datadir'))];
  const parts = await Promise.all(folders.map((folder) => free_part(folder).catch(() => 1)));
  return parts.some((part) => part < 0.1);
}

export const watch_disk = (): (() => void) =>
  watch(
    'disk',
    disk_is_filling,
    'Less than a tenth of the disk is free. Once it is full, nobody can sign in or sell.',
  );
