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
import { param, raw_param, was_sent } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { hash_password, new_password } from '../../frame/passwords.ts';
import { verify_pin } from '../../frame/pin.ts';
import { write_to } from '../../messaging/templates.ts';
import { lock_user } from '../../money/ledger.ts';
import { held_nsdl_rate, refuse_price_above_users } from './rates.ts';
import { forbidden } from './target.ts';

const taken = () => new ApiException('Mobile number or email already used by another user.', 'DUPLICATE');

/** "Pending" and "Rejected" are the office's word. */
export const has_word = (leader: Account, { status }: Pick<Account, 'status'>): boolean =>
  leader.usertype === 'mainadmin' || !['pending', 'rejected'].includes(status.toLowerCase());

function require_say(leader: Account, member: Account): void {
  if (!holds_keys(leader, member)) throw forbidden('Not allowed for this user type.');
}

/** A form that leaves the rate alone sends none. */
async function sent_rates(leader: Account, member: Account) {
  if (!was_sent('p_nsdl')) return {};
  const rates = await held_nsdl_rate(leader, { strict: false });
  await refuse_price_above_users(member, rates);
  return rates;
}

export async function update_member(leader: Account, member: Account): Promise<void> {
  const contact = new_contact(member, { refusal: 'Please check mobile and email.' });
  if (Object.keys(contact).length > 0) {
    require_say(leader, member);
    // Codes go there, so an open session alone must not change it.
    await verify_pin(leader, raw_param('t_pin'));
  }
  await while_nobody_joins(async () => {
    // From below upwards, like a sale.
    await lock_user(member);
    await change_contact(leader, member, contact, await sent_rates(leader, member), taken);
  });
}

/** The leader never sees the password. Tells whether its text message went out. */
export async function send_new_password(leader: Account, member: Account): Promise<boolean> {
  require_say(leader, member);
  await throttle(`userreset:${leader.id}`, 20, 3600);
  const password = new_password();
  await set_password(member, await hash_password(password), leader);
  return (await write_to(member, 'USERID_PASSWORD', { PASSWORD: password })).sent;
}

/** Blocks, unblocks or moves to another level; the plan stays. */
export async function set_status(leader: Account, member: Account): Promise<void> {
  const status = param('status').toLowerCase();
  const usertype = param('usertype', member.usertype).toLowerCase();
  if (!['approved', 'blocked'].includes(status) || !is_level(usertype))
    throw bad_input('Invalid status or user type.');
  // Given a level, an API partner would lose what keeps his leader out of his account.
  if (['mainadmin', 'wluser', 'staff'].includes(member.usertype) || !holds_keys(leader, member))
    throw forbidden('This account cannot be changed here.');
  if (!has_word(leader, member)) throw forbidden('Only the administrator can let this user in.');
  await while_nobody_joins(async () => {
    await refuse_to_orphan(member, usertype);
    await execute(...update_of('loginusers', member.id, { status, usertype }));
    const from = { status: member.status, usertype: member.usertype };
    await admin_log(leader, 'team_status', member.username, { from, to: { status, usertype } });
  });
}
