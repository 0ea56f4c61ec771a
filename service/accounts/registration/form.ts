import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import { each_rate, type MemberRates } from '../../../contract/team.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import type { Site } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';

/** What a person may register as: where the site keeps the starting prices, and the plan. */
export const LEVELS = {
  retailer: { prices: 'r', plan_name: 'Retailer' },
  distributor: { prices: 'd', plan_name: 'Distributor' },
  supdistributor: { prices: 'sd', plan_name: 'Super Distributor' },
} as const;

export type Level = keyof typeof LEVELS;

export const is_level = (usertype: string): usertype is Level => Object.hasOwn(LEVELS, usertype);

const SITE_RATES: MemberRates = { ...each_rate(String), p_coupon: 'pcoupon', e_coupon: 'ecoupon' };

/** The rates with which a site lets a new account of this level start. */
export const default_rates = (here: Site, level: Level): MemberRates<number> =>
  each_rate((key) => Number(here[`${LEVELS[level].prices}_${SITE_RATES[key]}`] ?? 0));

/** A person's own fields as they are stored, whoever has typed them. */
export const typed_person = () => ({
  owner_name: cut(param('owner_name').toUpperCase(), 150),
  shop_name: cut(param('shop_name'), 150),
  address: cut(param('address'), 1000),
  state: cut(param('state'), 60),
  mobile_no: param('mobile_no'),
  email_id: param('email_id').toLowerCase(),
  pan_no: param('pan_no').toUpperCase(),
  uid_no: param('uid_no'),
  pin_code: param('pin_code'),
});

export const REQUIRED = ['owner_name', 'shop_name', 'address', 'state'] as const;

export function require_filled<Field extends string>(form: Record<Field, string>, fields: readonly Field[]) {
  for (const field of fields)
    if (!form[field]) throw new ApiException(`Missing parameter: ${field}`, 'MISSING_PARAM');
}

const CHECKS = [
  ['mobile_no', is_mobile, 'Invalid Mobile Number'],
  ['email_id', is_email, 'Invalid Email'],
  ['pan_no', is_pan, 'Invalid PAN Number'],
  ['uid_no', (text: string) => /^\d{12}$/.test(text), 'Invalid Aadhaar Number'],
  ['pin_code', is_pin_code, 'Invalid PIN Code'],
] as const;

/** Words for the first number or address that cannot be right. */
export const first_mistake = (person: ReturnType<typeof typed_person>): string | undefined =>
  CHECKS.find(([field, right]) => !right(person[field]))?.[2];

/** The first field that is missing or wrong is told. */
export function read_person() {
  const person = typed_person();
  require_filled(person, REQUIRED);
  const mistake = first_mistake(person);
  if (mistake) throw bad_input(mistake);
  return person;
}

/** The form of somebody who registers himself. */
export function read_form() {
  const person = read_person();
  const usertype = param('usertype', 'retailer').toLowerCase();
  if (!is_level(usertype)) throw bad_input('Invalid user type');
  return { ...person, usertype };
}
