/*
 * Describes the form's fields for the review sheet: their sections and labels, and the choices of
 * those that are picked from a list. The order of SECTIONS is the order on screen, and its keys
 * must match the names in the form, since the sheet looks values up by them. choicesFor decides
 * between a list and a typed field by whether it returns anything.
 */
import { CARD_TYPES, GENDERS, type Review } from '../../../../contract/pan-offline.ts';
import { stateOptions } from '../words.ts';

/**
 * names('ra', 'Guardian') gives ra_first_name: 'Guardian first name', and likewise for middle and
 * last.
 */
const names = (prefix: string, called: string) =>
  Object.fromEntries(
    ['first', 'middle', 'last'].map((part) => [`${prefix}_${part}_name`, `${called} ${part} name`]),
  );
/**
 * No underscore is added here, so the prefix has to bring its own: '' gives address1 and 'ra_'
 * gives ra_address1.
 */
const lines = (prefix: string, called: string) =>
  Object.fromEntries([1, 2, 3, 4].map((line) => [`${prefix}address${line}`, `${called} ${line}`]));

/**
 * The sheet compares section titles with this constant to hide the guardian part, so both must use
 * it.
 */
export const GUARDIAN = 'Guardian (minor)';

/** The office's labels of the form's fields, by section. */
export const SECTIONS: Record<string, Record<string, string>> = {
  Applicant: {
    pan_number: 'Existing PAN',
    mode: 'Card type',
    first_name: 'First name',
    middle_name: 'Middle name',
    last_name: 'Last name',
    dob: 'Date of birth (dd/mm/yyyy)',
    gender: 'Gender',
    aadhaar_number: 'Aadhaar number',
    aadhaar_name: 'Name as on Aadhaar',
    mobile: 'Mobile',
    email: 'Email',
  },
  Parents: {
    single_parent: 'Single parent (Y / N)',
    single_parent_select: 'Single parent is',
    ...names('father', 'Father'),
    ...names('mother', 'Mother'),
  },
  Address: { ...lines('', 'Address line'), district: 'District', state: 'State', pincode: 'PIN code' },
  'AO code': { area_code: 'Area code', ao_type: 'AO type', range_code: 'Range code', ao_no: 'AO number' },
  'Proofs & declaration': {
    identity_proof: 'Identity proof',
    address_proof: 'Address proof',
    dob_proof: 'Date of birth proof',
    income_source: 'Source of income',
    capacity: 'Capacity',
    verifier_name: 'Verifier name',
    verification_place: 'Place',
  },
  [GUARDIAN]: {
    ...names('ra', 'Guardian'),
    ...lines('ra_', 'Guardian address'),
    ra_district: 'Guardian district',
    ra_state: 'Guardian state',
    ra_pincode: 'Guardian PIN code',
    ra_aadhaar: 'Guardian Aadhaar',
    ra_pan: 'Guardian PAN',
    ra_identity_proof: 'Guardian identity proof',
    ra_address_proof: 'Guardian address proof',
  },
};

/** What can be chosen for a field; empty where it is typed. A stored value that its list lacks comes first. */
export function choicesFor(name: string, { form, states, income, capacity, proofs }: Review) {
  const lists: Record<string, readonly string[]> = {
    mode: CARD_TYPES,
    gender: GENDERS,
    single_parent: ['N', 'Y'],
    single_parent_select: ['', 'Father', 'Mother'],
    income_source: income,
    capacity,
    identity_proof: proofs.identity,
    address_proof: proofs.address,
    dob_proof: proofs.dob,
  };
  // Guardian fields share the applicant's lists: ra_identity_proof is looked up as identity_proof.
  // The stored value below is still read under the full name.
  const field = name.replace(/^ra_/, '');
  const option = (value: string) => ({ value, label: value || '—' });
  const choices = field === 'state' ? stateOptions(states) : (lists[field] ?? []).map(option);
  const stored = form[name] ?? '';
  // Without the extra entry, a select could not show a stored value that its list lacks. If "X" is
  // stored and the list is A and B, the result is X, A, B; an empty stored value becomes a leading
  // dash. A field without a list stays empty and is typed.
  return choices.length === 0 || choices.some(({ value }) => value === stored)
    ? choices
    : [option(stored), ...choices];
}
