import { join_site_of_parent, team_below } from '../accounts/home-site.ts';
import { after_leader, at_new_address, sign_in_anew } from '../accounts/left-behind.ts';
import { while_nobody_joins } from '../accounts/new-account.ts';
import { tell_owner } from '../accounts/owner-news.ts';
import { execute } from '../database/sql.ts';
import { type Account, account_by_username, is_admin_like } from '../frame/account.ts';
import { confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, saying } from '../frame/answer.ts';
import { param, search_param } from '../frame/input.ts';
import { address_of_site } from '../frame/site.ts';
import { upline_chain } from '../money/upline.ts';

/** Who may have set up the account; the office has set up nobody's. */
async function former_leader({ createby }: Account): Promise<string> {
  const by_office = (await account_by_username(createby))?.usertype === 'mainadmin';
  return by_office ? '' : createby;
}

/**
 * Whoever leads a distributor may also have set up that one's shops, but seldom has: the clerk says so, or they would all
 * stand at their counters and wait for a code. On another site all sign in anew.
 */
async function leave_former_leader(
  account: Account,
  former: string,
  leader: Account,
  new_site?: string,
): Promise<void> {
  const reason = (set_up_by: string, news: string) => {
    if (set_up_by) return after_leader(set_up_by, `${news}, please sign in again`, new_site);
    return new_site ? at_new_address(new_site) : undefined;
  };
  const now = `you are now under ${leader.username}`;
  const his = reason(former, now);
  if (his) await sign_in_anew([account], his);
  else tell_owner(account, now);
  const of_team = reason(param('team') && former, `@${account.username} has a new leader`);
  if (of_team) await sign_in_anew(await team_below(account), of_team);
}

/** Two moves at once could tie the chain into a ring, so they take turns. */
export async function user_move() {
  const admin = await confirmed();
  const account = await named_account();
  if (account.usertype === 'staff') throw bad_input('An employee stands in nobody’s team.');
  const { parent, new_site } = await while_nobody_joins(async () => {
    const above = await account_by_username(search_param('parent'));
    if (!above || !is_admin_like(above))
      throw bad_input(
        'The new parent must be a distributor, super distributor, white-label owner or the administrator.',
      );
    const chain = await upline_chain(above, 50);
    if (account.usertype === 'mainadmin' || chain.some(({ id }) => id === account.id))
      throw bad_input('An account cannot stand under itself or its own team.');
    const leaves = above.username !== account.createby;
    const former = leaves ? await former_leader(account) : '';
    await execute('UPDATE loginusers SET createby = ? WHERE id = ?', [above.username, account.id]);
    const new_site = await join_site_of_parent(account.id);
    if (leaves) await leave_former_leader(account, former, above, new_site);
    return { parent: above.username, new_site };
  });
  await admin_log(admin, 'user_move', account.username, { from: account.createby, to: parent });
  const people = is_admin_like(account) ? 'him and his team' : 'him';
  const moved = `@${account.username} now stands under @${parent}.`;
  return saying(
    new_site
      ? `${moved} Please tell ${people} to sign in at ${address_of_site(new_site).origin} from now on, and nowhere else.`
      : moved,
  );
}
