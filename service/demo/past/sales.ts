// What is sold over the counter. Each takes the seller's name, and most the ending that asks for an outcome.

import { randomUUID } from 'node:crypto';
import { fetch_value } from '../../database/sql.ts';
import { as_request } from '../../frame/request.ts';
import { cron_token } from '../../frame/secrets.ts';
import { in_turn } from './customers.ts';
import { type Errand, request_to } from './town.ts';

/**
 * Text and not numbers, as form fields. The registrations in members.ts send the same place.
 */
export const IN_PUNE = { latitude: '18.5204', longitude: '73.8567' };

// biome-ignore format: a table
const PACKS = [
  ['4', 299], ['1', 199], ['4', 239], ['2', 179], ['1', 349], ['10', 350], ['4', 666], ['5', 107], ['1', 299],
  ['4', 19], ['8', 280], ['6', 153], ['1', 719],
] as const;

/**
 * The ending becomes the last two digits of the number to be recharged, and that is where the
 * provider's outcome is asked for.
 */
export const recharge =
  (shop: string, ending?: string): Errand =>
  ({ member, customer }) => {
    const { mobile: number, count } = customer(ending);
    // With an ending the pack is always the first, operator 4 for 299, so the outcome hangs on the
    // number alone. Otherwise the thirteen packs take turns: customer 14 gets the second one,
    // operator 1 for 199.
    const [operator, amount] = ending ? PACKS[0] : in_turn(PACKS, count);
    return member(shop).ask('recharge', 'submit', { operator, number, amount });
  };

/**
 * The code is named only in the check, and the submit that follows does not repeat it. Both
 * therefore share one operator and amount, and the check has to come first.
 */
export const recharge_with_code =
  (shop: string): Errand =>
  async ({ member, customer }) => {
    const order = { operator: '1', amount: 859 };
    await member(shop).ask('promo', 'check', { ...order, code: 'RECHARGE1', service: 'mobile' });
    await member(shop).ask('recharge', 'submit', { ...order, number: customer().mobile });
  };

export const google_play =
  (shop: string): Errand =>
  ({ member, customer }) =>
    member(shop).ask('recharge', 'submit', { operator: '12', number: customer().mobile, amount: 250 });

/** About his latest recharge that a simulated provider took. */
export const dispute =
  (shop: string): Errand =>
  async ({ member }) => {
    // Looks only at operators 1 and 4, so a Google Play sale, which is operator 12, is never
    // picked. An earlier errand must have left him such a recharge.
    const id = await fetch_value(
      "SELECT MAX(id) FROM recharges WHERE user_id = ? AND status = 'success' AND operator_id IN ('1', '4')",
      [member(shop).id],
    );
    await member(shop).ask('recharge', 'dispute', { id });
  };

/** Electricity, postpaid and broadband. */
const BILLERS = ['21', '27', '21', '33'];

/**
 * The customer's mobile serves as the account number, so an ending works here as it does for a
 * recharge. The bill must be fetched first, because paying takes the token and not the account.
 */
export const bill =
  (shop: string, ending?: string): Errand =>
  async ({ member, customer }) => {
    const { mobile: account_no, count } = customer(ending);
    // Biller 21 stands twice among the four and gets half of the turns; customer 5 gets 27.
    const asked = { operator_id: in_turn(BILLERS, count), account_no };
    const { bill_token } = await member(shop).ask('bbps', 'fetch_bill', asked);
    await member(shop).ask('bbps', 'pay_bill', { bill_token, amount: 450 });
  };

export const water_bill =
  (shop: string): Errand =>
  async ({ member, customer }) => {
    // The id is the database's own, so it is looked up by the operator's number.
    const id = await fetch_value("SELECT id FROM mkb_billers WHERE op_id = '31'");
    const { bill_token } = await member(shop).ask('mkbill', 'fetch', {
      id,
      values: { 0: customer().mobile },
    });
    await member(shop).ask('mkbill', 'pay', { bill_token, amount: 1200 });
  };

export const gift_card =
  (shop: string, brand_id: string, denomination: number): Errand =>
  ({ member }) =>
    member(shop).ask('gift', 'buy', {
      brand_id,
      lines: [{ denomination, quantity: 1 }],
      req_id: randomUUID(),
    });

/**
 * Creates the QR code and asks once how the payment went. Nothing reads that answer here; the
 * question is asked for what it does to the order.
 */
export const withdrawal =
  (shop: string, amount: number, ending?: string): Errand =>
  async ({ member, customer }) => {
    const asked = { ...IN_PUNE, amount, customer_mobile: customer(ending).mobile };
    const { id } = await member(shop).ask('upiatm', 'qr_create', asked);
    await member(shop).ask('upiatm', 'qr_status', { id });
  };

/**
 * Works in two steps like a withdrawal: the application gives an order id, and one question about
 * its status follows. An ending such as 93 goes in through the phone number.
 */
export const bank_account =
  (shop: string, ending?: string): Errand =>
  async ({ member, customer }) => {
    const { first_name, last_name, email, mobile: phone, pan: pancard } = customer(ending);
    const form = { first_name, last_name, email, phone, pancard, pincode: '411030' };
    const { order_id } = await member(shop).ask('bankacc', 'apply', form);
    await member(shop).ask('bankacc', 'order_status', { order_id });
  };

/** He buys in a store of Cuelinks, which calls the sale by its own word. */
export const purchase =
  (buyer: string, store: number, commission: number, status: 'pending' | 'payable' | 'rejected'): Errand =>
  async ({ member, control }) => {
    // The link that the shop gives him holds a click id, RC and digits. The reported sale has to
    // carry that id to be his; a link without one makes the errand fail.
    const { url } = await member(buyer).ask('shop', 'go', { id: store });
    await control('/shop-sale', {
      store,
      sub_id: /RC\d+/.exec(url)![0],
      commission: String(commission),
      status,
    });
  };

export const shared_link =
  (shop: string, store: number): Errand =>
  ({ member }) =>
    member(shop).ask('shop', 'share', { id: store });

/**
 * The token is made inside a request of its own, before the request that carries it.
 */
export const job =
  (name: string): Errand =>
  async () =>
    request_to('cron', { fields: { job: name, token: await as_request(() => cron_token(true)) } });

/** An order of the partner's program. */
export const partner_order =
  (action: 'recharge' | 'find_pan'): Errand =>
  ({ facts, customer }) => {
    // The partner shows his API key in place of a session, so he is found by his usertype and not
    // through member.
    const { api_key } = facts.accounts.find(({ usertype }) => usertype === 'apipartner')!;
    const { count, mobile, name, aadhaar: uid } = customer();
    // Both orders are made up and the action picks one, so either way one customer is used.
    // Customer 7 gives the order id MS-20007.
    const order = {
      recharge: { mobile, opt: '1', amount: in_turn([199, 299, 349], count) },
      find_pan: { name, uid, dob: '31/01/1990' },
    };
    // These headers replace the ones that request_to would set, so the host has to be named again.
    return request_to('partner', {
      headers: { host: 'localhost', 'x-api-key': api_key, 'x-forwarded-proto': 'https' },
      fields: { action, orderid: `MS-${20_000 + count}`, ...order[action] },
    });
  };
