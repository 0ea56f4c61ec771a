import { is_mobile } from '../../contract/numbers.ts';
import { is_duplicate } from '../database/connection.ts';
import { update_of } from '../database/insertion.ts';
import { execute, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, after_response, bad_input } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { is_email } from '../messaging/mail.ts';
import { write_to } from '../messaging/templates.ts';
import { end_codes } from './credentials.ts';
import { refuse_known } from './new-account.ts';
import { end_session } from './sign-in/sessions.ts';
import { forget_devices } from './sign-in/trusted-devices.ts';

/** The columns that say how somebody is reached. */
type Contact = { mobile_no: string; email_id: string };

/** Those that a form changes; null takes out what stood there. */
type NewContact = { [column in keyof Contact]?: string | null };

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);

const INVALID = 'Invalid mobile number or email.';

/** How somebody new is reached. */
export function read_contact(): Contact {
  const contact = { mobile_no: param('mobile_no'), email_id: param('email_id').toLowerCase() };
  if (!is_contact(contact.mobile_no, contact.email_id)) throw bad_input(INVALID);
  return contact;
}

/**
 * What a form changes of it, which may be nothing. What the account has is not looked at: an older portal let people join
 * without an address, or with a word in its place. `may_end` also takes out what is somebody else's by now.
 */
export function new_contact(account: Account, { refusal = INVALID, may_end = false } = {}): NewContact {
  const [mobile, email] = [account.mobile_no ?? '', (account.email_id ?? '').toLowerCase()];
  const [mobile_no, email_id] = [param('mobile_no', mobile), param('email_id', email).toLowerCase()];
  const fits = (text: string, before: string, is_right: typeof is_mobile) =>
    text === before || (text === '' ? may_end : is_right(text));
  if (!fits(mobile_no, mobile, is_mobile) || !fits(email_id, email, is_email)) throw bad_input(refusal);
  return {
    ...(mobile_no !== mobile && { mobile_no: mobile_no || null }),
    ...(email_id !== email && { email_id: email_id || null }),
  };
}

export const contact_taken = (): ApiException =>
  new ApiException('Mobile number or email already used by another account.', 'DUPLICATE');

/**
 * Writes how an account is reached, with the other columns of the same form. Run it while nobody joins: beside an older
 * portal no key keeps two accounts from one number.
 */
export async function change_contact(
  by: Account,
  account: Account,
  contact: NewContact,
  others: Row = {},
  taken = contact_taken,
): Promise<void> {
  const columns = { ...contact, ...others };
  if (Object.keys(columns).length === 0) return;
  await refuse_known(contact, taken, account.id);
  await execute(...update_of('loginusers', account.id, columns)).catch((error) => {
    throw is_duplicate(error) ? taken() : error;
  });
  if (Object.keys(contact).length === 0) return;
  await end_codes(account);
  // Somebody else gives him a new number when his phone is gone.
  if ('mobile_no' in contact && by.id !== account.id) {
    await end_session(account);
    await forget_devices(account);
  }
  const { mobile_no, email_id } = account;
  await admin_log(by, 'team_contact', account.username, { from: { mobile_no, email_id }, to: contact });
  // Whoever has the old number can still object.
  after_response(() => write_to(account, 'CONTACT_CHANGED', { BY: by.username }));
}
