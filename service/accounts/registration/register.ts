import { randomBytes } from 'node:crypto';
import { REFUSALS } from '../../../contract/refusals.ts';
import { is_duplicate } from '../../database/connection.ts';
import { insertion } from '../../database/insertion.ts';
import { with_lock } from '../../database/locks.ts';
import { exists, insert, type Row } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { ApiException, after_response, out } from '../../frame/answer.ts';
import { long_time } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_int } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { hash_password, initial_pin, stored_pin } from '../../frame/passwords.ts';
import { client_ip } from '../../frame/request.ts';
import { type Site, server_host, site } from '../../frame/site.ts';
import { send_template } from '../../messaging/templates.ts';
import { generate_username } from '../user-names.ts';
import { LEVELS, type Level, read_form } from './form.ts';
import { day_key, refuse_programs, reg_otp_check } from './mobile-check.ts';
import { pin_location } from './places.ts';

type Form = ReturnType<typeof read_form>;

/** The prices that the new account starts with. A site that sells below cost takes nobody in. */
function starting_prices(here: Site, usertype: Level) {
  const price = (name: string) => here[`${LEVELS[usertype].prices}_${name}`] ?? 0;
  const lowest = { pcoupon: 94, ecoupon: 65, p_nsdl: 97 };
  if (Object.entries(lowest).some(([name, least]) => Number(price(name)) < least))
    throw new ApiException('Registration is currently closed.', 'CLOSED');
  return {
    p_coupon: price('pcoupon'),
    e_coupon: price('ecoupon'),
    p_nsdl: price('p_nsdl'),
    p_uti: price('p_uti'),
    find_pan: price('find_pan'),
  };
}

const same_person = () => new ApiException('Mobile Number OR Email Already Exist!', 'DUPLICATE');

async function refuse_known({ mobile_no, email_id, pan_no, uid_no }: Form): Promise<void> {
  if (await exists('loginusers WHERE mobile_no = ? OR email_id = ?', [mobile_no, email_id]))
    throw same_person();
  if (await exists('loginusers WHERE pan_no = ? OR uid_no = ?', [pan_no, uid_no]))
    throw new ApiException(REFUSALS.known_papers, 'DUPLICATE');
}

/** The site's owner is the parent of everybody who comes by himself; a referrer is only remembered. */
async function origin(here: Site) {
  const owner = await account_by_id(here.users);
  const referrer = param_int('refer_id') > 0 ? await account_by_id(param_int('refer_id')) : undefined;
  return { createby: owner?.username ?? '', refer_id: referrer?.id ?? owner?.id ?? 0 };
}

const busy = () => {
  throw new ApiException('Registration is busy. Please try again in a minute.', 'BUSY');
};

/** Somebody else may have been registered with the same papers or contacts while this form was checked. */
const add_account = (form: Form, row: Row): Promise<unknown> =>
  with_lock(
    'kavro_register',
    10,
    async () => {
      await refuse_known(form);
      return insert(...insertion('loginusers', row)).catch((error) => {
        throw is_duplicate(error) ? same_person() : error;
      });
    },
    busy,
  );

export const registration: Actions = {
  async register() {
    await throttle(`register:${client_ip()}`, 5, 3600);
    await throttle(`register-day:${day_key()}`, 400, 86_400);
    refuse_programs('Registration could not be completed.');
    const here = await site();
    const form = read_form();
    const prices = starting_prices(here, form.usertype);
    await refuse_known(form);
    const place = await pin_location(form.pin_code, {
      state: form.state,
      district_name: param('district_name'),
      taluka_name: param('taluka_name'),
    });
    await reg_otp_check(form.mobile_no, { consume: true });

    const username = await generate_username(form.usertype);
    const password = randomBytes(6).toString('hex').slice(0, 10);
    const pin = initial_pin();
    await add_account(form, {
      ...form,
      ...prices,
      ...place,
      ...(await origin(here)),
      username,
      password: await hash_password(password),
      t_pin: await stored_pin(username, pin),
      login_key: randomBytes(16).toString('hex'),
      plan_name: LEVELS[form.usertype].plan_name,
      web_url: server_host(),
      date_time: long_time(),
      status: 'paywait',
    });
    const { owner_name, mobile_no, email_id } = form;
    const letter = { NAME: owner_name, USER_ID: username, PASSWORD: password, PIN: pin, EMAIL: email_id };
    after_response(() => send_template('REGISTER', mobile_no, letter));
    return out(
      true,
      'Account Created. Your ID and password have been sent to your mobile. Sign in and look around; activate when you want to start paying for services.',
      { username, status: 'paywait' },
    );
  },
};
