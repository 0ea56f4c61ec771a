// The shop's small store of values: keys, the times of reads, the last errors, links.

import { execute, fetch_value } from '../database/sql.ts';
import { safe } from '../frame/sealing.ts';

export const cl_get = async (key: string): Promise<string> =>
  (await fetch_value<string | null>('SELECT v FROM cl_kv WHERE k = ?', [key])) ?? '';

export const cl_put = (key: string, value: string): Promise<number> =>
  execute('INSERT INTO cl_kv (k, v) VALUES (?, ?) ON DUPLICATE KEY UPDATE v = VALUES(v)', [key, value]);

export type Secret = 'api_key' | 'vc_key' | 'hook_secret';

const secrets = safe('shop.key');

/** Empty when there is none. An older release kept them plain. */
export async function secret(name: Secret): Promise<string> {
  const stored = await cl_get(name);
  return (await secrets.open(stored)) ?? stored;
}

export const save_secret = async (name: Secret, value: string) => cl_put(name, await secrets.seal(value));
