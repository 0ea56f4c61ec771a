import {
  ask_new_holder,
  change_contact,
  hold_contact,
  is_new_contact,
  read_new_contact,
} from '../../accounts/contact.ts';
import { set_password } from '../../accounts/credentials.ts';
import { end_lost_keys, holds_keys, promoted_rate, refuse_to_orphan } from '../../accounts/levels.ts';
import { while_nobody_joins } from '../../accounts/new-account.ts';
import { is_level } from '../../accounts/registration/form.ts';
import { change_status, shut_out_with_team } from '../../accounts/standing.ts';
import { update_of } from '../../database/insertion.ts';
import { atomic, execute } from '../../database/sql.ts';
import { type Account, account_by_id, may_enter } from '../../frame/account.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { type Answer, ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, raw_param, was_sent } from '../../frame/input.ts';
import { hash_password, new_password } from '../../frame/passwords.ts';
import { verify_pin } from '../../frame/pin.ts';
import { hold_session } from '../../frame/session.ts';
import { count } from '../../frame/tries.ts';
import { write_to } from '../../messaging/templates.ts';
import { lock_user } from '../../money/ledger.ts';
import { held_nsdl_rate, refuse_price_above_users } from './rates.ts';
import { forbidden, team_target } from './target.ts';

const taken = () => new ApiException('Mobile number or email already used by another user.', 'DUPLICATE');

const is_office = ({ usertype }: Account) => usertype === 'mainadmin';

/** "Pending" and "Rejected" are the office's word. Whom the owner of a site has blocked is his, and no distributor's. */
export const has_word = (leader: Account, member: Pick<Account, 'status'>): boolean =>
  is_office(leader) ||
  may_enter(member) ||
  (leader.usertype === 'wluser' && !['pending', 'rejected'].includes(member.status.toLowerCase()));

function require_say(leader: Account, member: Account): void {
  if (!holds_keys(leader, member)) throw forbidden('Not allowed for this user type.');
  if (!has_word(leader, member))
    throw forbidden('This user may not sign in now. You can change this once he may.');
}

/** With a contact of his own or a new password the leader could use the member's wallet, so he shows that it is him. */
async function prove_leader(leader: Account, member: Account): Promise<void> {
  require_say(leader, member);
  await verify_pin(leader, raw_param('t_pin'));
}

/**
 * Both as they are now, for the transaction that writes and has locked them. While the request was under way the office
 * may have shut out either of them, or given the member to somebody else.
 */
async function as_they_are(leader: Account, member: Account, direct_only = false) {
  const leader_now = (await account_by_id(leader.id)) ?? leader;
  return { leader_now, member_now: await team_target(leader_now, member.id, direct_only) };
}

/** A form that leaves the rate alone sends none. */
async function sent_rates(leader: Account, member: Account) {
  if (!was_sent('p_nsdl')) return {};
  const rates = await held_nsdl_rate(leader, { strict: false });
  await refuse_price_above_users(member, rates);
  return rates;
}

export async function update_member(leader: Account, member: Account): Promise<Answer> {
  const contact = read_new_contact(member, { refusal: 'Please check mobile and email.' });
  const moves = is_new_contact(member, contact);
  if (moves) await prove_leader(leader, member);
  const asked = await ask_new_holder(leader, member, contact, taken);
  if (asked) return asked;
  await while_nobody_joins(async () => {
    // From below upwards, like a sale.
    await lock_user(member);
    await hold_session(leader);
    const { leader_now, member_now } = await as_they_are(leader, member, true);
    if (moves) {
      require_say(leader_now, member_now);
      // A form holds both, and would bring back what the office has just taken out.
      await hold_contact(member);
    }
    await change_contact(leader, member, contact, await sent_rates(leader, member), taken);
  });
  return out(true, 'User updated.');
}

/** The leader never sees the password. Tells whether its text message went out. */
export async function send_new_password(leader: Account, member: Account): Promise<boolean> {
  await prove_leader(leader, member);
  await count('userreset', leader.id);
  const password = new_password();
  const hash = await hash_password(password);
  const owner = await atomic(async () => {
    await lock_user(member);
    await hold_session(leader);
    const { leader_now, member_now } = await as_they_are(leader, member, true);
    require_say(leader_now, member_now);
    await hold_contact(member);
    await set_password(member_now, hash, { step: 'given_back' });
    return member_now;
  });
  return (await write_to(owner, 'USERID_PASSWORD', { PASSWORD: password })).sent;
}

/** Blocks, unblocks or moves to another level; the plan stays. */
export async function set_status(leader: Account, member: Account): Promise<void> {
  const status = param('status').toLowerCase();
  if (status === 'approved' && !may_enter(member) && has_word(leader, member)) {
    await verify_pin(leader, raw_param('t_pin'));
  }
  await while_nobody_joins(async () => {
    await lock_user(member);
    const { leader_now, member_now } = await as_they_are(leader, member);
    const usertype = param('usertype', member_now.usertype).toLowerCase();
    if (!['approved', 'blocked'].includes(status) || !is_level(usertype))
      throw bad_input('Invalid status or user type.');
    // Given a level, an API partner would lose what keeps his leader out of his account.
    if (['mainadmin', 'wluser', 'staff'].includes(member_now.usertype) || !holds_keys(leader_now, member_now))
      throw forbidden('This account cannot be changed here.');
    await refuse_to_orphan(member_now, usertype);
    if (!has_word(leader_now, member_now)) throw forbidden('Only the administrator can let this user in.');
    const rate = await promoted_rate(member_now, usertype);
    await execute(...update_of('loginusers', member.id, { usertype, ...rate }));
    await end_lost_keys(member_now, usertype);
    const with_team = status === 'blocked' && param('team') !== '';
    // Whom the office shuts out here is its own too: neither his leader nor the owner of his site changes that.
    const standing = status === 'blocked' && is_office(leader_now) ? 'Rejected' : status;
    await (with_team ? shut_out_with_team : change_status)(member_now, standing);
    const before = { status: member_now.status, usertype: member_now.usertype };
    await admin_log(leader, 'team_status', member.username, {
      from: before,
      to: { status: standing, usertype },
    });
    // Last, for his wallet is in the sales of the whole team.
    await hold_session(leader);
  });
}
