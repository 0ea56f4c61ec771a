import { is_mobile } from '../../contract/numbers.ts';
import { type Account, account_by_id, account_by_username_or_mobile } from './account.ts';
import { ApiException } from './errors.ts';
import { param_int, raw_param, search_param } from './input.ts';
import { verify_pin } from './pin.ts';
import { auth_user } from './session.ts';

/** Who works in the console: the administrator or, within his rights, a staff member. */
export const acting = (): Promise<Account> => auth_user({ kyc: false });

/** The same, once his PIN is right. */
export async function confirmed(): Promise<Account> {
  const admin = await acting();
  await verify_pin(admin, raw_param('t_pin'));
  return admin;
}

export const user_not_found = (): ApiException => new ApiException('User not found.', 'NOT_FOUND');

/** The account that the request names by its number. */
export async function named_account(): Promise<Account> {
  const account = await account_by_id(param_int('id'));
  if (!account) throw user_not_found();
  return account;
}

/** Whose rows a list is narrowed to: a member who calls names his mobile number. */
export async function asked_username(): Promise<string> {
  const typed = search_param('username');
  const member = is_mobile(typed) ? await account_by_username_or_mobile(typed) : undefined;
  return member?.username ?? typed;
}
