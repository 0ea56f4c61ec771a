import { is_mobile } from '../../contract/numbers.ts';
import { is_duplicate } from '../database/connection.ts';
import { update_of } from '../database/insertion.ts';
import { execute, fetch_value, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { admin_log } from '../frame/admin-log.ts';
import { type Answer, ApiException, after_response, bad_input } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { is_email } from '../messaging/mail.ts';
import { write_to } from '../messaging/templates.ts';
import { NUMBER_CHANGES } from './leader-numbers.ts';
import { end_left_behind } from './left-behind.ts';
import { refuse_known } from './new-account.ts';
import { ask_holder, use_up_reg_otp } from './registration/mobile-check.ts';

type Contact = { mobile: string; email: string };

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);

/** The columns in which it is another one than the account has. */
const news_of = ({ mobile_no, email_id }: Account, { mobile, email }: Contact) => ({
  ...(mobile !== (mobile_no ?? '') && { mobile_no: mobile }),
  ...(email !== (email_id ?? '').toLowerCase() && { email_id: email }),
});

const INVALID = 'Invalid mobile number or email.';

/** A field that a form leaves out stays as it is now. */
const typed_contact = ({ mobile_no, email_id }: Partial<Account> = {}): Contact => ({
  mobile: param('mobile_no', mobile_no ?? ''),
  email: param('email_id', email_id ?? '').toLowerCase(),
});

/** How somebody new is reached. */
export function read_contact(): Contact {
  const contact = typed_contact();
  if (!is_contact(contact.mobile, contact.email)) throw bad_input(INVALID);
  return contact;
}

/**
 * How a member is reached, from a form that changes it. What he has is left alone: an older portal let people join without
 * an address, or with a word in its place, which can be taken out. `may_end` takes out also what is somebody else's now.
 */
export function read_new_contact(account: Account, { refusal = INVALID, may_end = false } = {}): Contact {
  const contact = typed_contact(account);
  const { mobile_no, email_id } = news_of(account, contact);
  const may_end_email = may_end || !is_email(account.email_id ?? '');
  const fits =
    (mobile_no === undefined || is_mobile(mobile_no) || (mobile_no === '' && may_end)) &&
    (email_id === undefined || is_email(email_id) || (email_id === '' && may_end_email));
  if (!fits) throw bad_input(refusal);
  return contact;
}

export const contact_taken = (): ApiException =>
  new ApiException('Mobile number or email already used by another account.', 'DUPLICATE');

/** Whether passwords and codes would go somewhere else from then on. */
export const is_new_contact = (account: Account, contact: Contact): boolean =>
  Object.keys(news_of(account, contact)).length > 0;

/**
 * Whoever changes an account for its owner has looked at its number and address, and somebody who is in it may have
 * written others since. Inside the transaction that writes, where they then stay until the end.
 */
export async function hold_contact({ id, mobile_no, email_id }: Account): Promise<void> {
  const held = 'SELECT id FROM loginusers WHERE id = ? AND mobile_no <=> ? AND email_id <=> ? FOR UPDATE';
  if (!(await fetch_value(held, [id, mobile_no, email_id])))
    throw new ApiException('Mobile or email were changed meanwhile. Please look again.', 'NOT_ALLOWED');
}

/** Somebody else's new number is the office's word. His own he has to prove like everybody: it could be mistyped. */
const needs_holder = (by: Account, account: Account, { mobile }: Contact): boolean =>
  mobile !== '' && mobile !== account.mobile_no && (by.usertype !== 'mainadmin' || by.id === account.id);

/** Before a change: the answer that asks for a code from a new number, or nothing once the request brings it. */
export async function ask_new_holder(
  by: Account,
  account: Account,
  contact: Contact,
  taken = contact_taken,
): Promise<Answer | undefined> {
  if (!needs_holder(by, account, contact)) return undefined;
  await refuse_known(news_of(account, contact), taken, account.id);
  return ask_holder(by, contact.mobile);
}

/** Whoever has an old number of a site's owner would answer those who call there. */
async function change_contact_page({ id, username }: Account, mobile: string): Promise<void> {
  const had = `SELECT old FROM ${NUMBER_CHANGES} WHERE changes.username = ?`;
  for (const column of ['webmob1', 'webmob2'])
    await execute(`UPDATE settings SET ${column} = ? WHERE users = ? AND ${column} IN (${had})`, [
      mobile,
      id,
      username,
    ]);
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
  const news = news_of(account, contact);
  const moves = Object.keys(news).length > 0;
  await refuse_known(news, taken, account.id);
  if (needs_holder(by, account, contact)) await use_up_reg_otp();
  // Either may have changed since the account was read. Who gives a new one means both, or a thief's would stay beside it.
  // Who changes prices means neither, or he would bring back what was given up.
  const columns = {
    ...(moves && { mobile_no: contact.mobile || null, email_id: contact.email || null }),
    // An address that was given up and comes back is somebody's typing again.
    ...('email_id' in news && { proved_email: '' }),
    ...others,
  };
  if (Object.keys(columns).length === 0) return;
  await execute(...update_of('loginusers', account.id, columns)).catch((error) => {
    throw is_duplicate(error) ? taken() : error;
  });
  if (!moves) return;
  const before = { mobile: account.mobile_no, email: account.email_id?.toLowerCase() };
  await admin_log(by, 'team_contact', account.username, { from: before, to: contact });
  // Whoever has the old number or address can still object.
  after_response(() => write_to(account, 'CONTACT_CHANGED', { BY: by.username }));
  if (by.id === account.id) {
    if ('mobile_no' in news) await end_left_behind([account], 'own_number');
    return;
  }
  // He asks the office for a new one when his phone is gone, or when somebody reads his mails.
  if ('mobile_no' in news && by.usertype === 'mainadmin') await change_contact_page(account, contact.mobile);
  // With a new address alone, a partner's shops must not stand still.
  await end_left_behind([account], 'mobile_no' in news ? 'given_back' : 'doubt');
}
