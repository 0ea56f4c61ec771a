import { changes_row, execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, out } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { initial_pin, new_token, password_mark, pin_matches, stored_session } from '../../frame/passwords.ts';
import { user_brief } from '../../frame/user-brief.ts';
import { bad_login } from './find-account.ts';
import { last_login, write_history } from './history.ts';
import { distrust_device } from './trusted-devices.ts';

/** For an account's owner. It has only one session, so the one before ends. */
export async function new_session({ id }: Pick<Account, 'id'>): Promise<string> {
  const app_token = new_token();
  await execute('UPDATE loginusers SET app_token = ? WHERE id = ?', [stored_session(app_token), id]);
  return app_token;
}

export const end_session = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('UPDATE loginusers SET app_token = NULL WHERE id = ?', [id]);

/** Removes one device. Its holder may have come in on it a moment ago, so every session but the caller's ends. */
export async function remove_device(member: Account, device: number): Promise<void> {
  if (!(await distrust_device(member, device))) return;
  await execute('UPDATE loginusers SET app_token = NULL WHERE id = ? AND app_token <> ?', [
    member.id,
    member.app_token,
  ]);
}

export const session_brief = async (account: Account) => ({
  user: await user_brief(account),
  kyc_pending: account.kyc_status !== 'Completed',
});

type Entrance = {
  note: 'otp ok' | 'trusted device';
  device_token: string | null;
  /** Also of an employee, whose device needs a code each time: no stranger keeps him out on it. */
  known_token?: string;
};

/** A new password, and taking the trust from devices, may be against whoever is coming in here. */
async function open_session({ id, password, sign_outs }: Account): Promise<string> {
  const app_token = new_token();
  const proven =
    'UPDATE loginusers SET app_token = ?, session_password = ? WHERE id = ? AND password = ? AND sign_outs = ?';
  const values = [stored_session(app_token), password_mark({ password }), id, password, sign_outs];
  if (!(await changes_row(proven, values))) throw bad_login();
  return app_token;
}

/** The person has proved who he is, by the password that `account` holds. */
export async function finish_login(
  account: Account,
  { note, device_token, known_token }: Entrance,
): Promise<Answer> {
  const app_token = await open_session(account);
  const before = await last_login(account);
  await write_history({ user_id: account.id, username: account.username, ok: true, note });
  const results = {
    app_token,
    ...(await session_brief(account)),
    // Without the key of all PINs nobody can pay, but everybody can read what he has.
    default_pin: await pin_matches(account, initial_pin()).catch((error) => {
      log('auth', error);
      return false;
    }),
    last_login: before,
    device_token,
    known_token,
    trusted: note === 'trusted device',
  };
  return out(true, 'Login Successfully', results, { app_token });
}
