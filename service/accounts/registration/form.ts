import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';

/** What a person may register as: where the site keeps the starting prices, and the plan. */
export const LEVELS = {
  retailer: { prices: 'r', plan_name: 'Retailer' },
  distributor: { prices: 'd', plan_name: 'Distributor' },
  supdistributor: { prices: 'sd', plan_name: 'Super Distributor' },
} as const;

export type Level = keyof typeof LEVELS;

const REQUIRED = ['owner_name', 'shop_name', 'address', 'state'] as const;

const CHECKS = [
  ['mobile_no', is_mobile, 'Invalid Mobile Number'],
  ['email_id', is_email, 'Invalid Email'],
  ['pan_no', is_pan, 'Invalid PAN Number'],
  ['uid_no', (text: string) => /^\d{12}$/.test(text), 'Invalid Aadhaar Number'],
  ['pin_code', is_pin_code, 'Invalid PIN Code'],
  ['usertype', (text: string) => Object.hasOwn(LEVELS, text), 'Invalid user type'],
] as const;

/** The person's own fields as they are stored. The first one that is missing or wrong is told. */
export function read_form() {
  const form = {
    owner_name: cut(param('owner_name').toUpperCase(), 150),
    shop_name: cut(param('shop_name'), 150),
    address: cut(param('address'), 1000),
    state: cut(param('state'), 60),
    mobile_no: param('mobile_no'),
    email_id: param('email_id').toLowerCase(),
    pan_no: param('pan_no').toUpperCase(),
    uid_no: param('uid_no'),
    pin_code: param('pin_code'),
    usertype: param('usertype', 'retailer').toLowerCase() as Level,
  };
  for (const field of REQUIRED)
    if (!form[field]) throw new ApiException(`Missing parameter: ${field}`, 'MISSING_PARAM');
  for (const [field, right, words] of CHECKS) if (!right(form[field])) throw bad_input(words);
  return form;
}
