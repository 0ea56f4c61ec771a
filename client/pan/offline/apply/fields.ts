// Every field of the paper form: what it is called, what can be typed into it, and when it is filled.

import { digits_of } from '../../../../contract/digits.ts';
import { is_mobile, is_pan, is_pin_code } from '../../../../contract/numbers.ts';
import { yearsAgo } from '../../../kit/dates.ts';
import { typedMobile } from '../../../kit/mobile-number.ts';
import { typedPan } from '../words.ts';

/**
 * One flat set of names for the whole form, which is why guardian and parent fields carry
 * prefixes: a name used in two groups would share one value.
 */
export type Form = Record<string, string>;
export type List = 'gender' | 'states' | 'identity' | 'address' | 'dob' | 'income' | 'capacity';

/**
 * A field without needs is never listed as missing and does not count towards readiness.
 */
export interface Field {
  label: string;
  /** Makes of what was typed what the field may hold. */
  typed?: (text: string, before: string) => string;
  keys?: 'numeric' | 'email';
  example?: string;
  list?: List;
  /** Of a required field: how it is named while it is missing, and when it no longer is. */
  needs?: readonly [missing: string, filled: (value: string) => boolean];
}

/**
 * Cuts after upper-casing because that can lengthen a text ('ß' becomes 'SS'). For example,
 * upper(5) turns 'wbg146' into 'WBG14'.
 */
const upper = (most: number) => ({ typed: (text: string) => text.toUpperCase().slice(0, most) });
/**
 * The const assertion keeps 'numeric' a literal type, so that the result can be spread into a
 * Field.
 */
const digits = (most: number) =>
  ({ typed: (text: string) => digits_of(text, most), keys: 'numeric' }) as const;
/**
 * Outer spaces do not count: least(2) refuses 'A ' because one character is left.
 */
const least = (length: number) => (value: string) => value.trim().length >= length;
/**
 * Patterns given here must not have the g flag, with which test would carry its position over to
 * the next call.
 */
const like = (pattern: RegExp) => (value: string) => pattern.test(value.trim());

const optional = (label: string, most: number): Field => ({ label: `${label} (optional)`, ...upper(most) });
/**
 * The most limits typing and the length is the least that counts as filled. Pass missing where the
 * label alone would be unclear in the list, as with the two District fields.
 */
const text = (label: string, most: number, length: number, missing = label): Field => ({
  label,
  ...upper(most),
  needs: [missing, least(length)],
});
/**
 * Any non-blank value counts as chosen; it is not compared with the list.
 */
const choice = (label: string, list: List, missing = label): Field => ({
  label,
  list,
  needs: [missing, least(1)],
});
const pinCode = (missing: string): Field => ({
  label: 'PIN code',
  ...digits(6),
  needs: [missing, is_pin_code],
});
/**
 * The example also sets the rule: '146' contains a digit, so the part takes digits only, while
 * 'WBG' makes it take capital letters only. Changing an example can therefore change what is
 * accepted.
 */
const aoPart = (label: string, example: string): Field => {
  const numeric = /\d/.test(example);
  return {
    label,
    example,
    ...(numeric ? digits(5) : upper(5)),
    needs: [`AO code: ${label}`, like(numeric ? /^\d+$/ : /^[A-Z]+$/)],
  };
};

/**
 * The position gives the field its number, so reordering these would put the descriptions on other
 * stored fields.
 */
const LINES = [
  'Flat / Door / Building',
  'Road / Street / Block / Sector',
  'Post Office',
  'Area / Locality / Town / City',
];
/**
 * For 'ra_' and 'Guardian address' the first entry is ra_address1, labelled 'Guardian address 1:
 * Flat / Door / Building'. Each line is required, with 2 to 25 characters.
 */
const lines = (prefix: string, called: string): Record<string, Field> =>
  Object.fromEntries(
    LINES.map((line, at) => [`${prefix}address${at + 1}`, text(`${called} ${at + 1}: ${line}`, 25, 2)]),
  );

/**
 * Only the last name is required, and one character is enough for it.
 */
const person = (prefix: string, called: string): Record<string, Field> => ({
  [`${prefix}_first_name`]: optional(`${called} first name`, 100),
  [`${prefix}_middle_name`]: optional(`${called} middle name`, 100),
  [`${prefix}_last_name`]: text(`${called} last name`, 100, 1),
});

