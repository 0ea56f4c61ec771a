/*
 * Answers a signed-in person's requests about his own session, sign-ins and trusted devices. Each
 * action first takes the account from auth_user and works on that one, so none of them reads from
 * the request whose data is meant.
 */
import { execute } from '../../database/sql.ts';
import { out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param_int } from '../../frame/input.ts';
import { auth_user } from '../../frame/session.ts';
import { latest_logins } from './history.ts';
import { end_session, session_brief } from './sessions.ts';
import { forget_devices, list_devices } from './trusted-devices.ts';

/** What the signed-in person sees and ends of his own sign-ins. */
export const own_sign_ins: Actions = {
  async session() {
    return out(true, 'OK', await session_brief(await auth_user({ kyc: false })));
  },

  async logout() {
    await end_session(await auth_user({ kyc: false }));
    return out(true, 'Logged out');
  },

  async login_history() {
    return out(true, 'Successfully', await latest_logins(await auth_user({ kyc: false })));
  },

  async devices() {
    return out(true, 'Successfully', await list_devices(await auth_user({ kyc: false })));
  },

  async device_revoke() {
    const { id } = await auth_user({ kyc: false });
    // The id comes from the request, so the condition on user_id is what keeps one person from
    // removing another's device. An id that matches no row gets the same answer.
    await execute('DELETE FROM api_trusted_devices WHERE id = ? AND user_id = ?', [param_int('id'), id]);
    return out(true, 'Device removed');
  },

  async device_revoke_all() {
    const account = await auth_user({ kyc: false });
    await forget_devices(account);
    // The session that ends is also the one this call came with, so the account is read once,
    // before both steps.
    await end_session(account);
    return out(true, 'All devices removed and signed out');
  },
};
