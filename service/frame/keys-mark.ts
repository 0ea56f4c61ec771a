// Changes when somebody is put out of an account: whoever has asked the office for something before may have been he.

import type { Account } from './account.ts';
import { token_hash } from './passwords.ts';

export const keys_mark = ({ sign_outs, password, t_pin }: Account): string =>
  token_hash([sign_outs, password, t_pin].join('|'));

/** The same of the account `u`, computed by the database, so that the office's lists read no password. */
export const KEYS_MARK = "SHA2(CONCAT_WS('|', u.sign_outs, u.password, u.t_pin), 256)";

/** What the office reads where the mark is another one now. */
export const KEYS_CHANGED = 'Password, PIN, mobile number or devices were changed since.';
