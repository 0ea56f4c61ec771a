import { COMMON_PIN } from '../../contract/refusals.ts';
import { exists, fetch_value } from '../database/sql.ts';
import type { Account } from './account.ts';
import { ApiException } from './errors.ts';
import { raw_param } from './input.ts';
import { initial_pin, is_token, password_matches, pin_mark, pin_matches, token_hash } from './passwords.ts';
import { require_active } from './session.ts';
import { type Count, forgive, right_pin } from './tries.ts';

/** True when the phone's token for payments by fingerprint belongs to the account, and stands for its present PIN. */
const pay_token_ok = async (account: Account, token: string): Promise<boolean> =>
  is_token(token) &&
  (await exists('api_pay_tokens WHERE token_hash = ? AND user_id = ? AND made_with = ?', [
    token_hash(token),
    account.id,
    await pin_mark(account),
  ]));

const pin_limits = ({ id }: Pick<Account, 'id'>): Count[] => [
  ['pin', id],
  ['pinday', id],
];

/** Whoever gets a new PIN starts afresh. */
export const forgive_pins = (account: Pick<Account, 'id'>): Promise<number> =>
  forgive(...pin_limits(account));

/** A staff member's own PIN; those made before it existed still use the account's. */
export async function staff_pin_verify(account: Account, pin: string): Promise<boolean> {
  const own = await fetch_value<string>('SELECT pin_hash FROM staff_perms WHERE user_id = ?', [account.id]);
  return own ? /^\d{4}$/.test(pin) && password_matches(pin, own) : pin_matches(account, pin);
}

/** Nobody guesses the phone's token, and a PIN that was not sent is no guess either, so only typed PINs count. */
async function pin_or_fingerprint(account: Account, pin: string): Promise<boolean> {
  if (pin === '') return pay_token_ok(account, raw_param('pay_token'));
  const matches = account.usertype === 'staff' ? staff_pin_verify : pin_matches;
  return right_pin(pin_limits(account), () => matches(account, pin));
}

/** Confirms a payment or a change by PIN or fingerprint. */
export async function verify_pin(account: Account, pin: string): Promise<void> {
  require_active(account);
  if (!(await pin_or_fingerprint(account, pin))) throw new ApiException('Wrong Transaction PIN!', 'BAD_PIN');
  // A staff member cannot choose his own.
  if (pin === initial_pin() && account.usertype !== 'staff') throw new ApiException(COMMON_PIN, 'NEW_PIN');
}
