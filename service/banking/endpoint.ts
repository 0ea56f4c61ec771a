import { out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { auth_user } from '../frame/session.ts';

/** Nobody pays out cash yet. The home screen and the rate list ask what a withdrawal earns. */
export const upiatm = endpoint({
  async status() {
    await auth_user({ kyc: false });
    const nobody = { name: '', pan: '', dob: '', city: '', gender: '', mobile: '' };
    return out(true, 'Successfully', {
      service_on: false,
      onboarded: false,
      kyc_ok: false,
      activation_fee: '0.00',
      min: 100,
      max: 5000,
      step: 100,
      rates: [],
      missing_profile: [],
      profile: nobody,
    });
  },
});
