// The paper form: how each value is written, and what must hold. PAAM gets the fields in this order.

import { digits_of } from '../../../contract/digits.ts';
import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import {
  CARD_TYPES,
  type FormChoices,
  GENDERS,
  PAAM_CAPACITY,
  PAAM_INCOME,
  type PaamKind,
  type Proofs,
  paam_states,
} from '../../../contract/pan-offline.ts';
import { is_minor, today } from '../../frame/clock.ts';
import { bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { own, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';
import type { Form } from './applications.ts';
import { paam_proofs } from './paam/proofs.ts';

/**
 * `checks` tests the state, income and capacity against these same lists, so what is offered and
 * what is accepted change together.
 */
export const form_choices = (): FormChoices => ({
  states: paam_states(),
  income: PAAM_INCOME,
  capacity: PAAM_CAPACITY,
});

/** "15/08/1990" from that or from "1990-08-15"; empty for a day that nobody living was born on. */
function paam_dob(text: string): string {
  // Only a full DD/MM/YYYY is turned round, so "15/08/1990" becomes "1990-08-15". Other text
  // passes unchanged and is judged by the next test.
  const day = text.replace(/^(\d\d)\/(\d\d)\/(\d{4})$/, '$3-$2-$1');
  // The pattern alone would let 1990-02-30 through. Such a day either rolls over into March, so
  // the text no longer matches, or makes an invalid date, whose toJSON is null; hence the `?.`.
  const real = /^\d{4}-\d\d-\d\d$/.test(day) && new Date(day).toJSON()?.startsWith(day);
  // Year-first dates sort as text, so plain comparison is enough: "1900-01-01" is longer than
  // "1900" and therefore not below it.
  return real && day >= '1900' && day <= today() ? day.split('-').reverse().join('/') : '';
}

/**
 * The prefix goes only when exactly ten digits follow: 919876543210 and 09876543210 both become
 * 9876543210, while 9123456789 keeps its leading 91.
 */
const paam_mobile = (text: string): string => digits_of(text).replace(/^(91|0)(?=\d{10}$)/, '');

/**
 * Turns what the request has for a field into what the form stores. A shape refuses nothing: it
 * trims or empties the text, and `checks` judges the result.
 */
type Shape = (text: string) => string;
const plain =
  (most: number): Shape =>
  (text) =>
    cut(text, most);
/** Cut last, for a letter such as ß has two capitals. */
const upper =
  (most: number): Shape =>
  (text) =>
    cut(text.toUpperCase(), most);

const names = (of: string) => ['first', 'middle', 'last'].map((part) => `${of}${part}_name`);
const lines = (of: string) => [1, 2, 3, 4].map((line) => `${of}address${line}`);
const each = (fields: string[], shape: Shape) => Object.fromEntries(fields.map((field) => [field, shape]));
const PARENTS = [...names('father_'), ...names('mother_')];

/**
 * The order of these keys is the order of the form, for `paam_form` walks the entries as they
 * stand. Moving a line moves the field in what is stored and sent.
 */
const APPLICANT: Record<string, Shape> = {
  // The request has no say here: its value is ignored.
  category: () => 'Individual',
  mode: plain(30),
  ...each(names(''), upper(50)),
  dob: paam_dob,
  gender: plain(15),
  aadhaar_number: digits_of,
  aadhaar_name: upper(100),
  mobile: paam_mobile,
  email: (text) => cut(text, 100).toLowerCase(),
  // Anything that does not begin with y or Y, an empty answer included, counts as N, so later code
  // has just two cases to handle.
  single_parent: (text) => (/^y/i.test(text) ? 'Y' : 'N'),
  single_parent_select: plain(10),
  ...each(PARENTS, upper(100)),
  ...each([...lines(''), 'district'], upper(25)),
  state: plain(3),
  pincode: plain(6),
  ...each(['area_code', 'ao_type'], upper(5)),
  ...each(['range_code', 'ao_no'], plain(10)),
  ...each(['identity_proof', 'address_proof', 'dob_proof'], plain(200)),
  income_source: plain(60),
  capacity: plain(40),
  ...each(['verifier_name', 'verification_place'], upper(100)),
};

/**
 * Read for a minor only. `NO_GUARDIAN` takes its keys from here, so a field added here is blanked
 * for adults as well.
 */
const GUARDIAN: Record<string, Shape> = {
  ...each(names('ra_'), upper(100)),
  ...each([...lines('ra_'), 'ra_district'], upper(25)),
  ra_state: plain(3),
  ra_pincode: plain(6),
  ra_aadhaar: digits_of,
  ra_pan: upper(10),
  ...each(['ra_identity_proof', 'ra_address_proof'], plain(200)),
};

/**
 * An adult's form keeps every guardian key: `ra_identity_proof` is an empty text, `ra_last_name`
 * is null. The set of fields therefore does not depend on age.
 */
const NO_GUARDIAN = Object.fromEntries(
  Object.keys(GUARDIAN).map((field) => [field, field.endsWith('_proof') ? '' : null]),
);

type Check = [holds: boolean, otherwise: string];

/**
 * Every condition is worked out at once, even after one has failed, so each must bear empty and
 * null fields; `at` gives an empty text for both. The order of the returned list decides which
 * complaint the applicant sees first.
 */
function checks(form: Form, kind: PaamKind, proofs: Proofs): Check[] {
  const at = (field: string) => form[field] ?? '';
  // Both ends are included, and a least of 1 makes the field required. Spreading the text counts
  // code points, so a letter outside the basic plane counts once and not twice.
  const long = (field: string, least: number, most: number) =>
    [...at(field)].length >= least && [...at(field)].length <= most;
  const among = (field: string, list: readonly string[]) => list.includes(at(field));
  // One test covers all the fields joined together. Empty fields pass, so a required name needs
  // `long` too. `\p{M}` admits the combining vowel signs that many Indian scripts write names
  // with.
  const letters = (fields: string[]) => /^[\p{L}\p{M} .'-]*$/u.test(fields.map(at).join(''));
  const is_state = (field: string) => own(paam_states(), at(field)) !== undefined;
  const single = at('single_parent') === 'Y';
  // With a single parent only the chosen one needs a last name: "Mother" leads to
  // `mother_last_name`. A choice that is neither parent is reported first, by the rule just before
  // the one that uses this list.
  const parents = single ? [at('single_parent_select').toLowerCase()] : ['father', 'mother'];
  // Joined so that one pattern can judge the four parts: "DEL/W/12/3" passes, and a missing type
  // gives "DEL//12/3", which fails.
  const ao_code = ['area_code', 'ao_type', 'range_code', 'ao_no'].map(at).join('/');

  // biome-ignore format: one rule a line
  const guardian: Check[] = [
    [long('ra_last_name', 1, 100), 'The applicant is a minor: enter the representative assessee (guardian) name.'],
    ...lines('ra_').map((line): Check => [long(line, 2, 25), `Guardian address lines must be 2-25 characters (${line}).`]),
    [long('ra_district', 2, 25) && is_state('ra_state') && is_pin_code(at('ra_pincode')), 'Check the guardian district, state and PIN code.'],
    [among('ra_identity_proof', proofs.identity) && among('ra_address_proof', proofs.address), 'Choose the guardian identity and address proofs.'],
    [/^(\d{12})?$/.test(at('ra_aadhaar')), 'Guardian Aadhaar must be 12 digits.'],
    [!at('ra_pan') || is_pan(at('ra_pan')), 'Guardian PAN is not valid.'],
    [at('capacity') === 'Representative Assessee', 'For a minor the capacity must be Representative Assessee.'],
  ];
  const adult: Check = [
    at('capacity') === 'Self',
    'An applicant of 18 or more applies as Self (a representative is only for a minor).',
  ];
  // biome-ignore format: one rule a line
  return [
    [among('mode', CARD_TYPES), 'Choose the card type (Physical PAN Card or e-PAN Card).'],
    [kind === 'new' || is_pan(at('pan_number')), 'Enter the existing PAN (10 characters).'],
    [long('last_name', 1, 50) && letters(names('')), 'Check the applicant name (last name is required).'],
    [at('dob') !== '', 'Enter a valid date of birth.'],
    [among('gender', GENDERS), 'Choose the gender.'],
    [long('aadhaar_number', 12, 12), 'Aadhaar number must be 12 digits.'],
    [long('aadhaar_name', 2, 100), 'Enter the name exactly as on Aadhaar.'],
    [is_mobile(at('mobile')), 'Enter a valid 10-digit mobile number.'],
    [is_email(at('email')), 'Enter a valid email address.'],
    [letters(PARENTS), 'Parent names can have letters only.'],
    [!single || among('single_parent_select', ['Father', 'Mother']), 'Single parent: choose Father or Mother.'],
    [parents.every((parent) => long(`${parent}_last_name`, 1, 100)), 'Enter the parent name(s): last name is required.'],
    ...lines('').map((line): Check => [long(line, 2, 25), `Each address line must be 2-25 characters (${line}).`]),
    [long('district', 2, 25), 'Enter the district (2-25 characters).'],
    [is_state('state'), 'Choose the state.'],
    [is_pin_code(at('pincode')), 'PIN code must be 6 digits.'],
    [/^[A-Z]{1,5}\/[A-Z]{1,5}\/\d{1,5}\/\d{1,5}$/.test(ao_code), 'Enter the AO code: Area code, AO type, Range code and AO number (search it on the Income Tax AO list).'],
    [among('identity_proof', proofs.identity), 'Choose the identity proof from the list.'],
    [among('address_proof', proofs.address), 'Choose the address proof from the list.'],
    [among('dob_proof', proofs.dob), 'Choose the date of birth proof from the list.'],
    [among('income_source', PAAM_INCOME), 'Choose the source of income.'],
    [among('capacity', PAAM_CAPACITY), 'Choose the capacity.'],
    [long('verifier_name', 2, 100) && long('verification_place', 2, 100), 'Enter the declaration name and place.'],
    ...(is_minor(at('dob')) ? guardian : [adult]),
  ];
}

/** The form ready to store and send, or the first thing that is wrong with it. Its values are the request's unless told. */
export async function paam_form(kind: PaamKind, given: (field: string) => string = param): Promise<Form> {
  // Without any proof lists this throws before a field is read, since the chosen proofs could not
  // be checked.
  const proofs = await paam_proofs();
  const read = (fields: Record<string, Shape>): Form =>
    Object.fromEntries(Object.entries(fields).map(([field, shape]) => [field, shape(given(field))]));
  // For a correction the existing PAN comes first. For a new card the spread of `false` adds
  // nothing, so the form has no `pan_number` key at all.
  const form = read({ ...(kind === 'csf' && { pan_number: upper(10) }), ...APPLICANT });
  // A parent chosen before the answer went back to N must not stay in the form.
  if (form.single_parent === 'N') form.single_parent_select = '';
  // Age is taken from the date already shaped. Guardian values sent along with an adult's form are
  // never read. An empty date is refused by its own rule, which stands before the guardian rules.
  Object.assign(form, is_minor(form.dob ?? '') ? read(GUARDIAN) : NO_GUARDIAN);
  const failed = checks(form, kind, proofs).find(([holds]) => !holds);
  if (failed) throw bad_input(failed[1]);
  return form;
}

/**
 * Missing parts leave no double blank: "ASHA", "" and "RAO" give "ASHA RAO".
 */
export const applicant_name = (form: Form): string =>
  names('')
    .map((field) => form[field])
    .filter(Boolean)
    .join(' ');

/** What an application's row holds of its form. */
export const form_columns = (order_id: string, form: Form) => ({
  name: applicant_name(form),
  mobile: form.mobile ?? '',
  aadhaar_tail: (form.aadhaar_number ?? '').slice(-4),
  request_log: write_json({ order_id, ...form }),
});
