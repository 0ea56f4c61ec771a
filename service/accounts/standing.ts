import { update_of } from '../database/insertion.ts';
import { atomic, execute } from '../database/sql.ts';
import { type Account, may_enter } from '../frame/account.ts';
import { master } from '../frame/site.ts';
import { team_below } from './home-site.ts';
import { take_out_numbers } from './leader-numbers.ts';
import { after_leader, end_left_behind, sign_in_anew } from './left-behind.ts';

/**
 * Shuts an account out or lets it in. Either way everybody signs in anew: a stranger in it may be the reason, and must
 * not come back with its owner.
 */
export async function change_status(account: Pick<Account, 'id' | 'status'>, status: string): Promise<void> {
  await execute(...update_of('loginusers', account.id, { status }));
  if (may_enter(account) !== may_enter({ status })) await end_left_behind([account], 'doubt');
}

/**
 * Shuts out a leader who has deceived somebody. All whom he leads sign in anew, or nobody, in one moment: he would notice
 * that he is out, and sell from those that are still open to him. Over a question or a debt his shops go on selling.
 */
export async function shut_out_with_team(leader: Account, status: string): Promise<void> {
  const { username, usertype } = leader;
  // The address of his site is his: they would type their passwords into whatever page he lets answer there.
  const new_address = usertype === 'wluser' ? String((await master()).weburl) : undefined;
  const news = `@${username} was shut out, please sign in again`;
  await atomic(async () => {
    const team = await team_below(leader);
    await sign_in_anew(team, after_leader(username, news, new_address));
    await take_out_numbers(team);
    await change_status(leader, status);
  });
}
