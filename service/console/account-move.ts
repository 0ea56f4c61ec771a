/*
 * Puts an account under another parent by rewriting its createby, which holds the parent's
 * username. The acting person and the account are settled first; the parent is then looked up,
 * checked and written inside while_nobody_joins, and the log entry follows. Accounts below the
 * moved one keep their own createby, so they come along.
 */
import { join_site_of_parent } from '../accounts/home-site.ts';
import { while_nobody_joins } from '../accounts/new-account.ts';
import { execute } from '../database/sql.ts';
import { account_by_username, is_admin_like } from '../frame/account.ts';
import { confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, saying } from '../frame/answer.ts';
import { search_param } from '../frame/input.ts';
import { upline_chain } from '../money/upline.ts';

/** Two moves at once could tie the chain into a ring, so they take turns. */
export async function user_move() {
  const admin = await confirmed();
  const account = await named_account();
  if (account.usertype === 'staff') throw bad_input('An employee stands in nobody’s team.');
  const parent = await while_nobody_joins(async () => {
    const above = await account_by_username(search_param('parent'));
    if (!above || !is_admin_like(above))
      throw bad_input(
        'The new parent must be a distributor, super distributor, white-label owner or the administrator.',
      );
    const chain = await upline_chain(above, 50);
    // With A above B, moving A under B finds A's id in the chain read from B.
    if (account.usertype === 'mainadmin' || chain.some(({ id }) => id === account.id))
      throw bad_input('An account cannot stand under itself or its own team.');
    await execute('UPDATE loginusers SET createby = ? WHERE id = ?', [above.username, account.id]);
    await join_site_of_parent(account.id);
    return above.username;
  });
  // The account was read before the UPDATE, so its createby still names the old parent.
  await admin_log(admin, 'user_move', account.username, { from: account.createby, to: parent });
  return saying(`@${account.username} now stands under @${parent}.`);
}
