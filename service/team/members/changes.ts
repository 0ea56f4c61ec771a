import { change_contact, read_contact } from '../../accounts/contact.ts';
import { reset_password } from '../../accounts/credentials.ts';
import { is_level } from '../../accounts/registration/form.ts';
import { execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { new_password } from '../../frame/passwords.ts';
import { send_template } from '../../messaging/templates.ts';
import { team_rates } from './rates.ts';
import { forbidden } from './target.ts';

const taken = () => new ApiException('Mobile number or email already used by another user.', 'DUPLICATE');

export async function update_member(leader: Account, member: Account): Promise<void> {
  const rates = team_rates(leader, { strict: false });
  await change_contact(member, read_contact('Please check mobile and email.'), rates, taken);
}

/** The leader never sees the password. Tells whether its text message went out. */
export async function send_new_password(leader: Account, member: Account): Promise<boolean> {
  if (leader.usertype !== 'mainadmin' && !is_level(member.usertype))
    throw forbidden('Not allowed for this user type.');
  const password = new_password();
  await reset_password(member, password, leader);
  const { owner_name, username, mobile_no, email_id } = member;
  const letter = { NAME: owner_name, USER_ID: username, PASSWORD: password, EMAIL: email_id ?? '' };
  return (await send_template('USERID_PASSWORD', mobile_no ?? '', letter)).sent;
}

/** Blocks, unblocks or moves to another level; the plan stays. */
export async function set_status(member: Account): Promise<void> {
  const status = param('status').toLowerCase();
  const usertype = param('usertype', member.usertype).toLowerCase();
  if (!['approved', 'blocked'].includes(status) || !is_level(usertype))
    throw bad_input('Invalid status or user type.');
  if (['mainadmin', 'wluser'].includes(member.usertype))
    throw forbidden('This account cannot be changed here.');
  await execute('UPDATE loginusers SET status = ?, usertype = ? WHERE id = ?', [status, usertype, member.id]);
}
