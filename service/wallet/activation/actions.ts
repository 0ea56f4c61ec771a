/*
 * Takes the one-time activation fee through Razorpay: it quotes the fee, opens an order for it and
 * settles that order. `activation_create` comes first, since the other two steps need its order
 * id. `activation_verify` and `activation_status` both end in `activation_settle`, so either can
 * finish the activation, and the state they return is the one found there.
 */
import { rupees } from '../../../contract/money.ts';
import { account_with_password } from '../../accounts/sign-in/password.ts';
import { account_active } from '../../frame/account.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { unix_time } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param, search_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { client_network } from '../../frame/request.ts';
import { auth_user } from '../../frame/session.ts';
import { home_site } from '../../frame/site.ts';
import {
  checkout_order,
  is_razorpay_order,
  razorpay_configured,
  razorpay_order,
  razorpay_signature_ok,
} from '../gateways/razorpay.ts';
import { activation_fee, awaits_fee } from './fee.ts';
import { keep_asking_about } from './job.ts';
import { activation_settle } from './settle.ts';

/**
 * Refuses a malformed id before anything is asked about it.
 */
function named_order(): string {
  if (!is_razorpay_order(param('order_id'))) throw bad_input('Invalid order.');
  return param('order_id');
}

async function settled(order_id: string) {
  const { state, message } = await activation_settle(order_id);
  return out(true, message, { state });
}

/** The one-time fee of a new account. Clients know these actions at the address of the sign-in. */
export const activation_actions: Actions = {
  async activation_info() {
    const account = await auth_user({ kyc: false });
    // The fee is that of the account's home site, not of the site through which it asks.
    const fee = rupees(activation_fee(await home_site(account), account));
    return out(true, 'Successfully', { activated: account_active(account), fee });
  },

  async activation_create() {
    // Counted before the password is looked at, so wrong guesses use up the 10 calls an hour too.
    await throttle(`actcreate:${client_network()}`, 10, 3600);
    // With a username the password identifies the payer, otherwise his session does.
    const name = search_param('username');
    const account = await (name
      ? account_with_password(name, raw_param('password'))
      : auth_user({ kyc: false }));
    if (!awaits_fee(account)) throw new ApiException('Account does not need activation.', 'NOT_REQUIRED');
    if (!(await razorpay_configured()))
      throw new ApiException('Online payment is not configured. Please contact support.', 'CONFIG');
    const site = await home_site(account);
    const fee = activation_fee(site, account);
    if (fee <= 0) throw new ApiException('Activation fee is not configured.', 'CONFIG');
    // Account 12 at second 1700000000 gets the receipt ACT12T1700000000. The notes tie the payment
    // to account and site.
    const order_id = await razorpay_order(`ACT${account.id}T${unix_time()}`, fee, {
      purpose: 'activation',
      uid: String(account.id),
      username: account.username,
      via: name ? 'page' : 'app',
      site: String(site.id),
    });
    // Noted before the client hears of the order, so the job can settle it even if the payer never
    // comes back.
    await keep_asking_about(order_id);
    return out(true, 'Order created', {
      ...(await checkout_order(account, order_id, fee)),
      amount: rupees(fee),
    });
  },

  async activation_verify() {
    await throttle(`actverify:${client_network()}`, 40, 900);
    const [order_id, payment_id, signature] = [named_order(), param('payment_id'), param('signature')];
    // Either value alone is enough to have the pair checked. With neither, this does the same as
    // `activation_status`.
    if ((payment_id || signature) && !(await razorpay_signature_ok(order_id, payment_id, signature)))
      throw new ApiException('Payment signature failed.', 'SIGNATURE_FAILED');
    return settled(order_id);
  },

  async activation_status() {
    await throttle(`actstatus:${client_network()}`, 60, 900);
    return settled(named_order());
  },
};
