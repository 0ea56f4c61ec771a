// The four steps of Form 49A: what they offer, and what must hold before the next.

import { is_mobile, is_pan, is_pin_code, valid_aadhaar } from '../../../contract/numbers.ts';
import {
  ADDRESS_LINES,
  APPLICANT_FIELDS,
  NO_PAN2_PRICE,
  type Pan2Form,
  REPRESENTATIVE_FIELDS,
} from '../../../contract/uti.ts';
import { todayIso } from '../../kit/dates.ts';

/**
 * The position is the step number. `problemOf` lists its checks in the same order, so step 2 is
 * the address in both; a new or moved step has to change both.
 */
export const STEPS = ['Applicant', 'Parents', 'Address', 'Proofs'];

/**
 * All fields start blank, so inputs have a string to show and the checks can tell what is
 * unfilled. The defaults must follow the spread, or the blanks would overwrite them.
 */
export const EMPTY_FORM = {
  ...Object.fromEntries([...APPLICANT_FIELDS, ...REPRESENTATIVE_FIELDS].map((field) => [field, ''])),
  app_category: 'Individual',
  app_mode: 'P',
  gender: 'Male',
  capacity: '1',
} as Pan2Form;

/** Whole years; nothing while the date is not whole. */
export function ageOf(born: string, today = todayIso()): number | undefined {
  if (!/^\d{4}-\d\d-\d\d$/.test(born)) return undefined;
  // Month and day compare correctly as text because they are padded with zeros. Born 2008-05-05,
  // on 2026-05-04 it is 2026 - 2008 - 1 = 17, and a day later 18. A date still to come gives a
  // negative age, which `applicant` refuses.
  return Number(today.slice(0, 4)) - Number(born.slice(0, 4)) - (today.slice(5) < born.slice(5) ? 1 : 0);
}

/**
 * An unfinished date counts as 18, so nothing about a representative is asked before the age is
 * known.
 */
export const isMinor = ({ dob }: Pan2Form) => (ageOf(dob) ?? 18) < 18;

export const withSlashes = (day: string) => day.replace(/^(\d{4})-(\d\d)-(\d\d)$/, '$3/$2/$1');

/** Who signs follows from the age. */
export function changed(before: Pan2Form, changes: Partial<Pan2Form>): Pan2Form {
  const form = { ...before, ...changes };
  // The capacity is set only by a change that carries a whole date of birth. A capacity chosen by
  // hand in the last step therefore survives changes to other fields, until the date is set again.
  if (changes.dob === undefined || ageOf(form.dob) === undefined) return form;
  return { ...form, capacity: isMinor(form) ? '7' : '1' };
}

/**
 * The age is judged on the form's own date, because ageOf does not understand the slashed one.
 * `dob` comes last to replace the copied value: '1990-01-31' goes out as '31/01/1990'. Details of
 * a representative typed before the date was corrected to an adult's stay in the form but are not
 * sent.
 */
export const asSent = (form: Pan2Form): Record<string, string> => ({
  ...Object.fromEntries(Object.entries(form).filter(([field]) => isMinor(form) || !field.startsWith('ra_'))),
  dob: withSlashes(form.dob),
});

/**
 * `holds` is read as true or false, so a filled string can stand as a check by itself.
 */
type Check = readonly [holds: unknown, problem: string];

/**
 * Spaces at the ends do not count towards the length.
 */
const long = (text: string, least: number) => text.trim().length >= least;

/**
 * Only the lower limit is tested here. The upper one, 25, comes from the default `most` of the
 * Capitals field.
 */
const lines = (form: Pan2Form, whose: '' | 'ra_', prefix: string): Check => [
  ADDRESS_LINES.every((line) => long(form[`${whose}${line}`], 2)),
  `${prefix}: all four address lines are needed (2–25 characters each).`,
];

function applicant(form: Pan2Form): Check[] {
  // An unfinished date becomes -1, so the one range check below refuses it together with future
  // dates.
  const age = ageOf(form.dob) ?? -1;
  return [
    [form.title, 'Select the title (Shri / Smt / Kumari).'],
    [long(form.last_name, 2), 'Enter the last name (at least 2 letters).'],
    [age >= 0 && age <= 110, 'Enter a valid date of birth.'],
    [valid_aadhaar(form.aadhaar_number), 'This Aadhaar number is not valid. Please check all 12 digits.'],
    [long(form.aadhaar_name, 4), 'Enter the name exactly as on the Aadhaar card.'],
    [is_mobile(form.mobile), 'Enter a valid 10-digit mobile number.'],
    [/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(form.email.trim()), 'Enter a valid email address.'],
  ];
}

const parents = (form: Pan2Form): Check[] => [
  [long(form.father_last_name, 2), "Enter the father's last name."],
  [long(form.mother_last_name, 2), "Enter the mother's last name."],
];

/**
 * Aadhaar and PAN are optional and are tested only when filled. The PAN is put into capitals
 * first, because its field only displays them that way.
 */
const representative = (form: Pan2Form): Check[] => [
  [form.ra_title, 'Representative: select the title.'],
  [long(form.ra_last_name, 2), 'Representative: enter the last name.'],
  lines(form, 'ra_', 'Representative address'),
  [form.ra_state && form.ra_district, 'Representative: select state and district.'],
  [is_pin_code(form.ra_pincode), 'Representative: enter the 6-digit PIN code.'],
  [form.ra_identity_proof && form.ra_address_proof, 'Representative: select identity and address proof.'],
  [!form.ra_aadhaar || valid_aadhaar(form.ra_aadhaar), 'Representative Aadhaar is not valid.'],
  [!form.ra_pan || is_pan(form.ra_pan.toUpperCase()), 'Representative PAN is not valid.'],
];

/**
 * The representative's checks come last, so gaps in the applicant's own address are reported
 * first.
 */
const address = (form: Pan2Form): Check[] => [
  lines(form, '', 'Address'),
  [form.state, 'Select the state.'],
  [form.district, 'Select the district.'],
  [is_pin_code(form.pincode), 'Enter the 6-digit PIN code.'],
  ...(isMinor(form) ? representative(form) : []),
];

/**
 * The price check stands at the end, so it is reported only once the rest of this step is filled
 * in. A price that is not a number fails it too, since NaN is greater than nothing.
 */
const proofs = (form: Pan2Form, price: string): Check[] => [
  [
    form.identity_proof && form.address_proof && form.dob_proof,
    'Select the identity, address and date-of-birth proof.',
  ],
  [form.income_source, 'Select the source of income.'],
  [long(form.verifier_name, 4), "Enter the verifier's name (at least 4 letters)."],
  [long(form.verification_place, 4), 'Enter the verification place (at least 4 letters).'],
  [
    Number(price) > NO_PAN2_PRICE,
    'The price for this service is not set on your plan. Please contact support.',
  ],
];

/** The first thing that is wrong in a step; empty when it may be left. */
export const problemOf = (step: number, form: Pan2Form, price: string): string =>
  [applicant, parents, address, proofs][step]!(form, price).find(([holds]) => !holds)?.[1] ?? '';
