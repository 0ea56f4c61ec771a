/*
 * Reads and checks what a member types for his KYC, and decides whether he may submit at all. Both
 * ways, by code and by upload, begin with `asked_numbers`; only the upload asks for the birth as
 * well. Whatever is wrong is thrown as a refusal, so callers get values they can store as they
 * are.
 */
import { valid_aadhaar, valid_pan } from '../../../contract/numbers.ts';
import { GENDERS } from '../../../contract/pan-offline.ts';
import type { Account } from '../../frame/account.ts';
import { today } from '../../frame/clock.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { read_date } from './person.ts';

export type Numbers = { aadhaar: string; pan: string };
export type Birth = { dob: string; gender: string };

/** An older portal's account may have no state at all. */
export const kyc_state = (member: Account): string => member.kyc_status || 'Pending';

/**
 * `Submitted` and `Completed` are closed, and so is any state not named here.
 */
export const can_submit = (member: Account): boolean => ['Pending', 'Rejected'].includes(kyc_state(member));

export const already_submitted = () => new ApiException('KYC Submitted', 'NOT_ALLOWED');

/** What both ways begin with. */
export function asked_numbers(member: Account): Numbers {
  if (!can_submit(member)) throw already_submitted();
  if (!param('iagree'))
    throw bad_input('You Must Agree to the Application Agreement Terms Before Continuing');
  // A PAN typed as `abcpr4321k` is checked and stored as `ABCPR4321K`.
  const [aadhaar, pan] = [param('aadhaar'), param('pan').toUpperCase()];
  if (!valid_aadhaar(aadhaar) || !valid_pan(pan)) throw bad_input('Aadhaar OR PAN Details Not Valid');
  return { aadhaar, pan };
}

/**
 * Changes only the year: 18 years before 2024-03-05 is 2006-03-05. From a 29 February it may give
 * a day that does not exist, which still sorts correctly as text.
 */
const years_ago = (years: number): string => today().replace(/^\d+/, (year) => String(Number(year) - years));

export function asked_birth_date(): string {
  const dob = read_date(param('dob'));
  // Dates written year first compare correctly as text. Who turns 18 today is let in, and an empty
  // string sorts below every date and is refused.
  if (dob < years_ago(100) || dob > years_ago(18))
    throw bad_input('Enter your date of birth exactly as on your Aadhaar (age 18 or more).');
  return dob;
}

export function asked_birth(): Birth {
  const dob = asked_birth_date();
  // Gives the spelling of `GENDERS` and not the typed one: `MALE` becomes `Male`.
  const gender = GENDERS.find((word) => word.toLowerCase() === param('gender').toLowerCase());
  if (!gender) throw bad_input('Select your gender.');
  return { dob, gender };
}
