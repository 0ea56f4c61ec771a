import { atomic, changes_row, execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, out } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { initial_pin, new_token, password_mark, pin_matches, stored_session } from '../../frame/passwords.ts';
import { user_brief } from '../../frame/user-brief.ts';
import { end_left_behind } from '../left-behind.ts';
import { bad_login } from './find-account.ts';
import { last_login, write_history } from './history.ts';

/** For an account's owner. It has only one session, so the one before ends. */
export async function new_session({ id }: Pick<Account, 'id'>): Promise<string> {
  const app_token = new_token();
  await execute('UPDATE loginusers SET app_token = ? WHERE id = ?', [stored_session(app_token), id]);
  return app_token;
}

export const end_session = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('UPDATE loginusers SET app_token = NULL WHERE id = ?', [id]);

/**
 * Takes the trust from a device, and the fingerprint that pays, which may be on it. It stays known: whoever takes it must
 * not also shut its owner out, whose name strangers may have used up. Its holder may have come in on it a moment ago, so
 * every session but the caller's ends; who is just coming in has read `sign_outs` before, waits from then on, and is
 * refused. Where it has no trust nothing happens, or whoever is in an open session would keep its owner from signing in.
 */
export const remove_device = (member: Account, device: number): Promise<void> =>
  atomic(async () => {
    const its_row = "api_trusted_devices WHERE user_id = ? AND id = ? AND made_with <> 'removed'";
    const counted = `UPDATE loginusers SET sign_outs = sign_outs + 1, app_token = IF(app_token = ?, app_token, NULL)
      WHERE id = ? AND EXISTS (SELECT 1 FROM ${its_row})`;
    if (!(await changes_row(counted, [member.app_token, member.id, member.id, device]))) return;
    await execute("UPDATE api_trusted_devices SET made_with = 'removed' WHERE id = ?", [device]);
    await end_left_behind([member], 'removed_phone');
  });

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
