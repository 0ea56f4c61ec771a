import type { Account } from '../../frame/account.ts';
import { throttle } from '../../frame/limits.ts';

/**
 * Whose a limit is that counts under the present password. A new one starts it afresh, whoever sets it: the owner, the
 * office or an older portal.
 */
export const under_password = (
  account: Pick<Account, 'password'> | undefined,
  whose: string | number,
): string => `${whose}:${account?.password}`;

/** Limits what a session may do without a PIN. Whoever is put out of the account leaves its owner what he has used up. */
export const throttle_session = (
  limit: string,
  member: Account,
  most: number,
  seconds: number,
): Promise<void> => throttle(`${limit}:${under_password(member, member.id)}`, most, seconds);
