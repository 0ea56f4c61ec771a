/*
 * Takes the request of a partner's program to the action it names and turns the outcome into a
 * reply. HTTPS is required first, then partner_auth finds the account, and only then is the name
 * looked up in the table. An action returns a reply or throws: an ApiException keeps its message,
 * code and HTTP status, and anything else is logged and answered with a general 500.
 */
import { rupees } from '../../contract/money.ts';
import { type Account, available_balance } from '../frame/account.ts';
import type { Handler } from '../frame/endpoint.ts';
import { ApiException } from '../frame/errors.ts';
import { action } from '../frame/input.ts';
import { own } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { request } from '../frame/request.ts';
import { partner_auth } from './auth.ts';
import { order_status, psa_status } from './orders/status.ts';
import { partner_reply, type Reply, reply, require_https } from './reply.ts';
import { FIND_PAN, partner_find_pan } from './services/find-pan.ts';
import { lookups } from './services/lookups.ts';
import { partner_psa_create } from './services/new-agent.ts';
import { NSDL, partner_nsdl_apply, partner_nsdl_incomplete } from './services/nsdl.ts';
import { partner_nsdl_go } from './services/nsdl-link.ts';
import { partner_dispute, partner_recharge } from './services/recharge.ts';
import {
  partner_coupon_buy,
  partner_coupon_history,
  partner_psa_list,
  partner_psa_password_reset,
  TOKENS,
} from './services/tokens.ts';

/**
 * The keys are the action names that partners send, so renaming one breaks their programs. A later
 * entry wins over a lookup of the same name.
 */
export const ACTIONS: Record<string, (partner: Account) => Reply | Promise<Reply>> = {
  balance: (partner) =>
    reply('Success', 'Wallet balance fetched successfully', { balance: rupees(available_balance(partner)) }),
  ...lookups,

  recharge: partner_recharge,
  status: order_status,
  dispute: partner_dispute,

  nsdl_new: (partner) => partner_nsdl_apply(partner, 'new_pan'),
  nsdl_correction: (partner) => partner_nsdl_apply(partner, 'correction'),
  nsdl_incomplete: partner_nsdl_incomplete,
  // The three status actions with a service share order_status with the plain one, which gets no
  // service to narrow it.
  nsdl_status: (partner) => order_status(partner, NSDL),

  find_pan: partner_find_pan,
  find_pan_status: (partner) => order_status(partner, FIND_PAN),

  coupon_buy: partner_coupon_buy,
  coupon_status: (partner) => order_status(partner, TOKENS),
  coupon_history: partner_coupon_history,
  coupon_rate: partner_psa_list,

  psa_create: partner_psa_create,
  psa_status,
  psa_list: partner_psa_list,
  psa_password_reset: partner_psa_password_reset,
};

/**
 * An unexpected error can come after an order was written, so the words must not suggest that
 * nothing happened.
 */
const UNKNOWN = 'Server error. If you sent an order, ask for its status before sending it again.';

/** Where other businesses' servers sell. It has no session and no envelope: a key, an address and three words. */
export const partner: Handler = async () => {
  try {
    require_https('Use HTTPS. The request was refused.');
    // Stands before partner_auth, so this action is answered without a key check here. The await
    // keeps its errors inside this try.
    if (action() === 'nsdl_go') return await partner_nsdl_go();
    const account = await partner_auth();
    // own() takes only names that the table itself holds, so "constructor" is unknown. An unknown
    // name is reported only to a caller who has passed the gates.
    const asked = own(ACTIONS, action());
    if (!asked) throw new ApiException('Unknown action.', 'BAD_ACTION', 400);
    // Set before the action runs, so that whatever reads the request during it finds the partner's
    // id there.
    Object.assign(request(), { account: account.id, member: account.id });
    return partner_reply(await asked(account));
  } catch (error) {
    if (error instanceof ApiException)
      return partner_reply(reply('Failed', error.message, { code: error.errorCode }), error.httpStatus);
    // The details go to the log alone; the partner gets the general words.
    log('partner', error);
    return partner_reply(reply('Failed', UNKNOWN, { code: 'SERVER_ERROR' }), 500);
  }
};
