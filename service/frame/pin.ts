import { exists, fetch_value } from '../database/sql.ts';
import type { Account } from './account.ts';
import { ApiException } from './errors.ts';
import { raw_param } from './input.ts';
import { throttle, throttle_clear } from './limits.ts';
import { is_token, password_matches, pin_matches, token_hash } from './passwords.ts';
import { require_active } from './session.ts';

/** True when the phone's token for payments by fingerprint belongs to the account. */
const pay_token_ok = async (account: Pick<Account, 'id'>, token: string): Promise<boolean> =>
  is_token(token) &&
  (await exists('api_pay_tokens WHERE token_hash = ? AND user_id = ?', [token_hash(token), account.id]));

/** A staff member's own PIN; those made before it existed still use the account's. */
export async function staff_pin_verify(account: Account, pin: string): Promise<boolean> {
  const own = await fetch_value<string>('SELECT pin_hash FROM staff_perms WHERE user_id = ?', [account.id]);
  return own ? /^\d{4}$/.test(pin) && password_matches(pin, own) : pin_matches(account, pin);
}

/** Confirms a payment or a change by PIN or fingerprint; five tries in fifteen minutes, whatever the device. */
export async function verify_pin(account: Account, pin: string): Promise<void> {
  require_active(account);
  await throttle(`pin:${account.id}`, 5, 900);
  const right =
    pin === '' && raw_param('pay_token') !== ''
      ? await pay_token_ok(account, raw_param('pay_token'))
      : await (account.usertype === 'staff' ? staff_pin_verify : pin_matches)(account, pin);
  if (!right) throw new ApiException('Wrong Transaction PIN!', 'BAD_PIN');
  await throttle_clear(`pin:${account.id}`);
}