/** In the order in which missing ones are listed. */
export const GROUPS = {
  applicant: {
    first_name: optional('First name', 50),
    middle_name: optional('Middle name', 50),
    last_name: text('Last name', 50, 1),
    dob: { label: 'Date of birth', needs: ['Date of birth', least(1)] },
    gender: choice('Gender', 'gender'),
    aadhaar_number: {
      label: 'Aadhaar number',
      ...digits(12),
      needs: ['Aadhaar number (12 digits)', least(12)],
    },
    aadhaar_name: text('Name exactly as on Aadhaar', 100, 2),
    mobile: {
      label: 'Mobile',
      typed: typedMobile,
      keys: 'numeric',
      needs: ['Mobile (10 digits)', is_mobile],
    },
    email: {
      label: 'Email',
      // Cuts the length but leaves the case alone, unlike the name fields.
      typed: (typed) => typed.slice(0, 100),
      keys: 'email',
      needs: ['Email', like(/^\S+@\S+\.\S+$/)],
    },
  },
  father: person('father', 'Father'),
  mother: person('mother', 'Mother'),
  address: {
    ...lines('', 'Address line'),
    district: text('District', 25, 2),
    pincode: pinCode('PIN code (6 digits)'),
    state: choice('State', 'states'),
  },
  ao: {
    area_code: aoPart('Area code', 'WBG'),
    ao_type: aoPart('AO type', 'W'),
    range_code: aoPart('Range code', '146'),
    ao_no: aoPart('AO number', '1'),
  },
  proofs: {
    identity_proof: choice('Proof of identity', 'identity'),
    address_proof: choice('Proof of address', 'address'),
    dob_proof: choice('Proof of date of birth', 'dob'),
    income_source: choice('Source of income', 'income'),
    capacity: choice('Capacity (set by the date of birth)', 'capacity', 'Capacity'),
  },
  declaration: {
    verifier_name: text('Declaration by (name)', 100, 2),
    verification_place: text('Place', 100, 2, 'Declaration place'),
  },
  existing: {
    pan_number: {
      label: 'Existing PAN',
      typed: typedPan,
      example: 'ABCPD1234E',
      needs: ['Existing PAN', is_pan],
    },
  },
  guardian: person('ra', 'Guardian'),
  guardianAddress: {
    ...lines('ra_', 'Guardian address'),
    ra_district: text('District', 25, 2, 'Guardian district'),
    ra_pincode: pinCode('Guardian PIN code (6 digits)'),
    ra_state: choice('State', 'states', 'Guardian state'),
  },
  guardianPapers: {
    ra_aadhaar: { label: 'Guardian Aadhaar (optional)', ...digits(12) },
    ra_pan: { label: 'Guardian PAN (optional)', typed: typedPan },
    ra_identity_proof: choice('Guardian identity proof', 'identity'),
    ra_address_proof: choice('Guardian address proof', 'address'),
  },
} satisfies Record<string, Record<string, Field>>;

export type Group = keyof typeof GROUPS;

export const fieldsOf = (group: Group): [name: string, field: Field][] => Object.entries(GROUPS[group]);

/**
 * The blanks must come first, because capacity is also in a group and would otherwise lose 'Self'.
 * Restoring a draft walks over these names, so a field that is absent here is dropped.
 */
export const EMPTY_FORM: Form = {
  ...Object.fromEntries(
    Object.values(GROUPS).flatMap((fields) => Object.keys(fields).map((name) => [name, ''])),
  ),
  mode: 'Physical PAN Card',
  single_parent: 'N',
  single_parent_select: 'Father',
  capacity: 'Self',
};

export function isMinor({ dob = '' }: Form): boolean {
  // Compares as text, which follows date order when both sides have the year first, the shape
  // draftOfHeld gives to dob. An empty date is not a minor, nor is someone born exactly on the day
  // yearsAgo gives.
  return dob > yearsAgo(18);
}

export const capacityOf = (form: Form) => (isMinor(form) ? 'Representative Assessee' : 'Self');

/** Whether the form asks for this group. */
export function asksFor(group: Group, form: Form, correction: boolean): boolean {
  // Both parents are asked for unless single_parent is 'Y'. Then 'Mother' in lower case matches
  // only the group 'mother', so the stored choices must equal the group names apart from case.
  if (group === 'father' || group === 'mother')
    return form.single_parent !== 'Y' || form.single_parent_select?.toLowerCase() === group;
  if (group === 'existing') return correction;
  // The prefix covers the three guardian groups together; a new group whose name starts this way
  // would also be asked for minors only.
  return !group.startsWith('guardian') || isMinor(form);
}

/** The form as it is sent: what was typed into a group that is out of sight now stays behind. */
export function visibleForm(form: Form, correction: boolean): Form {
  const hidden = (Object.keys(GROUPS) as Group[]).filter((group) => !asksFor(group, form, correction));
  // Hidden names stay in the result with empty values, and the given form is not altered, so the
  // typed text is still there if the group comes back.
  return { ...form, ...Object.fromEntries(hidden.flatMap(fieldsOf).map(([name]) => [name, ''])) };
}
