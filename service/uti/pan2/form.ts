// Form 49A as the provider takes it.

import { is_mobile, is_pin_code } from '../../../contract/numbers.ts';
import {
  ADDRESS_LINES,
  APPLICANT_FIELDS,
  type Pan2Field,
  type Pan2Form,
  PLACE_FIELDS,
  REPRESENTATIVE_FIELDS,
} from '../../../contract/uti.ts';
import { is_day, is_minor, today } from '../../frame/clock.ts';
import { bad_input } from '../../frame/errors.ts';
import { is_email } from '../../messaging/mail.ts';

/** As dd/mm/yyyy; empty when nobody can have been born then. */
function birthday(typed: string): string {
  // Turns 05/06/2000 into 2000-06-05 and leaves other text alone, so a date typed as yyyy-mm-dd
  // works too.
  const day = typed.replace(/^(\d\d)\/(\d\d)\/(\d{4})$/, '$3-$2-$1');
  // Days in this order compare correctly as text: '1899-12-31' sorts before '1900', while
  // '1900-01-01' sorts after it. Today itself is still accepted.
  return is_day(day) && day >= '1900' && day <= today() ? day.split('-').reverse().join('/') : '';
}

const tidy = (typed: string) => typed.replace(/\s+/g, ' ').trim();

/**
 * Gives the text that is checked, stored and sent. A bad date does not throw here but comes back
 * empty, and the dob check in APPLICANT then refuses it.
 */
function normalised(field: Pan2Field, typed: string): string {
  if (field === 'dob') return birthday(typed.trim());
  const text = tidy(typed);
  // Before the capitals, which turn a "ß" into letters that would pass.
  if (/[^ -~]/.test(text)) throw bad_input(`Use English letters and numbers only (${field})`);
  // Category and gender keep their capitals as typed, because their checks compare with exact
  // words such as 'Individual' and 'Male'.
  if (field === 'email') return text.toLowerCase();
  return field === 'app_category' || field === 'gender' ? text : text.toUpperCase();
}

type Test = (text: string) => boolean;
type Check = readonly [Pan2Field, Test, refusal: string];

/**
 * Compares whole words, so '1' does not pass for '16', and an empty text fails every list in use
 * here.
 */
const one_of = (words: string) => (text: string) => words.split(' ').includes(text);
/**
 * Both ends are included: long(2, 25) takes 2 to 25 characters. Without a second number the limit
 * is 255.
 */
const long =
  (least: number, most = 255) =>
  (text: string) =>
    text.length >= least && text.length <= most;
const matches = (form: RegExp) => (text: string) => form.test(text);

const TITLE = one_of('1 2 3');
const IDENTITY_PROOF = one_of('16 15 19 20 57 3 4 18 17 5 1');
const ADDRESS_PROOF = one_of('21 22 3 24 25 17 1 2 9 8 19 6 26 12 5 20 18 23 11 16');

const lines = (whose: '' | 'ra_') =>
  ADDRESS_LINES.map(
    (line): Check => [`${whose}${line}`, long(2, 25), `Required ${whose}${line} (2-25 characters)`],
  );

/**
 * The order matters: the first check that fails gives the message, so a short address2 is reported
 * before an empty state.
 */
const APPLICANT: Check[] = [
  ['app_category', one_of('Individual'), 'Invalid Application Category'],
  ['app_mode', one_of('P E'), 'Invalid Application Mode'],
  ['title', TITLE, 'Invalid Name Title'],
  ['last_name', long(2), 'Required Last Name'],
  ['dob', long(1), 'Enter a valid Date of Birth'],
  ['gender', one_of('Male Female Transgender'), 'Required Gender'],
  ['aadhaar_number', matches(/^\d{12}$/), 'Required Aadhaar Number'],
  ['aadhaar_name', long(4), 'Required Aadhaar Name'],
  ['mobile', is_mobile, 'Required Mobile Number'],
  ['email', is_email, 'Required Email Address'],
  ['father_last_name', long(2), 'Required Father Last Name'],
  ['mother_last_name', long(2), 'Required Mother Last Name'],
  ...lines(''),
  ['state', matches(/^\d+$/), 'Required State'],
  ['district', long(1), 'Required District'],
  ['pincode', is_pin_code, 'Required PIN Code'],
];

