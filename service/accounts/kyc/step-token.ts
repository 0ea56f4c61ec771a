// What must be remembered between captcha, code and verification travels with the member, sealed for his account alone.

import { createHash, randomBytes } from 'node:crypto';
import { KYC_CODE_SECONDS } from '../../../contract/codes.ts';
import { execute, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { unix_time } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { number_in, read_record, text_in, write_json } from '../../frame/json.ts';
import { seal, sealed_bytes, unseal } from '../../frame/sealing.ts';

/** Aadhaar number, PAN and the provider's step value. */
type Step = { a: string; p?: string; auth: string };

export const bad_token = (words = 'Unauthorized KYC Token') => new ApiException(words, 'BAD_TOKEN');

/** An older portal's account may have no key, and then anybody could seal in its name. */
async function first_login_key(id: number) {
  await execute("UPDATE loginusers SET login_key = ? WHERE id = ? AND COALESCE(login_key, '') = ''", [
    randomBytes(16).toString('hex'),
    id,
  ]);
  return fetch_value<string>('SELECT login_key FROM loginusers WHERE id = ?', [id]);
}

const key_of = async ({ id, login_key }: Account): Promise<Buffer> =>
  createHash('sha256')
    .update(`kavro-kyc-step:${login_key || (await first_login_key(id))}`)
    .digest();

export const seal_step = async (member: Account, step: Step, at = unix_time()): Promise<string> =>
  seal(await key_of(member), write_json({ ...step, exp: at + KYC_CODE_SECONDS }), 'base64url');

export async function open_step(member: Account, token: string): Promise<Required<Step>> {
  const bytes = sealed_bytes(token, 'base64url');
  if (!bytes) throw bad_token();
  const step = read_record(unseal(await key_of(member), bytes) ?? '');
  if ((number_in(step, 'exp') ?? 0) < unix_time())
    throw bad_token('KYC session expired. Please start again.');
  return { a: text_in(step, 'a'), p: text_in(step, 'p'), auth: text_in(step, 'auth') };
}
