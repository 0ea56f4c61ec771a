/*
 * Maps each action name of the member's own account to a handler that finds the member, lets a
 * function of a neighbouring module do the work and wraps its result with out. The work is awaited
 * before the answer is built, so an exception from it leaves no success message behind. Two
 * actions, public_info and states, ask for no session.
 */
import { all_states } from '../../contract/indian-states.ts';
import { after_response, out } from '../frame/answer.ts';
import type { Actions } from '../frame/endpoint.ts';
import { photo_url } from '../frame/photos.ts';
import { auth_user } from '../frame/session.ts';
import { services } from '../frame/switches.ts';
import { change_password, change_pin, forget_pay_token, pay_token_enable } from './credentials.ts';
import { dashboard } from './dashboard.ts';
import { past_services } from './past-services.ts';
import { remove_photo, upload_photo } from './photo-upload.ts';
import { aadhaar_photo, add_birth_date, profile, update_profile, update_shop } from './profile.ts';
import { with_district } from './registration/places.ts';
import { app_info, public_info } from './site-card.ts';

/**
 * Switches off the KYC demand, so a member can see his account and change his password or PIN
 * before KYC is done. The shop name, birth date, profile changes and switching on fingerprint
 * payment call auth_user with its defaults instead.
 */
const signed_in = () => auth_user({ kyc: false });

/** The member's own account. */
export const user_actions: Actions = {
  dashboard: async () => out(true, 'Successfully', await dashboard(await signed_in())),
  app_info: async () => out(true, 'Successfully', await app_info(await signed_in())),
  public_info: async () => out(true, 'Successfully', await public_info()),
  states: () => out(true, 'Successfully', all_states()),
  async profile() {
    // Kept in a variable because the work after the response needs the same member as the answer.
    const member = await signed_in();
    // Whoever lacks something for a service is sent here.
    after_response(() => with_district(member));
    return out(true, 'Successfully', await profile(member));
  },

  async aadhaar_photo() {
    return out(true, 'Successfully', { photo: await aadhaar_photo(await signed_in()) });
  },

  past_services: async () => out(true, 'Successfully', await past_services(await signed_in())),

  async services() {
    // The list does not depend on the member, so the result is dropped; the call is here only to
    // turn away whoever is not signed in.
    await signed_in();
    return out(true, 'Successfully', services());
  },

  async upload_photo() {
    const member = await signed_in();
    await upload_photo(member);
    // Asked for after the upload has finished, so the address belongs to the photo just stored.
    return out(true, 'Photo updated', { photo_url: await photo_url(member.id) });
  },

  async remove_photo() {
    const member = await signed_in();
    await remove_photo(member);
    return out(true, 'Photo removed', { photo_url: await photo_url(member.id) });
  },

  async update_shop() {
    return out(true, 'Shop name updated.', { shop_name: await update_shop(await auth_user()) });
  },

  async add_birth_date() {
    await add_birth_date(await auth_user());
    return out(true, 'Date of birth saved.');
  },

  async update_profile() {
    await update_profile(await auth_user());
    return out(true, 'Profile Successfully Update!');
  },

  async change_password() {
    await change_password(await signed_in());
    return out(true, 'Password Change Successfully!');
  },

  async change_pin() {
    await change_pin(await signed_in());
    return out(true, 'Transaction PIN Change Successfully!');
  },

  async pay_token_enable() {
    return out(true, 'Fingerprint payment is on.', { pay_token: await pay_token_enable(await auth_user()) });
  },

  async pay_token_disable() {
    // Switching off asks for less than switching on: a member whose KYC is not done can still do
    // it.
    await forget_pay_token(await signed_in());
    return out(true, 'Fingerprint payment is off.');
  },
};
