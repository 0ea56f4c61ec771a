import { out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { auth_user } from '../frame/session.ts';

/** No biller of the catalogue is on sale yet. The menu shows "All Bills" as soon as one is. */
export const mkbill = endpoint({
  async categories() {
    await auth_user({ kyc: false });
    return out(true, 'Successfully', []);
  },
});
