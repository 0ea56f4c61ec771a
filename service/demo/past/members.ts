// Those who came later. What waits for the office is theirs, so that the demo's own accounts stay ready for use.

import { KYC_PICTURES } from '../../../contract/kyc.ts';
import { aadhaar_ending } from '../../../simulators/kyc.ts';
import { pan_of } from '../../../simulators/pan-numbers.ts';
import { add_account, send_sign_in_details } from '../../accounts/new-account.ts';
import { execute, fetch_one } from '../../database/sql.ts';
import { bad_input } from '../../frame/errors.ts';
import { as_request } from '../../frame/request.ts';
import { picture_of } from './customers.ts';
import { IN_PUNE } from './sales.ts';
import type { Errand } from './town.ts';

/** A PSA agent whose mobile ends in 98 waits for UTI, and the office sees it. */
// biome-ignore format: a table
const NEWCOMERS = {
  imran: { owner_name: 'IMRAN SAYYED', shop_name: 'Sayyed Telecom', mobile_no: '9820010198', gender: 'Male', status: 'paywait', kyc_status: 'Completed' },
  deepa: { owner_name: 'DEEPA SALUNKHE', shop_name: 'Deepa Net Cafe', mobile_no: '9820010012', gender: 'Female', status: 'approved', kyc_status: 'Pending' },
  suresh: { owner_name: 'SURESH WAGH', shop_name: 'Wagh Kirana', mobile_no: '9820010013', gender: 'Male', status: 'pending', kyc_status: 'Pending' },
  neha: { owner_name: 'NEHA KADAM', shop_name: 'Kadam Stationers', mobile_no: '9820010014', gender: 'Female', status: 'paywait', kyc_status: 'Pending' },
};

/**
 * Taken from the table's keys, so that a misspelt newcomer in the diary does not compile.
 */
type Newcomer = keyof typeof NEWCOMERS;

/**
 * Nothing is stored: joins writes these numbers into the account and sends_papers works them out
 * again from the same mobile number, so the form carries what the account has.
 */
const papers_of = (name: Newcomer) => {
  // The last three digits of the mobile set the base, so no two newcomers may share them. For
  // imran 198 gives 6,100,198,000; for deepa 012 becomes 12 and gives 6,100,012,000.
  const uid_no = aadhaar_ending('10', Number(NEWCOMERS[name].mobile_no.slice(-3)) * 1000 + 6_100_000_000);
  return { uid_no, pan_no: pan_of(uid_no) };
};

/** He has the first retailer's distributor, prices and town. Who owes the fee came by that retailer's link. */
export const joins =
  (name: Newcomer): Errand =>
  async ({ sign_in }) => {
    // The status goes in as the parameter: imran and neha are 'paywait' and get the first
    // retailer's id as refer_id, while deepa and suresh get 0. The first retailer must be in the
    // database by then.
    const alike = await fetch_one(
      `SELECT IF(? = 'paywait', id, 0) AS refer_id, createby, plan_name, p_coupon, e_coupon, p_nsdl, p_uti, find_pan,
         state, state_name, district_name, taluka_name, pin_code FROM loginusers WHERE username = 'RT1000001'`,
      [NEWCOMERS[name].status],
    );
    // Later parts win over earlier ones with the same key, so what is written here stands over the
    // copied row.
    const person = {
      ...alike,
      ...NEWCOMERS[name],
      ...papers_of(name),
      usertype: 'retailer',
      email_id: `${name}@kavro.example`,
      address: 'Market Yard',
      dob: '1992-05-17',
    };
    // An errand has no request around it, so as_request supplies one for both calls. The new
    // username and pin are passed out, because signing in needs them.
    const { username, pin } = await as_request(async () => {
      const made = await add_account(person, bad_input);
      send_sign_in_details(person, made);
      return made;
    });
    // Puts him on the town's list under his short name. Errands that call member('imran') and the
    // like depend on this having happened.
    await sign_in({ username, t_pin: pin }, name);
  };

/**
 * Needs a newcomer who has joined. The order id from the first step goes to the simulated
 * checkout, and the payment id and signature that come back are what the last step hands in, so
 * none of the three can move.
 */
export const pays_activation =
  (name: Newcomer): Errand =>
  async ({ member, control }) => {
    const { order_id } = await member(name).ask('auth', 'activation_create');
    const { payment_id, signature } = await control('/pay', { order: order_id, report: '0' });
    await member(name).ask('auth', 'activation_verify', { order_id, payment_id, signature });
  };

export const sends_papers =
  (name: Newcomer): Errand =>
  async ({ member }) => {
    const [face, card] = [await picture_of('face'), await picture_of('card')];
    // The contract's list decides which files are sent: the selfie gets the face and every other
    // key gets the card, so a picture added to the contract is sent without a change here.
    const files = KYC_PICTURES.map((key) => [
      key,
      { name: `${key}.jpg`, bytes: key === 'selfie_image' ? face : card },
    ]);
    const { uid_no: aadhaar, pan_no: pan } = papers_of(name);
    // The birth date is the dob that joins writes as 1992-05-17, here with the day first. Change
    // both together.
    const typed = { aadhaar, pan, dob: '17/05/1992', gender: NEWCOMERS[name].gender, iagree: '1' };
    await member(name).ask('kyc', 'upload', typed, Object.fromEntries(files));
  };

/**
 * One form serves the UPI ATM, token and bank registrations that the diary asks for. The fields
 * are the same for each, and only module and action differ.
 */
export const onboards =
  (name: Newcomer, module: string, action: string): Errand =>
  ({ member }) =>
    member(name).ask(module, action, { ...IN_PUNE, terms_agree: 'Y', city: 'Pune' });

export const asks =
  (name: string, complaint_type: string, complaint_msg: string): Errand =>
  ({ member }) =>
    member(name).ask('support', 'raise', { complaint_type, complaint_msg });

/**
 * Goes out through the administrator's session, which open_town signs in before the first errand.
 */
export const announcement =
  (title: string, body: string): Errand =>
  ({ office }) =>
    office('notif_send', { title, body, audience: 'all' });

/** Nobody has two weeks of news unread. */
export const everybody_reads_his_inbox: Errand = () =>
  execute('UPDATE app_notif SET read_at = NOW() WHERE read_at IS NULL');