/**
 * Applied to minors only. ra_aadhaar and ra_pan may stay empty, but once filled they need exactly
 * 12 digits and exactly 10 characters.
 */
const REPRESENTATIVE: Check[] = [
  ['ra_last_name', long(2), 'Required RA Last Name'],
  ...lines('ra_'),
  ['ra_title', TITLE, 'Required RA Title'],
  ['ra_state', matches(/^\d+$/), 'Required RA State'],
  ['ra_district', long(1), 'Required RA District'],
  ['ra_pincode', is_pin_code, 'Required RA PIN Code'],
  ['ra_identity_proof', IDENTITY_PROOF, 'Required RA Identity Proof'],
  ['ra_address_proof', ADDRESS_PROOF, 'Required RA Address Proof'],
  ['ra_aadhaar', matches(/^(\d{12})?$/), 'Required RA Aadhaar'],
  ['ra_pan', matches(/^(.{10})?$/), 'Required RA PAN'],
];

/**
 * Checked last, for adults and minors alike. long(0) lets an empty name pass and sets just the
 * upper limit.
 */
const PROOFS: Check[] = [
  ['identity_proof', IDENTITY_PROOF, 'Required Proof of Identity'],
  ['address_proof', ADDRESS_PROOF, 'Required Proof of Address'],
  ['dob_proof', one_of('21 13 2 23 12 5 11 14 6 10 22 3'), 'Required Proof of Date of Birth'],
  ['income_source', one_of('1 2 3 4 5 6'), 'Required Source Of Income'],
  ['capacity', one_of('1 7'), 'Required Capacity'],
  ['verifier_name', long(4), 'Required Verifier Name'],
  ['verification_place', long(4), 'Required Verification Place'],
  ['first_name', long(0), 'First Name is too long'],
  ['middle_name', long(0), 'Middle Name is too long'],
];

/** The provider wants a representative for an adult too: the father, at the applicant's address. */
const father = (form: Pan2Form) => ({
  ...Object.fromEntries(REPRESENTATIVE_FIELDS.map((field) => [field, ''])),
  ...Object.fromEntries(PLACE_FIELDS.map((field) => [`ra_${field}`, form[field]])),
  ra_title: form.title,
  ra_last_name: form.father_last_name,
  ra_first_name: form.father_first_name,
  ra_middle_name: form.father_middle_name,
});

/** Reads a form by its fields' names, and refuses with the first thing that is wrong in it. */
export function read_form(typed: (field: string) => string): Pan2Form {
  // Because normalising throws on foreign letters, such a letter in any field read here is
  // reported before the checks of the tables start.
  const read = (fields: readonly Pan2Field[]) =>
    Object.fromEntries(fields.map((field) => [field, normalised(field, typed(field))])) as Pan2Form;
  const applicant = read(APPLICANT_FIELDS);
  const minor = is_minor(applicant.dob);
  // For an adult, whatever was typed into the representative's fields is not read at all; father()
  // fills them. Its proofs stay empty, which is why the REPRESENTATIVE checks must be skipped for
  // adults.
  const form = { ...applicant, ...(minor ? read(REPRESENTATIVE_FIELDS) : father(applicant)) };
  for (const [field, holds, refusal] of [...APPLICANT, ...(minor ? REPRESENTATIVE : []), ...PROOFS])
    if (!holds(form[field])) throw bad_input(refusal);
  // Most fields need no other check, and an application is stored for good.
  for (const [field, text] of Object.entries(form))
    if (text.length > 255) throw bad_input(`Too long: ${field}`);
  return form;
}
