import { createHmac, randomBytes } from 'node:crypto';
import { REFUSALS } from '../../../contract/refusals.ts';
import { execute, exists } from '../../database/sql.ts';
import { ApiException } from '../../frame/answer.ts';
import { kept_secret } from '../../frame/data-files.ts';
import { same_text } from '../../frame/passwords.ts';
import { type Count, right_try } from '../../frame/tries.ts';
import { GUESSES_PER_CODE } from '../../frame/try-limits.ts';

export const is_code = (text: string, digits = 4): boolean => /^\d+$/.test(text) && text.length === digits;

/** Nobody works it out who has not read the key. */
export const keyed = async (salt: string, code: string): Promise<string> =>
  createHmac('sha256', await kept_secret('code.key', 32))
    .update(`${salt}:${code}`)
    .digest('hex');

/**
 * A code as it is stored. It has nine thousand values, so a slow hash protects nothing, and those of strangers would
 * stand in one line with the owner's password.
 */
export async function hash_code(code: string): Promise<string> {
  const salt = randomBytes(8).toString('hex');
  return `${salt}:${await keyed(salt, code)}`;
}

async function code_matches(code: string, stored: string): Promise<boolean> {
  const [salt = '', hash = ''] = stored.split(':');
  return same_text(hash, await keyed(salt, code));
}

/** Throws unless the code is the stored one. Its own guesses are counted before it is compared, like all tries. */
export async function check_code(
  limits: readonly Count[],
  table: 'api_otp' | 'api_reg_otp',
  { id, code_hash }: { id: number; code_hash: string },
  code: string,
  expired: ApiException,
): Promise<void> {
  const right = await right_try(limits, async () => {
    const counted = await execute(
      `UPDATE ${table} SET attempts = attempts + 1 WHERE id = ? AND attempts < ${GUESSES_PER_CODE}`,
      [id],
    );
    if (counted) return code_matches(code, code_hash);
    if (!(await exists(`${table} WHERE id = ?`, [id]))) throw expired;
    throw new ApiException(REFUSALS.too_many_codes, 'RATE_LIMIT', 429);
  });
  if (!right) throw new ApiException('OTP is Invalid', 'BAD_OTP');
}
