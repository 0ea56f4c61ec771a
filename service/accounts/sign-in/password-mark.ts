// What ends with the password it was begun under, whoever sets a new one: the office, an older portal, or the owner while
// a thief's call is still on its way.

import type { Account } from '../../frame/account.ts';
import { token_hash } from '../../frame/passwords.ts';

/** Tells later whether the account still has this password. Its hash is salted: nobody guesses it from a bare digest. */
export const password_mark = ({ password }: Pick<Account, 'password'>): string => token_hash(password);

/** The same for a code, which was also sent to a number and an address. */
export const code_mark = ({ password, mobile_no, email_id }: Account): string =>
  token_hash([password, mobile_no, email_id].join('\n'));

/** Whose a limit is that counts under the present password, so that whoever has a new one starts afresh everywhere. */
export const under_password = (
  account: Pick<Account, 'password'> | undefined,
  whose: string | number,
): string => `${whose}:${account?.password}`;
