import { randomInt } from 'node:crypto';
import { REFUSALS } from '../../../contract/refusals.ts';
import { execute, exists } from '../../database/sql.ts';
import { ApiException } from '../../frame/answer.ts';
import { password_matches } from '../../frame/passwords.ts';
import { type Count, GUESSES_PER_CODE, right_try } from '../../frame/tries.ts';

export const new_code = (): string => String(randomInt(1000, 10_000));

export const is_code = (text: string): boolean => /^\d{4}$/.test(text);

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
    if (counted) return password_matches(code, code_hash);
    if (!(await exists(`${table} WHERE id = ?`, [id]))) throw expired;
    throw new ApiException(REFUSALS.too_many_codes, 'RATE_LIMIT', 429);
  });
  if (!right) throw new ApiException('OTP is Invalid', 'BAD_OTP');
}
