import { randomInt } from 'node:crypto';
import { REFUSALS } from '../../../contract/refusals.ts';
import { execute, exists } from '../../database/sql.ts';
import { ApiException } from '../../frame/answer.ts';
import { password_matches } from '../../frame/passwords.ts';

const MOST_GUESSES = 5;

export const new_code = (): string => String(randomInt(1000, 10_000));

export const is_code = (text: string): boolean => /^\d{4}$/.test(text);

/**
 * Throws unless the code is the stored one. The guess is counted before it is compared:
 * guesses that arrive together would otherwise all be compared before the first one counts.
 */
export async function check_code(
  table: 'api_otp' | 'api_reg_otp',
  stored: { id: number; code_hash: string },
  code: string,
  expired: ApiException,
): Promise<void> {
  const counted = await execute(
    `UPDATE ${table} SET attempts = attempts + 1 WHERE id = ? AND attempts < ${MOST_GUESSES}`,
    [stored.id],
  );
  if (!counted) {
    if (!(await exists(`${table} WHERE id = ?`, [stored.id]))) throw expired;
    throw new ApiException(REFUSALS.too_many_codes, 'RATE_LIMIT', 429);
  }
  if (!(await password_matches(code, stored.code_hash))) throw new ApiException('OTP is Invalid', 'BAD_OTP');
}
