import type { Account } from '../../frame/account.ts';

/**
 * Whose a limit is that counts under the present password. A new one starts it afresh, whoever sets it: the owner, the
 * office or an older portal. So nobody who is put out of an account leaves its owner without what he has used up.
 */
export const under_password = (
  account: Pick<Account, 'password'> | undefined,
  whose: string | number,
): string => `${whose}:${account?.password}`;
