import { out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { auth_user } from '../frame/session.ts';

/** The shop is not open yet. Every member's menu asks whether it is, and whether he has sold through it. */
export const shop = endpoint({
  async services() {
    await auth_user({ kyc: false });
    return out(true, 'Successfully', { on: false, services: [], featured: [] });
  },

  async history() {
    await auth_user({ kyc: false });
    return out(true, 'Successfully', []);
  },
});
