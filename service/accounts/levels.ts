import { fetch_value } from '../database/sql.ts';
import { type Account, is_admin_like } from '../frame/account.ts';
import { bad_input } from '../frame/errors.ts';

/**
 * Nobody could fund or reach the users of somebody who leads no more. Ask while nobody joins. Who has users from
 * earlier days may stay what he is.
 */
export async function refuse_to_orphan(
  { id, username }: Account,
  usertype: Account['usertype'],
): Promise<void> {
  const now = await fetch_value<Account['usertype']>('SELECT usertype FROM loginusers WHERE id = ?', [id]);
  if (usertype === now || is_admin_like({ usertype })) return;
  const users = Number(await fetch_value('SELECT COUNT(*) FROM loginusers WHERE createby = ?', [username]));
  if (users > 0)
    throw bad_input(
      `${users} ${users === 1 ? 'user stands' : 'users stand'} under @${username}, and this user type cannot lead. Move them to another parent first.`,
    );
}
