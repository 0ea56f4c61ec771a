// The PAN services, and what an agent does on the portals of UTI and the insurer.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { HOOK_KEYS } from '../../../simulators/rechpay/portal.ts';
import { fetch_value } from '../../database/sql.ts';
import { day_first, picture_of } from './customers.ts';
import { type Errand, request_to, type Town } from './town.ts';

/** The only shop that has all of them. */
const SHOP = 'RT1000001';
/**
 * This and the next id carry the digits of SHOP's mobile number in PEOPLE.
 */
const AGENT_ID = 'AG9820010005';
const PSA_ID = 'PANM-KAVRO9820010005';

/** Without an ending the customer has not finished his e-KYC. */
export const nsdl_pan =
  (ending?: string): Errand =>
  ({ member, customer }) => {
    const { first_name, last_name, name, born, gender, mobile, email } = customer(ending);
    // This form gets the day first: 1976-02-11 is sent as 11/02/1976. The two long forms below
    // send the date as the customer has it.
    const form = { first_name, last_name, name, dob: day_first(born), gender, mobile, email };
    return member(SHOP).ask('pan', 'nsdl_apply', form);
  };

/**
 * The ending cannot be chosen here, only the whole number. The diary passes NEVER_FOUND as `uid`
 * for a search without a result; otherwise the customer's own Aadhaar number is searched.
 */
export const find_pan =
  (shop: string, uid?: string): Errand =>
  ({ member, customer }) => {
    const { name, born, aadhaar } = customer();
    return member(shop).ask('pan', 'find_pan', { name, dob: day_first(born), uid: uid ?? aadhaar });
  };

/** What both long forms ask. */
function form_49a(applicant: ReturnType<Town['customer']>) {
  // The parents' last name and the verifier are taken from the applicant, and the address is one
  // fixed place in Pune for everybody. The callers add the fields in which their forms differ.
  const { first_name, last_name, name, born, gender, mobile, email, aadhaar } = applicant;
  // biome-ignore format: a part of the form a line
  return {
    first_name, last_name, dob: born, gender, mobile, email, aadhaar_number: aadhaar, aadhaar_name: name,
    father_last_name: last_name, mother_last_name: last_name, verifier_name: name, verification_place: 'Pune',
    address1: '14', address2: 'Shanti Niwas', address3: 'Tilak Road', address4: 'Haveli',
    district: 'PUNE', state: '19', pincode: '411030',
  };
}

export const uti_pan =
  (ending?: string): Errand =>
  ({ member, customer }) => {
    // Kept in a variable because two parts of the form need the same person. A second call of
    // customer would give somebody else, and the title might not fit the gender.
    const applicant = customer(ending);
    // biome-ignore format: a part of the form a line
    return member(SHOP).ask('utipan', 'submit', {
      ...form_49a(applicant),
      app_category: 'Individual', app_mode: 'P', title: applicant.gender === 'Male' ? '1' : '2',
      identity_proof: '16', address_proof: '21', dob_proof: '21', income_source: '1', capacity: '1',
    });
  };

const AADHAAR_CARD = 'AADHAAR Card issued by UIDAI';

/**
 * The pictures and the PDF travel as base64 text among the fields, not as uploaded files as in
 * sends_papers. An ending reaches the form through both the mobile and the Aadhaar number.
 */
export const offline_pan =
  (ending?: string): Errand =>
  async ({ member, customer }) =>
    // biome-ignore format: a part of the form a line
    member(SHOP).ask('paampan', 'submit', {
      ...form_49a(customer(ending)),
      mode: 'Physical PAN Card', income_source: 'Salary', capacity: 'Self',
      area_code: 'PNE', ao_type: 'W', range_code: '61', ao_no: '1',
      identity_proof: AADHAAR_CARD, address_proof: AADHAAR_CARD, dob_proof: AADHAAR_CARD,
      photo: (await picture_of('face')).toString('base64'),
      signature: (await picture_of('signature')).toString('base64'),
      documents_pdf: await readFile(join(import.meta.dirname, '../rooms/shop-details-form.pdf'), 'base64'),
    });

/** The desk works on the newest offline application. */
export const at_pan_desk =
  (action: string, fields = {}): Errand =>
  async ({ office }) =>
    office(action, { id: await fetch_value('SELECT MAX(id) FROM paam_apps'), ...fields });

/**
 * Bought under the fixed PSA id of SHOP, so no customer is drawn and the count stays where it is.
 */
export const tokens =
  (qty: number): Errand =>
  ({ member }) =>
    member(SHOP).ask('tokens', 'purchase', { psanew_vle_id: PSA_ID, qty });

/**
 * Comes from outside, so it goes through request_to without a member's session. The hook's own
 * fields, among them its token, are all that it brings along besides the agent's id.
 */
const webhook = (e: string, fields: object) =>
  request_to('hooks', { fields: { e, agent_id: AGENT_ID, ...fields } });

/**
 * An errand itself and not a function that makes one, so the diary lists it without brackets.
 */
export const pan_on_uti_portal: Errand = ({ customer }) => {
  const { name, count } = customer();
  // The customer's count keeps the ids apart: customer 12 gives UW7300012 and application
  // U-410000012.
  const order_id = `UW${7_300_000 + count}`;
  const results = {
    PANCardType: 'P',
    appName: name.toUpperCase(),
    applicationNo: `U-${410_000_000 + count}`,
  };
  return webhook('uti_debit', {
    token: HOOK_KEYS.rechpayHookToken,
    secret: HOOK_KEYS.rechpayHookSecret,
    order_id,
    results,
  });
};

/**
 * Sends one or two calls: the debit for the premium, and then the agent's payout if one is given.
 * policy(2360, 320) makes both, policy(1180) only the debit.
 */
export const policy =
  (premium: number, payout?: number): Errand =>
  async ({ customer }) => {
    const { name, mobile, count } = customer();
    const policyNumber = `POL-${5_200_000 + count}`;
    // Both calls carry these same ids, which is what ties the payout to its debit.
    const sold = { token: 'demo', order_id: `IN${5_200_000 + count}`, ref_id: `R${5_200_000 + count}` };
    await webhook('insurance_debit', { ...sold, amount: premium, results: { name, mobile } });
    const record = { customerName: name, policyNumber, policyType: 'Comprehensive', totalPrem: premium };
    // Comes after the debit has been answered, since it speaks of an order that the debit brings
    // in.
    if (payout) await webhook('insurance_payout', { ...sold, payout_amount: payout, results: record });
  };
