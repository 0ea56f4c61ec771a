// Where the office sends a member's payouts. He types it once.

import { fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { param } from '../frame/input.ts';
import { read_record } from '../frame/json.ts';

export function read_bank(stored: unknown) {
  const bank = read_record(String(stored ?? '').trim());
  return bank.account_no ? bank : null;
}

export const bank_of = async ({ id }: Pick<Account, 'id'>) =>
  read_bank(await fetch_value('SELECT bank_details FROM loginusers WHERE id = ?', [id]));

const bare = (value: unknown) =>
  String(value ?? '')
    .replace(/[^\p{L}\p{M}\p{N}]/gu, '')
    .toUpperCase();

/** Clients send the known one along with whatever a member changes. */
const is_sent_along = (known: Record<string, unknown>): boolean =>
  ['account_no', 'beneficiary_name', 'ifsc'].every(
    (part) => bare(param(part, String(known[part] ?? ''))) === bare(known[part]),
  );

/** The first one that a member types; nothing where a form brings none, or the one that he has. */
export async function typed_bank(member: Pick<Account, 'id'>) {
  const [account_no, beneficiary_name] = [param('account_no'), param('beneficiary_name')];
  if (!account_no) return null;
  const known = await bank_of(member);
  if (known && is_sent_along(known)) return null;
  if (known)
    throw new ApiException(
      `Nothing was changed. Your payouts go to ${bank_ending(known)}. Only our office can take that one out: please contact support, then add your new one.`,
      'NOT_ALLOWED',
    );
  const ifsc = param('ifsc').toUpperCase();
  if (!/^[A-Z]{4}0[A-Z0-9]{6}$/.test(ifsc)) throw bad_input('Invalid IFSC code.');
  if (account_no.length > 40) throw bad_input('Invalid account number.');
  if (beneficiary_name.length > 150) throw bad_input('The name is too long.');
  return { account_no, beneficiary_name, ifsc };
}

export const bank_ending = ({ account_no }: { account_no?: unknown }): string =>
  `the bank account ending ${String(account_no).slice(-4)}`;
