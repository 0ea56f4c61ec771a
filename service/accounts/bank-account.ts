// Where the office sends a member's payouts. He types it once.

import { fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { param } from '../frame/input.ts';
import { read_record } from '../frame/json.ts';

export async function bank_of({ id }: Pick<Account, 'id'>) {
  const stored = await fetch_value('SELECT bank_details FROM loginusers WHERE id = ?', [id]);
  const bank = read_record(String(stored ?? '').trim());
  return bank.account_no ? bank : null;
}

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
      `Nothing was changed. Your payouts go to the bank account ending ${String(known.account_no).slice(-4)}. Is that one closed? Please contact support.`,
      'NOT_ALLOWED',
    );
  const ifsc = param('ifsc').toUpperCase();
  if (!/^[A-Z]{4}0[A-Z0-9]{6}$/.test(ifsc)) throw bad_input('Invalid IFSC code.');
  if (account_no.length > 40) throw bad_input('Invalid account number.');
  if (beneficiary_name.length > 150) throw bad_input('The name is too long.');
  return { account_no, beneficiary_name, ifsc };
}
