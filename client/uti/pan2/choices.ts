// The codes are the provider's.

const offered = (...pairs: [value: string, label: string][]) =>
  pairs.map(([value, label]) => ({ value, label }));

/**
 * One label serves three lists, but its code differs: '16' as proof of identity, '21' as proof of
 * address or birth. A code therefore has a meaning only within its own list.
 */
const AADHAAR = 'AADHAAR Card issued by UIDAI';

export const TITLES = offered(['1', 'SHRI'], ['2', 'SMT'], ['3', 'KUMARI']);

/**
 * The order counts. ProofsStep cuts off the first entry for a minor, so '7' has to stay second,
 * and `changed` in form.ts sets these same two codes.
 */
export const CAPACITIES = offered(['1', 'Himself / Herself'], ['7', 'Representative assessee']);

export const IDENTITY_PROOFS = offered(
  ['16', AADHAAR],
  ['15', 'Arms License'],
  ['19', 'Central Govt Health Scheme / Ex-serviceman Card'],
  ['3', 'Driving License'],
  ['4', 'Passport'],
  ['18', 'Pensioner Card with photograph'],
  ['17', 'Photo ID card issued by Central/State Govt'],
  ['5', 'Ration Card with photograph'],
  ['1', 'Voters ID card'],
);

/**
 * Codes cannot be carried over from the other lists: a passport is '5' here, '4' as proof of
 * identity and '6' as proof of birth, where '5' is a driving license.
 */
export const ADDRESS_PROOFS = offered(
  ['21', AADHAAR],
  ['22', 'Allotment letter of accommodation'],
  ['3', 'Bank account statement (<3 months)'],
  ['17', 'Consumer gas connection card'],
  ['1', 'Electricity bill (<3 months)'],
  ['2', 'Landline / broadband bill'],
  ['9', 'Credit card statement'],
  ['19', 'Domicile certificate'],
  ['6', 'Driving License'],
  ['5', 'Passport'],
  ['11', 'Voters ID card'],
  ['16', 'Water bill (<3 months)'],
  ['18', 'Post office passbook'],
  ['23', 'Property registration document'],
  ['26', 'Employer certificate (original)'],
);

export const BIRTH_PROOFS = offered(
  ['21', AADHAAR],
  ['2', 'Birth Certificate'],
  ['14', 'Matriculation certificate / mark sheet'],
  ['5', 'Driving License'],
  ['6', 'Passport'],
  ['3', 'Voters ID card'],
  ['11', 'Marriage Certificate'],
  ['10', 'Pension payment order'],
  ['22', 'Photo ID card issued by Govt'],
);

export const INCOMES = offered(
  ['1', 'Salary'],
  ['2', 'Capital Gains'],
  ['3', 'Business / Profession'],
  ['4', 'House Property'],
  ['5', 'Other source'],
  ['6', 'No Income'],
);
