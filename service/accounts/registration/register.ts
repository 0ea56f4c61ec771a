/*
 * Opens an account for a person who registers himself. The cheap refusals come first: the form,
 * the site's prices and members who are known already. Only then is the PIN code looked up and the
 * one-time code used up. The results of these steps are merged into one record, which is stored
 * and then serves for the message with the sign-in details. Every refusal is thrown, so no later
 * step runs after it.
 */
import { REFUSALS } from '../../../contract/refusals.ts';
import { LOWEST_PRICES } from '../../../contract/sites.ts';
import { account_by_id } from '../../frame/account.ts';
import { ApiException, out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_int } from '../../frame/input.ts';
import { type Site, site } from '../../frame/site.ts';
import { count } from '../../frame/tries.ts';
import { add_account, refuse_known, send_sign_in_details, type Taken } from '../new-account.ts';
import { default_rates, LEVELS, type Level, read_form } from './form.ts';
import { refuse_programs, reg_otp_check } from './mobile-check.ts';
import { pin_location } from './places.ts';

/** The prices that the new account starts with. A site that sells below cost takes nobody in. */
function starting_prices(here: Site, usertype: Level) {
  // A price that the site has not set is read as 0, and so closes the registration wherever the
  // lowest price is above 0.
  const rates = default_rates(here, usertype);
  const { pcoupon, ecoupon, p_nsdl } = LOWEST_PRICES;
  // A price equal to the lowest one still passes. These three are the only rates compared.
  if (rates.p_coupon < pcoupon || rates.e_coupon < ecoupon || rates.p_nsdl < p_nsdl)
    throw new ApiException('Registration is currently closed.', 'CLOSED');
  return rates;
}

/**
 * Handed to both `refuse_known` and `add_account`, so a duplicate reads the same whether it is
 * found beforehand or while the account is being added.
 */
const taken: Taken = (column) =>
  new ApiException(
    ['pan_no', 'uid_no'].includes(column) ? REFUSALS.known_papers : 'Mobile Number OR Email Already Exist!',
    'DUPLICATE',
  );

/** The site's owner is the parent of everybody who comes by himself; a referrer is only remembered. */
async function origin(here: Site) {
  const owner = await account_by_id(here.users);
  // An unknown `refer_id` is no error: the owner's id takes its place, or 0 when there is no owner
  // either.
  const referrer = param_int('refer_id') > 0 ? await account_by_id(param_int('refer_id')) : undefined;
  return { createby: owner?.username ?? '', refer_id: referrer?.id ?? owner?.id ?? 0 };
}

export const registration: Actions = {
  async register() {
    refuse_programs('Registration could not be completed.');
    const here = await site();
    const form = read_form();
    const prices = starting_prices(here, form.usertype);
    // Stands before the code check, so somebody refused as a duplicate has not lost his code.
    await refuse_known(form, taken);
    const place = await pin_location(form.pin_code, {
      state: form.state,
      district_name: param('district_name'),
      taluka_name: param('taluka_name'),
    });
    // Deletes the code. Of two requests with the same one, only the request whose delete finds the
    // row goes on.
    await reg_otp_check(form.mobile_no, { consume: true });
    // Only who holds a number counts: one caller alone could close the registration for everybody.
    await count('register-day', today());

    const { plan_name } = LEVELS[form.usertype];
    // Later parts win where names are equal, so nothing typed in the form can replace the prices,
    // the parent or the status.
    const person = { ...form, ...prices, ...place, ...(await origin(here)), plan_name, status: 'paywait' };
    const account = await add_account(person, taken);
    send_sign_in_details(person, account);
    return out(
      true,
      'Account Created. Your ID and password have been sent to your mobile. Sign in and look around; activate when you want to start paying for services.',
      { username: account.username, status: 'paywait' },
    );
  },
};
