// The settings of everything that is bought from Hubble, and which of its two servers a request speaks to.

import { maybe_paise, type Paise, paise } from '../../../contract/money.ts';
import { execute, fetch_value } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { per_request } from '../../frame/request.ts';
import { safe } from '../../frame/sealing.ts';
import { api_public_base } from '../../frame/site.ts';

export type Environment = 'test' | 'live';

/** Every request begins with the sandbox; what it chooses holds for the rest of it, and for no other. */
export function hbl_env(chosen?: Environment): Environment {
  const state = per_request('hubble_env', () => ({ env: 'test' as Environment }));
  state.env = chosen ?? state.env;
  return state.env;
}

export const hbl_base = (env = hbl_env()): string => outside(env === 'live' ? 'hubble' : 'hubble_staging');

/** Where Hubble reports, about gift cards and recharges alike. */
export const hubble_hook_url = (): string => `${api_public_base()}/hubble_hook.php`;

export const hbl_k = (key: string, env = hbl_env()): string => (env === 'live' ? `live_${key}` : key);

const credentials = safe('hubble.key');
const SEALED = /^(live_)?(client_secret|hook_secret|token)$/;

/** Empty when nothing is stored. */
export async function hbl_get(key: string): Promise<string> {
  const stored = (await fetch_value<string | null>('SELECT v FROM hubble_kv WHERE k = ?', [key])) ?? '';
  return SEALED.test(key) ? ((await credentials.open(stored)) ?? stored) : stored;
}

export async function hbl_put(key: string, text: string): Promise<void> {
  await execute('INSERT INTO hubble_kv (k, v) VALUES (?, ?) ON DUPLICATE KEY UPDATE v = VALUES(v)', [
    key,
    SEALED.test(key) ? await credentials.seal(text) : text,
  ]);
}

/** Empty texts where none is saved. */
export const hbl_keys = async (env = hbl_env()) => ({
  clientId: await hbl_get(hbl_k('client_id', env)),
  clientSecret: await hbl_get(hbl_k('client_secret', env)),
});

export const has_keys = async (env: Environment): Promise<boolean> =>
  Object.values(await hbl_keys(env)).every(Boolean);

export const hbl_ready = async (env: Environment): Promise<boolean> =>
  hbl_base(env) !== '' && (await has_keys(env));

/** In rupees, for as long as no amount above 0 is stored. All users together have no limit then. */
export const USUAL_LIMITS = { order_max: 25_000, day_max: 50_000, total_day: 0, min_bal: 5000 };

export async function go_limit(name: keyof typeof USUAL_LIMITS): Promise<Paise> {
  const stored = maybe_paise(await hbl_get(`gc_${name}`));
  return stored !== null && stored > 0 ? stored : paise(USUAL_LIMITS[name]);
}
