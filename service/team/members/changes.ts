import { change_contact, new_contact } from '../../accounts/contact.ts';
import { set_password } from '../../accounts/credentials.ts';
import { holds_keys, refuse_to_orphan } from '../../accounts/levels.ts';
import { while_nobody_joins } from '../../accounts/new-account.ts';
import { is_level } from '../../accounts/registration/form.ts';
import { update_of } from '../../database/insertion.ts';
import { execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param, raw_param } from '../../frame/input.ts';
import { hash_password, new_password } from '../../frame/passwords.ts';
import { verify_pin } from '../../frame/pin.ts';
import { write_to } from '../../messaging/templates.ts';
import { refuse_price_above_users, team_rates } from './rates.ts';
import { forbidden } from './target.ts';

const taken = () => new ApiException('Mobile number or email already used by another user.', 'DUPLICATE');

const other_type = () => forbidden('Not allowed for this user type.');

/** Writes what the form changes of a member's contact and rates. */
export async function update_member(leader: Account, member: Account): Promise<void> {
  const contact = new_contact(member, { refusal: 'Please check mobile and email.' });
  if (Object.keys(contact).length > 0) {
    if (!holds_keys(leader, member)) throw other_type();
    // Codes and passwords go there, so an open session alone must not change it.
    await verify_pin(leader, raw_param('t_pin'));
  }
  await while_nobody_joins(async () => {
    const rates = await team_rates(leader, { before: member });
    await refuse_price_above_users(member, rates);
    await change_contact(leader, member, contact, rates, taken);
  });
}

/** The leader never sees the password. Tells whether its text message went out. */
export async function send_new_password(leader: Account, member: Account): Promise<boolean> {
  if (!holds_keys(leader, member)) throw other_type();
  const password = new_password();
  await set_password(member, await hash_password(password));
  return (await write_to(member, 'USERID_PASSWORD', { PASSWORD: password })).sent;
}

/** The states in which the office puts those whom it shuts out. */
const SHUT_OUT = ['pending', 'rejected'];

/** Blocks, unblocks or moves to another level; the plan stays. */
export async function set_status(leader: Account, member: Account): Promise<void> {
  const status = param('status').toLowerCase();
  const usertype = param('usertype', member.usertype).toLowerCase();
  if (!['approved', 'blocked'].includes(status) || !is_level(usertype))
    throw bad_input('Invalid status or user type.');
  // Given a level, an API partner would lose what keeps his leader out of his account.
  if (['mainadmin', 'wluser', 'staff'].includes(member.usertype) || !holds_keys(leader, member))
    throw forbidden('This account cannot be changed here.');
  if (SHUT_OUT.includes(member.status.toLowerCase()) && leader.usertype !== 'mainadmin')
    throw forbidden('Only the administrator can let this user in.');
  await while_nobody_joins(async () => {
    await refuse_to_orphan(member, usertype);
    await execute(...update_of('loginusers', member.id, { status, usertype }));
    const from = { status: member.status, usertype: member.usertype };
    await admin_log(leader, 'team_status', member.username, { from, to: { status, usertype } });
  });
}
