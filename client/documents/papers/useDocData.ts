/*
 * Gathers what the papers say about a member into one MemberDocInfo, from the profile and the
 * support contact. The two are asked for in parallel, and a contact without a name is replaced by
 * one made from the product's name.
 */
import { address_line } from '../../../contract/places.ts';
import type { Profile } from '../../../contract/profile.ts';
import { callApi } from '../../frame/api.ts';
import { PRODUCT } from '../../frame/product.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { loadContact } from '../contact.ts';
import type { MemberDocInfo } from '../drawing/member.ts';

async function loadMember(): Promise<MemberDocInfo> {
  // If either promise rejects, the whole load fails, so no paper is drawn from half the data. The
  // _quiet flag keeps the busy overlay off the screen and is not sent.
  const [profile, contact] = await Promise.all([
    callApi<Profile | null>('user', 'profile', { _quiet: true }),
    loadContact(),
  ]);
  // Makes a trimmed string of any field: a null profile or a missing value gives an empty one, and
  // a number such as 110001 becomes "110001".
  const text = (key: keyof Profile) => String(profile?.[key] ?? '').trim();
  return {
    name: text('owner_name'),
    shop: text('shop_name'),
    username: text('username'),
    role: text('usertype'),
    mobile: text('mobile_no'),
    email: text('email_id'),
    address: address_line([text('address'), text('state_name'), text('pin_code')]),
    dob: text('dob'),
    joined: text('joined'),
    photo: text('photo_url'),
    kyc: text('kyc_status'),
    plan: text('plan_name'),
    company: contact.name || `${PRODUCT.toUpperCase()} Services`,
    support: contact.mobile1 ?? '',
    supportMail: contact.email ?? '',
    site: location.host,
  };
}

/** Asked anew at every visit: a paper must not carry last week's shop name. */
export const useDocData = () => useLoad(loadMember);
