import { is_mobile } from '../../contract/numbers.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { is_email } from '../messaging/mail.ts';

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);

/** How a member is reached, from a form that changes it. */
export function read_contact(): { mobile: string; email: string } {
  const mobile = param('mobile_no');
  const email = param('email_id').toLowerCase();
  if (!is_contact(mobile, email)) throw bad_input('Invalid mobile number or email.');
  return { mobile, email };
}

export const contact_taken = (): ApiException =>
  new ApiException('Mobile number or email already used by another account.', 'DUPLICATE');
