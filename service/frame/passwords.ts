import { createHash, createHmac, randomBytes, randomInt, hash as sha, timingSafeEqual } from 'node:crypto';
import { hash, verify } from '@node-rs/bcrypt';
import { is_easy_pin } from '../../contract/easy-guesses.ts';
import { exists } from '../database/sql.ts';
import { has_older_portal, local_config } from './config.ts';
import { kept_secret, known_secret } from './data-files.ts';

const ROUNDS = 10;

/** What may be stored: nobody can take a password for it. */
export type PasswordHash = string & { readonly hashed: true };

/**
 * For passwords and one-time codes. "2b" and "2y" are the same, but an older portal in PHP would write a "2b" anew when its
 * owner signs in there, and a new hash ends his session and the trust in his phones.
 */
export const hash_password = async (password: string): Promise<PasswordHash> =>
  (await hash(password, ROUNDS)).replace(/^\$2b/, '$2y') as PasswordHash;

/** Of a password that nobody knows. */
const NOTHING = '$2b$10$2rE65oBNPeVLbSzoJILj5.coun1O6TkhSSXC33zHci.iZpH8UluDS';

/** Takes as long where there is nothing to compare with, or the time would tell who has an account. */
export async function password_matches(password: string, stored = ''): Promise<boolean> {
  const known = stored.startsWith('$');
  const matches = await verify(password, known ? stored : NOTHING).catch(() => false);
  return matches && known;
}

export const same_text = (one: string, other: string): boolean => {
  const digest = (text: string) => createHash('sha256').update(text).digest();
  return timingSafeEqual(digest(one), digest(other));
};

/** 40 lower-case hexadecimal characters: sessions, devices, one-time codes, payments by fingerprint. */
export const new_token = (): string => randomBytes(20).toString('hex');

export const is_token = (text: string): boolean => /^[0-9a-f]{40}$/.test(text);

export const token_hash = (token: string): string => sha('sha256', token);

/** A session as it is stored. An older portal on the same database knows the token itself. */
export const stored_session = (token: string): string => (has_older_portal() ? token : token_hash(token));

const DIGEST = /^[0-9a-f]{64}$/i;

/**
 * How a partner's API key may be stored: as its digest, or plain by an older portal. Who has read the database must not get
 * in with what stands there.
 */
export function stored_keys(key: string): string[] {
  if (!/^[\w-]{16,80}$/.test(key)) return [];
  return DIGEST.test(key) ? [token_hash(key)] : [token_hash(key), key];
}

/** The PIN that every new account once had, and may still have from an older portal. It pays for nothing. */
export const initial_pin = (): string => String(local_config().initial_pin ?? '8253');

/** Begins with no 0, so that nobody leaves it out. */
export const random_digits = (count: number): string => String(randomInt(10 ** (count - 1), 10 ** count));

/** Never the one that many accounts had, nor one that everybody would guess. */
export function new_pin(): string {
  const pin = random_digits(4);
  return pin === initial_pin() || is_easy_pin(pin) ? new_pin() : pin;
}

// A PIN has ten thousand values, so a slow hash protects nothing; a key that lies outside the database does.
export const KEYED = '$kpin$';

const KEY = ['pin.key', 32] as const;

const keyed = (key: string, username: string, pin: string): string =>
  KEYED + createHmac('sha256', key).update(`${username.toLowerCase()}:${pin}`).digest('hex');

const has_keyed_pins = () => exists('loginusers WHERE t_pin LIKE ?', [`${KEYED}%`]);

/** A PIN as it is stored. An older portal on the same database reads plain digits, so there they stay. */
export const stored_pin = async (username: string, pin: string): Promise<string> =>
  has_older_portal() ? pin : keyed(await kept_secret(...KEY, { in_use: has_keyed_pins }), username, pin);

export async function pin_matches(
  account: { username: string; t_pin: string },
  pin: string,
): Promise<boolean> {
  if (!/^\d{4}$/.test(pin)) return false;
  const { t_pin } = account;
  if (t_pin.startsWith(KEYED)) return same_text(t_pin, keyed(known_secret(...KEY), account.username, pin));
  return t_pin.startsWith('$') ? password_matches(pin, t_pin) : same_text(t_pin, pin);
}

/** Tells later whether the account still has this PIN. A plain one would be guessed from a bare digest. */
export async function pin_mark({ username, t_pin }: { username: string; t_pin: string }): Promise<string> {
  if (t_pin.startsWith('$')) return token_hash(t_pin);
  return token_hash(keyed(await kept_secret(...KEY, { in_use: has_keyed_pins }), username, t_pin));
}

/** The same for a password. Its hash is salted: nobody guesses it from a bare digest. */
export const password_mark = ({ password }: { password: string }): string => token_hash(password);

/** A password that we choose: short enough to be typed from a text message. */
export const new_password = (): string => randomBytes(5).toString('hex');
