import { out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param_int } from '../../frame/input.ts';
import { auth_user } from '../../frame/session.ts';
import { end_left_behind } from '../left-behind.ts';
import { latest_logins } from './history.ts';
import { end_session, remove_device, session_brief } from './sessions.ts';
import { device_in_use, list_devices } from './trusted-devices.ts';

/** What the signed-in person sees and ends of his own sign-ins. */
export const own_sign_ins: Actions = {
  async session() {
    const account = await auth_user({ kyc: false });
    const device_token = await device_in_use(account);
    return out(true, 'OK', { ...(await session_brief(account)), device_token });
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
    await remove_device(await auth_user({ kyc: false }), param_int('id'));
    return out(true, 'Device removed');
  },

  async device_revoke_all() {
    await end_left_behind([await auth_user({ kyc: false })], 'doubt');
    return out(true, 'All devices removed and signed out');
  },
};
