// The shopkeeper as Pay2New wants to know him.

import { digits_of, is_decimal } from '../../../contract/digits.ts';
import type { Account } from '../../frame/account.ts';
import { today } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { cut } from '../../frame/text.ts';
import { missing_in_profile, type Needed, profile_text, real_date } from '../profile.ts';

export const form_error = (words: string): ApiException => new ApiException(words, 'FORM');

export const is_aadhaar = (text: string): boolean => /^\d{12}$/.test(text);

export const aadhaar_of = (member: Account): string => digits_of(profile_text(member, 'uid_no'));

const NEEDED: Needed[] = [
  ['owner_name', 'name'],
  ['mobile_no', 'mobile'],
  ['email_id', 'email'],
  ['uid_no', 'Aadhaar', is_aadhaar],
  ['pan_no', 'PAN', (pan) => /^[A-Z]{5}\d{4}[A-Z]$/i.test(pan)],
  ['address', 'address'],
  ['pin_code', 'PIN code'],
  ['gender', 'gender'],
];

export const p2n_missing_profile = (member: Account): string[] => missing_in_profile(member, NEEDED);

/** An adult's date of birth, or nothing. An older database wrote 1970-01-01 for a missing one. */
export function p2n_dob(text: string, on = today()): string {
  const date = real_date(text.trim());
  // Dates written as YYYY-MM-DD sort as text, so plain comparison is enough: for 2026-12-26, 18
  // years ago is "2008-12-26". From 29 February this may name a day that does not exist, which
  // does no harm to a comparison. Both limits are included, and an empty date fails the lower one.
  const years_ago = (years: number) => Number(on.slice(0, 4)) - years + on.slice(4);
  return date !== '1970-01-01' && date <= years_ago(18) && date >= years_ago(100) ? date : '';
}

/**
 * An empty text stays empty, so a missing gender is not turned into "O". Any other unknown word
 * is.
 */
const p2n_gender = (text: string): string =>
  /^(m|male|f|female)$/i.test(text) ? text.charAt(0).toUpperCase() : text && 'O';

export const is_city = (text: string): boolean => /^[a-z][a-z .-]{1,58}$/i.test(text);

/** Guesses from an address as an Aadhaar card writes it: "…, town, district, state, PIN code". */
export function p2n_address(line: string) {
  // Empty parts and a six-digit PIN code are dropped first, because the town and the state are
  // found by counting from the end.
  const parts = line
    .split(',')
    .map((part) => part.trim())
    .filter((part) => !/^(\d{6})?$/.test(part));
  // The last part is the state and the third from the end the town. With fewer than three parts
  // the last one serves as the town, and a state with digits in it, such as "Ward 7", is left
  // empty.
  const state = parts.length >= 2 ? parts.at(-1)! : '';
  return {
    address: cut(line, 120),
    city: cut(parts.at(-3) ?? parts.at(-1) ?? '', 60),
    state: /^[a-z][a-z .]{2,38}$/i.test(state) ? state : '',
  };
}

export function p2n_coord(text: string, most: 90 | 180): string {
  // The text must be a decimal before `Number` sees it, since `Number('')` would be 0 and pass as
  // a position. The limit itself is allowed, and 12.5 becomes "12.500000".
  if (!is_decimal(text) || Math.abs(Number(text)) > most)
    throw form_error('Location not valid. Please allow the location permission and try again.');
  return Number(text).toFixed(6);
}

/** What the activation's form shows him of himself. */
export function shown_profile(member: Account) {
  const his = (column: keyof Account) => profile_text(member, column);
  // The guess is shown only if it would pass the form's own check. Otherwise the field is empty
  // and he types the town himself.
  const { city } = p2n_address(his('address'));
  return {
    name: his('owner_name'),
    pan: his('pan_no').toUpperCase(),
    dob: p2n_dob(his('dob')),
    city: is_city(city) ? city : '',
    gender: p2n_gender(his('gender')),
    mobile: digits_of(his('mobile_no')),
  };
}

/** The part of an onboarding that comes from his profile. */
export function applicant(member: Account) {
  // Town and date of birth are left out here, because `onboard` takes them from the form he
  // confirmed.
  const { name, pan, gender, mobile } = shown_profile(member);
  const { address, state } = p2n_address(profile_text(member, 'address'));
  return {
    mobile_number: mobile,
    pan_number: pan,
    name,
    gender,
    aadhaar_number: aadhaar_of(member),
    email: profile_text(member, 'email_id'),
    address,
    state,
    pincode: profile_text(member, 'pin_code'),
  };
}
