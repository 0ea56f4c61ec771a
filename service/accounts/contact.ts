import { is_mobile } from '../../contract/numbers.ts';
import { is_duplicate } from '../database/connection.ts';
import { update_of } from '../database/insertion.ts';
import { execute, exists, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { type Answer, ApiException, after_response, bad_input } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { is_email } from '../messaging/mail.ts';
import { send_template } from '../messaging/templates.ts';
import { ask_holder, use_up_reg_otp } from './registration/mobile-check.ts';
import { end_all_trust } from './sign-in/sessions.ts';

type Contact = { mobile: string; email: string };

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);

/** How a member is reached, from a form that changes it. An account whose number went to somebody else has none. */
export function read_contact({
  refusal = 'Invalid mobile number or email.',
  needs_mobile = true,
} = {}): Contact {
  const mobile = param('mobile_no');
  const email = param('email_id').toLowerCase();
  if (!(is_email(email) && (is_mobile(mobile) || (mobile === '' && !needs_mobile)))) throw bad_input(refusal);
  return { mobile, email };
}

export const contact_taken = (): ApiException =>
  new ApiException('Mobile number or email already used by another account.', 'DUPLICATE');

/** Whether passwords and codes would go somewhere else from then on. */
export const is_new_contact = ({ mobile_no, email_id }: Account, { mobile, email }: Contact): boolean =>
  mobile !== (mobile_no ?? '') || email !== email_id?.toLowerCase();

/** Somebody else's new number is the office's word. His own he has to prove like everybody: it could be mistyped. */
const needs_holder = (by: Account, account: Account, { mobile }: Contact): boolean =>
  mobile !== '' && mobile !== account.mobile_no && (by.usertype !== 'mainadmin' || by.id === account.id);

type News = readonly (readonly [column: string, typed: string, known: string | null | undefined])[];

const news_of = ({ mobile_no, email_id }: Account, { mobile, email }: Contact): News =>
  (
    [
      ['mobile_no', mobile, mobile_no ?? ''],
      ['email_id', email, email_id?.toLowerCase()],
    ] as const
  ).filter(([, typed, known]) => typed !== known);

async function refuse_taken({ id }: Account, news: News, taken: () => ApiException): Promise<void> {
  for (const [column, typed] of news)
    if (typed && (await exists(`loginusers WHERE ${column} = ? AND id <> ?`, [typed, id]))) throw taken();
}

/** Before a change: the answer that asks for a code from a new number, or nothing once the request brings it. */
export async function ask_new_holder(
  by: Account,
  account: Account,
  contact: Contact,
  taken = contact_taken,
): Promise<Answer | undefined> {
  if (!needs_holder(by, account, contact)) return undefined;
  await refuse_taken(account, news_of(account, contact), taken);
  return ask_holder(by, contact.mobile);
}

/** Whoever has the old number or address can still object. */
function tell_old_contact(by: Account, { owner_name, username, mobile_no, email_id }: Account): void {
  const letter = { NAME: owner_name, USER_ID: username, BY: by.username, EMAIL: email_id ?? '' };
  after_response(() => send_template('CONTACT_CHANGED', mobile_no ?? '', letter));
}

/**
 * Writes how an account is reached, with the other columns of the same form. Run it while nobody joins: beside an
 * older portal no key keeps two accounts from one number.
 * Codes that went to its old number or address end with it: whoever reads them there may be the reason for the change.
 */
export async function change_contact(
  by: Account,
  account: Account,
  contact: Contact,
  others: Row = {},
  taken = contact_taken,
): Promise<void> {
  const [{ id }, { mobile, email }] = [account, contact];
  const news = news_of(account, contact);
  await refuse_taken(account, news, taken);
  if (needs_holder(by, account, contact)) await use_up_reg_otp();
  // Either may have changed since the account was read. Who gives a new one means both, or a thief's would stay beside it.
  // Who changes prices means neither, or he would bring back what was given up.
  const columns = {
    ...(news.length > 0 && { mobile_no: mobile || null, email_id: email }),
    // An address that was given up and comes back is somebody's typing again.
    ...(news.some(([column]) => column === 'email_id') && { proved_email: '' }),
    ...others,
  };
  if (Object.keys(columns).length === 0) return;
  await execute(...update_of('loginusers', id, columns)).catch((error) => {
    throw is_duplicate(error) ? taken() : error;
  });
  if (news.length > 0) tell_old_contact(by, account);
  // He asks the office for a new one when his phone is gone, or when somebody reads his mails.
  if (news.length > 0 && by.id !== id) await end_all_trust(account);
}
