import { state_name } from '../../contract/indian-states.ts';
import type { Profile } from '../../contract/profile.ts';
import { update_of } from '../database/insertion.ts';
import { execute, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { photo_url } from '../frame/photos.ts';
import { data_address } from '../frame/picture-bytes.ts';
import { count } from '../frame/tries.ts';
import { bank_of, typed_bank } from './bank-account.ts';
import { change_contact, new_contact } from './contact.ts';
import { require_password } from './credentials.ts';
import { evidence_of, stored_picture } from './kyc/evidence.ts';
import { asked_birth_date } from './kyc/form.ts';
import { read_date } from './kyc/person.ts';
import { while_nobody_joins } from './new-account.ts';

const text = (value: unknown) => String(value ?? '').trim();

/** What the home screen and the profile both tell the member about himself. */
export const identity = async (member: Account) => ({
  user_id: member.id,
  username: member.username,
  owner_name: member.owner_name,
  shop_name: member.shop_name,
  mobile_no: member.mobile_no,
  email_id: member.email_id,
  pan_no: text(member.pan_no),
  uid_no: text(member.uid_no),
  address: text(member.address),
  usertype: member.usertype,
  plan_name: member.plan_name,
  kyc_status: member.kyc_status,
  photo_url: await photo_url(member.id),
});

/** The member's record; `details` is what he may show to others. */
export async function profile(member: Account): Promise<Profile> {
  const { state, pin_code } = member;
  const state_text = state_name(state) || state;
  return {
    ...(await identity(member)),
    leaves: member.delete_requested === 'YES',
    dob: text(member.dob) || null,
    gender: text(member.gender) || null,
    state,
    state_name: state_text,
    pin_code: text(pin_code) || null,
    bank: (await bank_of(member)) ?? [],
    joined: member.date_time,
    details: [
      { label: 'Customer name', value: text(member.owner_name) },
      { label: 'Address', value: text(member.address) },
      { label: 'State', value: text(state_text) },
      { label: 'PIN code', value: text(pin_code) },
      { label: 'PAN number', value: text(member.pan_no) },
      { label: 'Aadhaar (UID) number', value: text(member.uid_no) },
    ],
  };
}

/** The picture of the member's Aadhaar as a data address; empty when there is none. */
export async function aadhaar_photo({ id }: Account): Promise<string> {
  const stored = (await evidence_of(id))?.aadhaar_image;
  const picture = await stored_picture(stored).catch((error) => log('profile', error, 'no photo:'));
  return picture ? data_address(picture) : '';
}

/** Letters and digits of any script: the vowel signs of Hindi are marks, and Marathi joins some letters unseen. */
const SHOP_NAME = /^[\p{L}\p{M}\p{Join_Control}\p{N} .&,'()/-]{3,80}$/u;

export async function update_shop({ id }: Account): Promise<string> {
  const name = param('shop_name').replace(/\s+/g, ' ').trim();
  if (!SHOP_NAME.test(name))
    throw bad_input('Shop name must be 3 to 80 letters or numbers (. & , - ( ) / allowed).');
  await execute(...update_of('loginusers', id, { shop_name: name }));
  return name;
}

/** An Aadhaar may tell only the year, and a bank's agent needs the day. What is known stays. */
export async function add_birth_date(member: Account): Promise<void> {
  const dob = asked_birth_date();
  if (read_date(text(member.dob)))
    throw new ApiException('Your date of birth is known already.', 'NOT_ALLOWED');
  await execute(...update_of('loginusers', member.id, { dob }));
}

/**
 * Changes how the member is reached and where he is paid. A code for a new one goes there, so an open session is not
 * enough. His bank account is taken once and never replaced here.
 */
export async function update_profile(member: Account): Promise<void> {
  const contact = new_contact(member);
  const bank = await typed_bank(member);
  const moves = Object.keys(contact).length > 0;
  if (bank || moves) await require_password(member);
  if (moves) await count('newcontact', member.id);
  const others: Row = bank ? { bank_details: write_json(bank) } : {};
  await while_nobody_joins(() => change_contact(member, member, contact, others));
}
