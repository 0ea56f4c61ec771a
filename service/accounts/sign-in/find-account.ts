import { type Account, account_by_username_or_mobile, may_enter } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';

/** The account with this user name or mobile number. */
export async function find_login_user(typed: string): Promise<Account | undefined> {
  const account = await account_by_username_or_mobile(typed, typed);
  // To the database "é" is "e", but the limits count what was typed: such a spelling would start them afresh.
  const names = [account?.username.toLowerCase(), account?.mobile_no];
  return names.includes(typed.toLowerCase()) ? account : undefined;
}

export const bad_login = (): ApiException => new ApiException('Invalid Username OR Password', 'BAD_LOGIN');

export function require_entry(account: Account): void {
  if (!may_enter(account)) throw new ApiException('Account not Approved', 'NOT_APPROVED');
}
