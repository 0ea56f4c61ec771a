/*
 * Lets a member ask for the deletion of his account, fetch the data of his certificate and open an
 * order as a bill. account_endpoint finds the member by his session, without asking for KYC,
 * before it dispatches, and each action receives him as its argument.
 */
import { update_of } from '../database/insertion.ts';
import { execute, fetch_one } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { ApiException, bad_input, out } from '../frame/answer.ts';
import { type Actions, endpoint, gated, type Handler } from '../frame/endpoint.ts';
import { param, param_int, raw_param } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { auth_user } from '../frame/session.ts';
import { site } from '../frame/site.ts';
import type { Order } from '../routing/orders.ts';
import { told_order } from '../routing/told.ts';
import { require_password } from './credentials.ts';
import { invoice_parties, site_logo } from './site-card.ts';

const DELETION =
  'Your account deletion request has been received. Our team will process it within 7 working days.';

async function request_deletion(member: Account): Promise<void> {
  // Comes before the other checks, so requests that are refused below count as well.
  await throttle(`delreq:${member.id}`, 5, 3600);
  if (member.usertype === 'mainadmin')
    throw new ApiException('The admin account cannot be deleted.', 'FORBIDDEN', 403);
  // The limit counts bytes, not characters: a Devanagari letter takes three in UTF-8, so 100 of
  // them fill the 300.
  const reason = param('reason');
  if (!reason || Buffer.byteLength(reason) > 300)
    throw bad_input('Please write the reason (max 300 characters).');
  // Asked last, so a form without a reason does not use up a try at the password.
  await require_password(member, raw_param('password'), 'Incorrect password.');
  // Nothing is deleted here: the row is only marked, and the reason replaces whatever remark stood
  // there.
  await execute(...update_of('loginusers', member.id, { remark: reason, delete_requested: 'YES' }));
}

/** An order as a bill to its owner; the administrator may open anybody's. */
async function invoice(member: Account) {
  // The order is looked up by its id alone; whose it is gets checked afterwards.
  const order = await fetch_one<Order>(
    `SELECT user_id, order_id, date_time, number, operator, operator_type, amount, debit_amt, ref_id, status, remark,
       customername AS customer FROM recharges WHERE id = ?`,
    [param_int('id')],
  );
  const mine = order && (member.usertype === 'mainadmin' || order.user_id === member.id);
  // The bill names the order's owner, also when the administrator opens it.
  const owner = mine && (await account_by_id(order.user_id));
  // A missing order, somebody else's and one whose owner is gone get the same answer, so nobody
  // learns which ids exist.
  if (!owner) throw new ApiException('Transaction not found.', 'NOT_FOUND', 404);
  const { user_id: _, ...bill } = told_order(order);
  return { ...bill, ...(await invoice_parties(owner)) };
}

export const account_actions: Actions<[member: Account]> = {
  async delete_request(member) {
    await request_deletion(member);
    return out(true, DELETION);
  },

  async certificate(member) {
    const here = await site();
    return out(true, 'Successfully', {
      name: member.owner_name,
      shop: member.shop_name,
      username: member.username,
      usertype: member.usertype,
      mobile: member.mobile_no,
      address: member.address,
      pin_code: member.pin_code,
      since: member.date_time,
      site_name: here.webname || 'Kavro',
      logo: await site_logo(here),
    });
  },

  invoice: async (member) => out(true, 'Successfully', await invoice(member)),
};

/** Here even an unknown action needs a session. */
export const account_endpoint = (actions: Actions<[member: Account]>): Handler =>
  gated(endpoint(actions), async (dispatch) => dispatch(await auth_user({ kyc: false })));
