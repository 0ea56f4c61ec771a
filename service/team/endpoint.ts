/*
 * Lets a member look up, create, change, credit and block the accounts below him. `team` takes the
 * account of the session, passes it through `need_team` and hands it to the chosen action as
 * `leader`. An action on an existing account finds it with `named`, except `transfer`, which
 * passes the bare id on. The functions under `members/` do the work; the actions here add limits,
 * refusals and the words of the answer.
 */
import { rupees, short_rupees } from '../../contract/money.ts';
import { type Account, is_admin_like } from '../frame/account.ts';
import { found, listed, out } from '../frame/answer.ts';
import { endpoint, gated } from '../frame/endpoint.ts';
import { param, param_int, raw_param } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { verify_pin } from '../frame/pin.ts';
import { auth_user, require_active } from '../frame/session.ts';
import { send_new_password, set_status, update_member } from './members/changes.ts';
import { create_member, create_options } from './members/create.ts';
import { member_details, team_list, team_summary } from './members/lists.ts';
import { forbidden, need_team, team_target } from './members/target.ts';
import { transfer } from './members/transfer.ts';

/**
 * `update` and `reset_password` ask for direct members only; `get` and `set_status` take the wider
 * reading.
 */
const named = (leader: Account, direct_only = false) =>
  team_target(leader, param_int('user_id'), direct_only);

async function list(leader: Account) {
  const { rows, ...about } = await team_list(leader);
  return listed(rows, about);
}

const actions = endpoint<[leader: Account]>({
  list,
  children: list,
  get: async (leader) => found(member_details(await named(leader))),
  summary: async (leader) => found(await team_summary(leader)),
  create_options: async (leader) => found(await create_options(leader)),

  async create(leader) {
    require_active(leader);
    await throttle(`usercreate:${leader.id}`, 20, 3600);
    const { usertype, username } = await create_member(leader);
    return out(true, `${usertype.toUpperCase()}! Successfully Create!`, { username });
  },

  async transfer(leader) {
    if (!is_admin_like(leader)) throw forbidden('Not allowed.');
    // The PIN is checked after the right to transfer and before any money moves.
    await verify_pin(leader, raw_param('t_pin'));
    // Inside the method, `transfer` is the imported function, not the action itself; the same
    // holds for `set_status` below.
    const { amount, balance, reference } = await transfer(leader, param_int('user_id'), param('amount'));
    return out(true, `Rs.${short_rupees(amount)} Credit Successfully!`, {
      balance: rupees(balance),
      reference,
    });
  },

  async update(leader) {
    await throttle(`userupdate:${leader.id}`, 60, 3600);
    await update_member(leader, await named(leader, true));
    return out(true, 'User updated.');
  },

  async reset_password(leader) {
    await throttle(`userreset:${leader.id}`, 20, 3600);
    // The password is already changed when the message is sent, so a failed SMS still answers with
    // success, and `sms` tells the difference.
    const sms = await send_new_password(leader, await named(leader, true));
    const words = sms
      ? 'New password sent to the user by SMS.'
      : 'Password reset, but the SMS could not be sent. Check the SMS settings and reset again.';
    return out(true, words, { sms });
  },

  async set_status(leader) {
    // A first gate only: the called function further refuses certain accounts and lets only the
    // main administrator admit pending or rejected ones.
    if (!['wluser', 'mainadmin'].includes(leader.usertype))
      throw forbidden('Only the white-label owner can do this.');
    await set_status(leader, await named(leader));
    return out(true, 'User updated.');
  },
});

/** The accounts below a member. */
export const team = gated(actions, async (dispatch) => dispatch(need_team(await auth_user())));
