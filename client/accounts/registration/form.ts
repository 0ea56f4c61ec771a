/*
 * Holds the shape of the registration form, its blank start and the one table of rules that
 * decides whether a field is right. faultOf looks a field up there, so the check of a single step
 * and the last check before sending use the same rules and words.
 */
import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import { is_name, name_in } from '../../../contract/text.ts';

/** What the person tells about himself, by the names that the service knows. */
export interface Form {
  owner_name: string;
  shop_name: string;
  mobile_no: string;
  email_id: string;
  usertype: 'retailer' | 'distributor' | 'supdistributor';
  pan_no: string;
  uid_no: string;
  address: string;
  state: string;
  pin_code: string;
  /**
   * Has no rule below, so it may stay empty.
   */
  refer_id: string;
}

export const EMPTY_FORM: Form = {
  owner_name: '',
  shop_name: '',
  mobile_no: '',
  email_id: '',
  usertype: 'retailer',
  pan_no: '',
  uid_no: '',
  address: '',
  state: '',
  pin_code: '',
  refer_id: '',
};

/**
 * Counts after trimming: two spaces and a letter make a length of 1.
 */
const longEnough = (least: number) => (text: string) => text.trim().length >= least;
const isFullName = (text: string) => longEnough(3)(text) && is_name(name_in(text));
/**
 * Patterns given here must not have the g flag, with which test() remembers its position and can
 * answer differently for the same text.
 */
const looksLike = (pattern: RegExp) => (text: string) => pattern.test(text);

/**
 * `satisfies` checks the entries but keeps the exact keys, from which CheckedField is derived. A
 * rule added here is therefore also checked before an account is created.
 */
const RULES = {
  owner_name: [isFullName, 'Enter your full name, with letters only'],
  shop_name: [longEnough(2), 'Enter your shop / business name'],
  mobile_no: [is_mobile, 'Enter a valid 10-digit mobile number'],
  email_id: [looksLike(/^[^\s@]+@[^\s@]+\.[^\s@]+$/), 'Enter a valid email address'],
  pan_no: [is_pan, 'PAN looks like ABCDE1234F'],
  uid_no: [looksLike(/^[2-9]\d{11}$/), 'Enter a valid 12-digit Aadhaar number'],
  address: [longEnough(5), 'Enter your full address'],
  state: [longEnough(1), 'Select your state'],
  pin_code: [is_pin_code, 'Enter a 6-digit PIN code'],
} as const satisfies Partial<Record<keyof Form, readonly [(text: string) => boolean, string]>>;

export type CheckedField = keyof typeof RULES;

export const CHECKED_FIELDS = Object.keys(RULES) as CheckedField[];

/** What is wrong with a field, or nothing. */
export function faultOf(form: Form, field: CheckedField): string | undefined {
  const [isRight, message] = RULES[field];
  return isRight(form[field]) ? undefined : message;
}
