// What ends with the password it was begun under, whoever sets a new one: the office, an older portal, or the owner while
// a thief's call is still on its way.

import type { Account } from '../../frame/account.ts';
import { token_hash } from '../../frame/passwords.ts';

/** Tells later whether a code still stands for its account: it was made for a password, a number and an address. */
export const code_mark = ({ password, mobile_no, email_id }: Account): string =>
  token_hash([password, mobile_no, email_id].join('\n'));

/** Whose a limit is that counts under the present password, so that whoever has a new one starts afresh everywhere. */
export const under_password = (
  account: Pick<Account, 'password'> | undefined,
  whose: string | number,
): string => `${whose}:${account?.password}`;
