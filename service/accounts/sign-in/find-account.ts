import { type Account, accounts_by_username_or_mobile, may_enter } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';

/** The accounts with this user name or mobile number. It is one, unless an older portal has made more. */
export async function find_login_users(typed: string): Promise<Account[]> {
  const found = await accounts_by_username_or_mobile(typed);
  // To the database "é" is "e", but the limits count what was typed: such a spelling would start them afresh.
  return found.filter(({ username, mobile_no }) =>
    [username, mobile_no].some((name) => name?.trim().toLowerCase() === typed.toLowerCase()),
  );
}

export const bad_login = (): ApiException => new ApiException('Invalid Username OR Password', 'BAD_LOGIN');

export function require_entry(account: Account): void {
  if (!may_enter(account)) throw new ApiException('Account not Approved', 'NOT_APPROVED');
}
