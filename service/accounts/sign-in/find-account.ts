import { fetch_value } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';

/** The account with this user name or mobile number. */
export async function find_login_user(typed: string): Promise<Account | undefined> {
  const id = await fetch_value<number>(
    'SELECT id FROM loginusers WHERE username = ? OR mobile_no = ? ORDER BY id LIMIT 1',
    [typed, typed],
  );
  const account = id === undefined ? undefined : await account_by_id(id);
  // To the database "é" is "e", but the limits count what was typed: such a spelling would start them afresh.
  const names = [account?.username.toLowerCase(), account?.mobile_no];
  return names.includes(typed.toLowerCase()) ? account : undefined;
}

/** Who has not paid his activation fee may come in and look around. */
export const may_enter = ({ status }: Account): boolean =>
  ['approved', 'paywait'].includes(status.toLowerCase());

export function require_entry(account: Account): void {
  if (!may_enter(account)) throw new ApiException('Account not Approved', 'NOT_APPROVED');
}
