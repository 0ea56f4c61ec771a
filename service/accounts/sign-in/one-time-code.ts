import { REFUSALS } from '../../../contract/refusals.ts';
import { execute, exists } from '../../database/sql.ts';
import { ApiException } from '../../frame/answer.ts';
import { password_matches, random_digits } from '../../frame/passwords.ts';
import { type Count, right_try } from '../../frame/tries.ts';

const MOST_GUESSES = 5;

export const new_code = (): string => random_digits(4);

export const is_code = (text: string): boolean => /^\d{4}$/.test(text);

/** Throws unless the code is the stored one. After five wrong guesses it is dead, also for whoever types it right. */
export async function check_code(
  table: 'api_otp' | 'api_reg_otp',
  { id, code_hash }: { id: number; code_hash: string },
  code: string,
  expired: ApiException,
  limits: readonly Count[] = [],
): Promise<void> {
  const right = await right_try(limits, async () => {
    // Counted before it is compared: guesses that arrive together would all be compared before the first one counts.
    const counted = await execute(
      `UPDATE ${table} SET attempts = attempts + 1 WHERE id = ? AND attempts < ${MOST_GUESSES}`,
      [id],
    );
    if (counted) return password_matches(code, code_hash);
    if (!(await exists(`${table} WHERE id = ?`, [id]))) throw expired;
    throw new ApiException(REFUSALS.too_many_codes, 'RATE_LIMIT', 429);
  });
  if (!right) throw new ApiException('OTP is Invalid', 'BAD_OTP');
}
