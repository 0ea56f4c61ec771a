/*
 * Finds the key for PAAM and tells whether calls can be made at all. A key typed at the desk is
 * kept in a data file and used only when the configuration has none. Callers pass `require_paam`
 * first, which answers 503 unless both an address and a key are there.
 */
import type { KeySource } from '../../../../contract/pan-offline.ts';
import { data_file, outside } from '../../../frame/config.ts';
import { read_settings, save_failed, write_whole } from '../../../frame/data-files.ts';
import { ApiException } from '../../../frame/errors.ts';
import { text_in, write_json } from '../../../frame/json.ts';
import { secret } from '../../../frame/secrets.ts';

const FILE = 'paam_keys';

/** The key of the configuration wins over the one that was typed at the desk. */
export async function paam_keys(): Promise<{ key: string; source: KeySource }> {
  const configured = await secret('paam_api_key');
  if (configured) return { key: configured, source: 'server file' };
  const key = text_in(read_settings(FILE), 'key');
  return { key, source: key ? 'admin panel' : 'none' };
}

/**
 * While the configuration holds a key, saving one here changes nothing in use.
 */
export const save_typed_key = (key: string): Promise<void> =>
  write_whole(data_file(FILE), write_json({ key }), 0o600).catch(
    save_failed('Could not save the key (folder not writable).'),
  );

export const paam_configured = async (): Promise<boolean> =>
  Boolean(outside('paam') && (await paam_keys()).key);

export async function require_paam(): Promise<void> {
  if (!(await paam_configured()))
    throw new ApiException('NSDL Offline service is not configured yet.', 'CONFIG', 503);
}
