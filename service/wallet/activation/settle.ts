// The order at Razorpay says whose activation it is and where it was made: we keep only its id, until it is paid.

import { maybe_paise, NOTHING, type Paise } from '../../../contract/money.ts';
import { set_password, set_pin } from '../../accounts/credentials.ts';
import { send_sign_in_details } from '../../accounts/new-account.ts';
import { atomic, changes_row, exists } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in } from '../../frame/json.ts';
import { hash_password, new_password, new_pin } from '../../frame/passwords.ts';
import { type Site, site, site_by_id } from '../../frame/site.ts';
import { credit_once } from '../../money/once.ts';
import { paise_in } from '../gateways/gateway.ts';
import { razorpay_holds, razorpay_request } from '../gateways/razorpay.ts';
import { awaits_fee } from './fee.ts';

export type Settlement = {
  state: 'active' | 'pending' | 'activated';
  message: string;
  /** Nobody has paid this order yet. */
  unpaid?: true;
};

const ALREADY: Settlement = { state: 'active', message: 'Account already active. Please login.' };

/** Activates the account of a paid order. Safe to repeat, and to run from several places at once. */
export async function activation_settle(order_id: string): Promise<Settlement> {
  const order = await razorpay_request('GET', `/orders/${encodeURIComponent(order_id)}`);
  const note = (name: string) => text_in(order, `notes.${name}`);
  const account =
    note('purpose') === 'activation' ? await account_by_id(Number(note('uid')) || 0) : undefined;
  if (!account) throw new ApiException('Order not found.', 'NOT_FOUND');
  if (order.status !== 'paid')
    return {
      ...(awaits_fee(account) ? { state: 'pending', message: 'Payment pending' } : ALREADY),
      unpaid: true,
    };

  // The webhook comes to the main site, and a customer could ask at the cheapest one.
  const named = await site_by_id(Number(note('site')) || 0);
  const made_on = named ?? (await site());
  const paid = await razorpay_holds(order_id);
  if (!awaits_fee(account)) return already_active(account, named, paid, order_id);
  // The fee may have been raised since, and nobody but us sets an order's amount.
  if (paid <= 0 || paid < paise_in(order, 'amount'))
    throw new ApiException('Payment Amount Not Valid', 'BAD_AMOUNT');

  // Who pays on the activation's own page is not signed in, and may not know how.
  const fresh = { password: new_password(), pin: new_pin() };
  const hash = note('via') === 'app' ? undefined : await hash_password(fresh.password);
  const activated = await atomic(async () => {
    if (!(await approve(account))) return false;
    if (hash) {
      await set_password(account, hash);
      await set_pin(account, fresh.pin);
    }
    await pay_referrer(account, made_on);
    await pay_owner(account, made_on, paid, order_id);
    return true;
  });
  if (!activated) return already_active(account, named, paid, order_id);
  if (!hash)
    return { state: 'activated', message: 'Your account is activated. You can pay for services now.' };
  const { id, username, usertype, owner_name, mobile_no, email_id } = account;
  send_sign_in_details(
    { usertype, owner_name, mobile_no: mobile_no ?? '', email_id: email_id ?? '' },
    { id, username, ...fresh },
  );
  return {
    state: 'activated',
    message: 'Your Account Activation Successfully. Login details were sent by SMS.',
  };
}

/**
 * Who doubts his first payment pays again, on an order of its own, and the office may approve him meanwhile: a fee
 * that bought nothing is still his. The one that activated him stands in the ledger of the site's owner. Of an order
 * that names no site, since an older portal made it, nobody can tell.
 */
async function already_active(account: Account, named: Site | undefined, amount: Paise, order_id: string) {
  const reference = `TXN${order_id}`;
  const counted = () => exists("paymentreq WHERE reference = ? AND mode = 'IDACTIVE'", [reference]);
  if (named && (await account_by_id(named.users)) && !(await counted()))
    await credit_once(account, {
      amount,
      mode: 'IDACTIVE',
      reference,
      remark: `Refund of an activation fee that was not due - ${order_id}`,
      counterparty: account.username,
    });
  return ALREADY;
}

const approve = ({ id }: Account): Promise<boolean> =>
  changes_row(
    `UPDATE loginusers SET status = 'approved', nsdl_active = 'YES', pancard_active = 'YES', uti_active = 'YES',
       is_otp = '1'
     WHERE id = ? AND status = 'paywait'`,
    [id],
  );

async function pay_referrer({ id, username, refer_id }: Account, { users, refer_rate }: Site): Promise<void> {
  const referrer = refer_id > 0 && refer_id !== users ? await account_by_id(refer_id) : undefined;
  if (!referrer) return;
  await credit_once(referrer, {
    amount: maybe_paise(refer_rate) ?? NOTHING,
    mode: 'REFER',
    reference: `${referrer.id}R${id}`,
    remark: `Refer Commission Rs.${refer_rate}, UserID: ${username} `,
    counterparty: username,
  });
}

async function pay_owner(
  { username }: Account,
  { users }: Site,
  amount: Paise,
  order_id: string,
): Promise<void> {
  const owner = await account_by_id(users);
  if (!owner) return;
  await credit_once(owner, {
    amount,
    mode: 'IDACTIVE',
    reference: `TXN${order_id}`,
    remark: `User Register Commission: ${username} - ${order_id}`,
    counterparty: username,
  });
}
