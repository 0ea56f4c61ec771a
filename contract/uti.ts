// What the screens of UTI and insurance and their service tell each other.

type Texts<Key extends string> = Record<Key, string>;

/** A card by post, or an e-PAN. */
export type CardType = 'P' | 'E';

/** In rupees. A PAN 2.0 price that is not above it counts as not set. */
export const NO_PAN2_PRICE = 65;

export const ADDRESS_LINES = ['address1', 'address2', 'address3', 'address4'] as const;
export const AO_FIELDS = ['area_code', 'ao_type', 'range_code', 'ao_no'] as const;

// biome-ignore format: one part of the form a line
export const APPLICANT_FIELDS = [
  'app_category', 'app_mode', 'title', 'last_name', 'first_name', 'middle_name', 'dob', 'gender',
  'aadhaar_number', 'aadhaar_name', 'mobile', 'email',
  'father_last_name', 'mother_last_name', 'father_first_name', 'father_middle_name', 'mother_first_name', 'mother_middle_name',
  ...ADDRESS_LINES, 'state', 'district', 'pincode', ...AO_FIELDS,
  'identity_proof', 'address_proof', 'dob_proof', 'income_source', 'capacity', 'verifier_name', 'verification_place',
] as const;

export const PLACE_FIELDS = [...ADDRESS_LINES, 'state', 'district', 'pincode'] as const;

/** Of the parent or guardian who signs for a minor. */
// biome-ignore format: one part of the form a line
export const REPRESENTATIVE_FIELDS = [
  'ra_title', 'ra_last_name', 'ra_first_name', 'ra_middle_name',
  ...PLACE_FIELDS.map((field) => `ra_${field}` as const),
  'ra_identity_proof', 'ra_address_proof', 'ra_aadhaar', 'ra_pan',
] as const;

export type Pan2Field = (typeof APPLICANT_FIELDS | typeof REPRESENTATIVE_FIELDS)[number];
export type Pan2Form = Texts<Pan2Field>;

export const applicant_name = ({ first_name, middle_name, last_name }: Pan2Form): string =>
  [first_name, middle_name, last_name]
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ')
    .toUpperCase();

export type Pan2Status = Record<'service_on' | 'active', boolean> &
  Texts<'activation_fee' | 'paper_pan_rate' | 'epan_rate'>;

/** Without an answer of the provider only `id`, `order_id` and `state` are told. */
export type Pan2Submitted = { id: number } & Texts<'order_id' | 'state'> &
  Partial<Texts<'provider_order_id' | 'txn_id' | 'ref_id' | 'dob' | 'amount'>>;

export type Pan2Tracked = { objection: boolean } & Texts<
  'application_no' | 'applicant_name' | 'application_status' | 'objection_reason'
>;

export type Pan2Receipt = Texts<'txn_id' | 'ref_id'> &
  Record<'pan_from_pdf' | 'pan_receipt_html', string | null>;

type Agent = { active: boolean; missing_profile: string[] };
export type UtiAgentStatus = Agent & Texts<'agent_id' | 'rate' | 'rate_e'>;
export type InsuranceStatus = Agent & Texts<'activation_fee'>;

/** What an agent may see of a policy. The insurer's record also holds commissions and channel codes. */
// biome-ignore format: a list of words
export const POLICY_FIELDS = [
  'customerName', 'insurer', 'policyNumber', 'policyType', 'caseType', 'vehicleType', 'vehicleName', 'regNo',
  'policyStartDate', 'policyEndDate', 'netPremium', 'tax', 'totalPrem', 'modeOfPayment', 'paymentDate',
] as const;

export type Policy = Partial<Texts<(typeof POLICY_FIELDS)[number]>>;

export const TOKENS_AT_ONCE = { least: 2, most: 5000 };

export type PsaLogin = Texts<'login_id' | 'password' | 'registration_code' | 'login_url' | 'status'>;

export type PsaStatus = PsaLogin &
  Texts<'psa_id' | 'activation_fee' | 'email'> & { onboarded: boolean; missing_profile: string[] };

/** The kinds of order that the office's desk decides, by their key in addresses and requests. */
export const ORDER_SERVICES = {
  nsdl: { label: 'NSDL PAN', number: 'Mobile', ref: 'Ack no.' },
  uti: { label: 'UTI PAN', number: 'Provider order', ref: 'Application no.' },
  find: { label: 'Find PAN', number: 'Aadhaar', ref: 'PAN' },
  token: { label: 'UTI tokens', number: 'VLE ID', ref: 'Provider ref' },
};

export type OrderService = keyof typeof ORDER_SERVICES;

export type ServiceOrder = {
  id: number;
  qty?: number;
  kind?: CardType;
  remark?: string;
  /** In the list of what waits: 1 when only the office can end it. */
  by_hand?: number;
} & Texts<
  'date_time' | 'username' | 'owner_name' | 'order_id' | 'name' | 'number' | 'amount' | 'ref' | 'status'
>;

type Group = 'success' | 'pending' | 'failed' | 'other';
export type ServiceTotals = Texts<Group> & Record<'orders' | `${Group}_n`, number>;

export type WaitingPsa = {
  id: number;
  /** A partner's program asked for it, and his wallet holds the fee. */
  of_partner: 0 | 1;
} & Texts<'name' | 'username' | 'mobile_no' | 'vle_id' | 'state'>;

/** All but tokens are asked for on behalf of a customer. */
export type ApplicationService = Exclude<OrderService, 'token'>;

export type WaitingOrders = Record<ApplicationService, ServiceOrder[]> & {
  tokens: Array<ServiceOrder & Texts<'vle_id' | 'ref_id'>>;
  psa: WaitingPsa[];
};
