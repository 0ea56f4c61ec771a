// Where the office sends a member's payouts. He types it once.

import { fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { bad_input } from '../frame/errors.ts';
import { param } from '../frame/input.ts';
import { read_record } from '../frame/json.ts';

export async function bank_of({ id }: Pick<Account, 'id'>) {
  const stored = await fetch_value('SELECT bank_details FROM loginusers WHERE id = ?', [id]);
  const bank = read_record(String(stored ?? '').trim());
  return bank.account_no ? bank : null;
}

export function typed_bank() {
  const ifsc = param('ifsc').toUpperCase();
  if (!/^[A-Z]{4}0[A-Z0-9]{6}$/.test(ifsc)) throw bad_input('Invalid IFSC code.');
  const [account_no, beneficiary_name] = [param('account_no'), param('beneficiary_name')];
  if (account_no.length > 40) throw bad_input('Invalid account number.');
  if (beneficiary_name.length > 150) throw bad_input('The name is too long.');
  return { account_no, beneficiary_name, ifsc };
}

export const payouts_go_to = ({ account_no }: { account_no?: unknown }): string =>
  `payouts now go to the bank account ending ${String(account_no).slice(-4)}`;
