import { rupees } from '../../../contract/money.ts';
import { write_history } from '../../accounts/sign-in/history.ts';
import { account_with_password } from '../../accounts/sign-in/password-limit.ts';
import { under_password } from '../../accounts/sign-in/under-password.ts';
import { account_active } from '../../frame/account.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { unix_time } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param, search_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { password_mark } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { auth_user, require_session } from '../../frame/session.ts';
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
import { activation_settle, made_here } from './settle.ts';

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
    const fee = rupees(activation_fee(await home_site(account), account));
    return out(true, 'Successfully', { activated: account_active(account), fee });
  },

  async activation_create() {
    const name = search_param('username');
    const account = await (name
      ? account_with_password(name, raw_param('password'))
      : auth_user({ kyc: false }));
    // What somebody asks for who merely knows the password is not its owner's, and ends with it.
    const whose = name ? under_password(account, account.id) : account.id;
    await throttle(`actcreate:${whose}`, 10, 3600);
    if (!awaits_fee(account)) {
      // No text message tells its owner here that somebody knows his password.
      if (name)
        await write_history({ user_id: account.id, username: name, ok: false, note: 'already active' });
      throw new ApiException('Account does not need activation.', 'NOT_REQUIRED');
    }
    if (!(await razorpay_configured()))
      throw new ApiException('Online payment is not configured. Please contact support.', 'CONFIG');
    const site = await home_site(account);
    const fee = activation_fee(site, account);
    if (fee <= 0) throw new ApiException('Activation fee is not configured.', 'CONFIG');
    const order_id = await razorpay_order(`ACT${account.id}T${unix_time()}`, fee, {
      purpose: 'activation',
      uid: String(account.id),
      username: account.username,
      via: name ? 'page' : 'app',
      made_with: password_mark(account),
      site: String(site.id),
      made_by: await made_here(String(account.id)),
    });
    await keep_asking_about(order_id);
    const order = await checkout_order(account, order_id, fee);
    // Whoever merely knows the password would learn here which phone its codes go to. The gateway asks the payer.
    if (name) order.prefill = { name: '', email: '', contact: '' };
    return out(true, 'Order created', { ...order, amount: rupees(fee) });
  },

  async activation_verify() {
    const [order_id, payment_id, signature] = [named_order(), param('payment_id'), param('signature')];
    const is_signed = payment_id !== '' || signature !== '';
    const has_paid = is_signed && (await razorpay_signature_ok(order_id, payment_id, signature));
    // Each look costs a call there. What strangers ask must not keep out who has paid, nor who asks from his account: fifty
    // newcomers may pay on one wifi.
    const member = has_paid ? undefined : await require_session().catch(() => undefined);
    const whose = has_paid ? order_id : (member?.id ?? client_network());
    await throttle(`actverify:${whose}`, 40, 900);
    if (is_signed && !has_paid) throw new ApiException('Payment signature failed.', 'SIGNATURE_FAILED');
    return settled(order_id);
  },

  async activation_status() {
    await throttle(`actstatus:${client_network()}`, 60, 900);
    return settled(named_order());
  },
};
