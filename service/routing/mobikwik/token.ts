import { with_long_lock } from '../../database/locks.ts';
import { moment } from '../../frame/clock.ts';
import { data_file, db_credentials } from '../../frame/config.ts';
import { read_settings, write_whole } from '../../frame/data-files.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { logged_post, shortened } from './exchange.ts';
import { mk_base, mk_cfg } from './settings.ts';
import { read_answer, TOKEN_PATH } from './wire.ts';

const FILE = 'mk_token.json';
const LEAST_SECONDS_LEFT = 600;
const CALL_SECONDS = 20;

const mk_token_file = (): string => data_file(FILE);

/** Without a token, `message` says why. */
export type Token = { token: string; message: string };

/** One token call as it went, whatever the secret. */
export async function mk_token_sample(secret: string, about: string) {
  const clientId = await mk_cfg('client_id');
  const shown = shortened(secret, Math.min(4, Math.floor(secret.length / 4)));
  const { body, code, error } = await logged_post({
    endpoint: 'token',
    about,
    path: TOKEN_PATH,
    body: write_json({ clientId, clientSecret: secret }),
    plain: write_json({ clientId, clientSecret: shown }),
    seconds: CALL_SECONDS,
  });
  return { body, http: code, error };
}

/** Asks for a token and keeps it. The provider ends the old one five minutes later. */
async function new_token(about: string) {
  const sample = await mk_token_sample(await mk_cfg('client_secret'), about);
  const { data, message } = read_answer(sample.body);
  const token = text_in(data, 'token').trim();
  if (!token)
    return {
      ...sample,
      token,
      message: `No token from MobiKwik: ${sample.error || message || 'unreadable answer'}`,
    };
  const expiry = text_in(data, 'expiryTime');
  const ends = moment(expiry) || Date.parse(expiry) || Date.now() + 20 * 3600_000;
  const kept = { token, exp: Math.floor(ends / 1000), base: await mk_base() };
  await write_whole(mk_token_file(), write_json(kept), 0o600);
  return { ...sample, token, message: '' };
}

async function kept_token(expired: string): Promise<Token | undefined> {
  const { token, exp, base } = read_settings(FILE);
  const lasts = Number(exp) - Date.now() / 1000 >= LEAST_SECONDS_LEFT;
  const usable =
    typeof token === 'string' && token && token !== expired && lasts && base === (await mk_base());
  return usable ? { token, message: '' } : undefined;
}

const BUSY = {
  token: '',
  message: 'No token from MobiKwik yet. Please try again.',
  body: '',
  http: 0,
  error: '',
};

/** One renewal at a time in all workers: the provider gives a hundred tokens a day. */
const alone = <T>(work: () => Promise<T>) =>
  with_long_lock<T | typeof BUSY>(db_credentials(), 'kavro_mk_token', CALL_SECONDS + 5, work, () => BUSY);

/** A new token, also while the kept one is good. */
export const replace_token = (about: string) => alone(() => new_token(about));

/** The calls of this process wait together, on one connection. */
let renewal: Promise<Token> | undefined;

/** A token with time left, other than the one that the provider has just called expired. */
export async function mk_token(about: string, expired = ''): Promise<Token> {
  const kept = await kept_token(expired);
  if (kept) return kept;
  renewal ??= alone(async () => (await kept_token(expired)) ?? new_token(about)).finally(() => {
    renewal = undefined;
  });
  return renewal;
}
