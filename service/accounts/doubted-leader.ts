import { update_of } from '../database/insertion.ts';
import { execute, fetch_all } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { tell_owner } from './owner-news.ts';
import { end_all_trust, forget_servers } from './sign-in/sessions.ts';

/**
 * Most leaders have set up their shops, often on a device of their own, and would go on selling from them. They may have
 * typed their own bank account there, too. The news are a clause, and say where to sign in.
 */
export async function leave_leader(member: Account, leader: string, news: string): Promise<void> {
  await execute(...update_of('loginusers', member.id, { bank_details: null }));
  await end_all_trust(member);
  await forget_servers(member);
  const advice = `@${leader} may know your password and PIN. Choose new ones in your profile.`;
  tell_owner(member, news, { advice, link: '/user/profile' });
}

/** The same for all whom somebody leads who was shut out. They may be hundreds, so nobody waits for it. */
export const leave_shut_out = ({ id }: Pick<Account, 'id'>): void =>
  after_response(async () => {
    const leader = (await account_by_id(id))?.username;
    if (!leader) return;
    const led = await fetch_all<Pick<Account, 'id'>>('SELECT id FROM loginusers WHERE createby = ?', [
      leader,
    ]);
    for (const one of led) {
      const member = await account_by_id(one.id);
      if (member) await leave_leader(member, leader, `@${leader} was shut out, please sign in again`);
    }
  });
