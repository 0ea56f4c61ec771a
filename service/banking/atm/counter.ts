// The app's side of the UPI ATM: what it asks for, and its history.

import { ATM_STEP } from '../../../contract/banking.ts';
import { maybe_paise, paise } from '../../../contract/money.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { begin_report } from '../../database/reports.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { p2n_settings } from '../../wallet/pay2new/settings.ts';
import { own_rows } from '../history.ts';
import { profile_text, profile_words } from '../profile.ts';
import type { Activation } from './activation.ts';
import { form_error, is_city, p2n_coord, p2n_dob, p2n_missing_profile } from './applicant.ts';
import { refresh_latest, told_remark } from './outcome.ts';
import type { Withdrawal } from './withdrawals.ts';

export const asked_position = () => ({
  latitude: p2n_coord(param('latitude'), 90),
  longitude: p2n_coord(param('longitude'), 180),
});

export function asked_activation(shop: Account): Activation {
  // The profile comes first, since nothing typed into this form can fill its gaps. The code
  // `PROFILE` sets this case apart from the `FORM` errors below.
  const missing = p2n_missing_profile(shop);
  if (missing.length > 0) throw new ApiException(profile_words(missing), 'PROFILE');
  if (param('terms_agree') !== 'Y') throw form_error('Please accept the consent to continue.');
  const position = asked_position();
  // A date from the form wins over that of the profile, which is used only when none was sent.
  // Either must pass the same age limits.
  const dob = p2n_dob(param('dob') || profile_text(shop, 'dob'));
  if (!dob) throw form_error('Enter your date of birth exactly as on your PAN card.');
  // Runs of white space become one space before the check, as `is_city` takes spaces but no tabs
  // or line breaks: "Navi   Mumbai" becomes "Navi Mumbai".
  const city = param('city').replace(/\s+/g, ' ');
  if (!is_city(city)) throw form_error('Enter your city or town (letters only).');
  return { ...position, dob, city };
}

export function asked_withdrawal() {
  const { min, max } = p2n_settings();
  const [amount, customer_mobile] = [maybe_paise(param('amount')), param('customer_mobile')];
  // All four values are compared in paise. With a minimum of Rs.100, an amount of 99.50 is 9950
  // against 10000 and is refused. Text that is no amount gives null and ends in the same message.
  if (amount === null || amount < paise(min) || amount > paise(max) || amount % paise(ATM_STEP) !== 0)
    throw form_error(`Amount must be in multiples of Rs.${ATM_STEP}, from Rs.${min} to Rs.${max}.`);
  if (!is_mobile(customer_mobile)) throw form_error('Enter the 10-digit mobile number of the customer.');
  return { amount, customer_mobile, ...asked_position() };
}

export async function withdrawal_history(shop: Account) {
  begin_report();
  // This is awaited before the rows are read, so that whatever it updates already shows in the
  // history.
  await refresh_latest(shop.id);
  const rows = await own_rows<Pick<Withdrawal, 'remark'>>(
    shop,
    'id, request_id, p2n_order_id, amount, customer_mobile, commission, status, remark, created_at FROM p2n_withdrawals',
    'created_at',
    ['request_id', 'p2n_order_id', 'customer_mobile'],
  );
  // Only the remark is reworded for the shop, the other columns go out as they were read.
  return rows.map((row) => ({ ...row, remark: told_remark(row.remark) }));
}
