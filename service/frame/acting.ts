import type { Account } from './account.ts';
import { raw_param } from './input.ts';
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
