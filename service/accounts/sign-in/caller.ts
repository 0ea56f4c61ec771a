// Who calls for an account, and whose tries he uses up by it.

import { createHash } from 'node:crypto';
import { type Account, account_by_username_or_mobile } from '../../frame/account.ts';
import { client_network } from '../../frame/request.ts';
import { shown_device } from './trusted-devices.ts';

/** No account has a number from here on. */
const NOBODY = 2 ** 31;

/** The account of a user name or mobile number. A name of nobody has a number too: limits and codes treat both alike. */
export async function find_login_user(typed: string): Promise<{ id: number; account?: Account }> {
  const account = await account_by_username_or_mobile(typed);
  if (account) return { id: account.id, account };
  return { id: NOBODY + (createHash('sha256').update(typed.toLowerCase()).digest().readUInt32BE() % NOBODY) };
}

/** The trusted device that he shows, or else the account as seen from his network. */
export async function who_calls(id: number): Promise<{ who: string; trusted: boolean }> {
  const device = await shown_device(id);
  return device
    ? { who: `device:${device.id}`, trusted: true }
    : { who: `${id}@${client_network()}`, trusted: false };
}
