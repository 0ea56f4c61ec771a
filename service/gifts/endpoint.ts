import { out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { auth_user } from '../frame/session.ts';
import { require_service } from '../frame/switches.ts';

const buyer = async () => {
  await auth_user({ kyc: false });
  require_service('giftcards');
};

/** No gift card is on sale yet. The home screen asks for those that it may show. */
export const gift = endpoint({
  async featured() {
    await buyer();
    return out(true, 'Successfully', []);
  },

  async slides() {
    await buyer();
    const none = { count: 0, items: [] };
    return out(true, 'Successfully', { OTT: none, GAMING: none });
  },
});
