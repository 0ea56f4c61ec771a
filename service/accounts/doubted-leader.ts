import { update_of } from '../database/insertion.ts';
import { execute } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { master } from '../frame/site.ts';
import { whole_team } from './home-site.ts';
import { tell_owner } from './owner-news.ts';
import { forget_servers, sign_out_everywhere } from './sign-in/sessions.ts';

async function sign_in_anew(member: Account, leader: string, news: string): Promise<void> {
  await execute(...update_of('loginusers', member.id, { bank_details: null }));
  await sign_out_everywhere(member);
  await forget_servers(member);
  const advice = `@${leader} may know your password and PIN. Choose new ones in your profile.`;
  tell_owner(member, news, { advice, link: '/user/profile' });
}

/** It may be large, so nobody waits for it. */
const team_signs_in_anew = ({ id }: Pick<Account, 'id'>, leader: string, news: string): void =>
  after_response(async () => {
    for (const one of await whole_team(id)) {
      const member = one.id === id ? undefined : await account_by_id(one.id);
      if (member) await sign_in_anew(member, leader, news);
    }
  });

/**
 * Most leaders have set up their shops, often on a device of their own, and would go on selling from them, also from those
 * of their distributors. They may have typed their own bank account there, too. The news are a clause, and say where to sign in.
 */
export async function leave_leader(
  member: Account,
  leader: string,
  news: string,
  news_of_team = news,
): Promise<void> {
  await sign_in_anew(member, leader, news);
  team_signs_in_anew(member, leader, news_of_team);
}

/**
 * The same for the team of somebody who was shut out. The owner of a site has its address, too: they would type their
 * passwords into whatever page he lets answer there.
 */
export async function leave_shut_out({ id }: Pick<Account, 'id'>): Promise<void> {
  const leader = await account_by_id(id);
  if (!leader) return;
  const news =
    leader.usertype === 'wluser'
      ? `from now on, sign in at ${(await master()).weburl} only`
      : `@${leader.username} was shut out, please sign in again`;
  team_signs_in_anew(leader, leader.username, news);
}
