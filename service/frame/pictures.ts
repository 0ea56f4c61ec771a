import { statSync } from 'node:fs';
import { join } from 'node:path';
import { media_folder } from './config.ts';
import { api_public_base } from './site.ts';

/** The address of a public picture, empty when there is none; the time in it makes a replaced one load again. */
export function picture_address(name: string): string {
  const file = statSync(join(media_folder(), name), { throwIfNoEntry: false });
  return file?.isFile() ? `${api_public_base()}/media/${name}?v=${Math.floor(file.mtimeMs / 1000)}` : '';
}
