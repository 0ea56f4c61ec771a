/*
 * Begins and ends the session of an account, which is one token in its loginusers row, and builds
 * the answer to a finished sign-in. finish_login is the last step: it reads the sign-in before,
 * writes down the new one, replaces the token and returns it with the brief of the account.
 */
import { update_of } from '../../database/insertion.ts';
import { execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, out } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { initial_pin, new_token, pin_matches, stored_session } from '../../frame/passwords.ts';
import { user_brief } from '../../frame/user-brief.ts';
import { last_login, write_history } from './history.ts';

/** An account has only one session, so the one before ends. */
export async function new_session({ id }: Pick<Account, 'id'>): Promise<string> {
  const app_token = new_token();
  // The row gets what stored_session makes of the token; the token itself goes back to the caller.
  // Overwriting the column is what ends the session before.
  await execute('UPDATE loginusers SET app_token = ? WHERE id = ?', [stored_session(app_token), id]);
  return app_token;
}

export const end_session = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute(...update_of('loginusers', id, { app_token: null }));

export const session_brief = async (account: Account) => ({
  user: await user_brief(account),
  kyc_pending: account.kyc_status !== 'Completed',
});

type Entrance = { note: 'otp ok' | 'trusted device'; device_token: string | null };

/** The person has proved who he is. */
export async function finish_login(account: Account, { note, device_token }: Entrance): Promise<Answer> {
  // Must come before write_history, or the person would be shown this very sign-in as his last.
  const before = await last_login(account);
  await write_history({ user_id: account.id, username: account.username, ok: true, note });
  const app_token = await new_session(account);
  const results = {
    app_token,
    ...(await session_brief(account)),
    // Without the key of all PINs nobody can pay, but everybody can read what he has.
    default_pin: await pin_matches(account, initial_pin()).catch((error) => {
      // A failed check is logged and reported as false, so it does not stop the sign-in.
      log('auth', error);
      return false;
    }),
    last_login: before,
    device_token,
    trusted: note === 'trusted device',
  };
  return out(true, 'Login Successfully', results, { app_token });
}
