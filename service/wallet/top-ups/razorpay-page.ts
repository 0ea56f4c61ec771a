// Inside the phone app a checkout cannot open UPI apps, so the phone's browser gets a page of its own.
// Nobody is signed in there: a token in the address stands for one order.

import { paise } from '../../../contract/money.ts';
import { account_by_username } from '../../frame/account.ts';
import { Page } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import { param } from '../../frame/input.ts';
import { write_json } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { api_public_base, return_url } from '../../frame/site.ts';
import { escape_html } from '../../frame/text.ts';
import { setting } from '../gateways/gateway.ts';
import {
  checkout_order,
  hmac,
  is_razorpay_order,
  RAZORPAY_CHECKOUT,
  signed_with,
} from '../gateways/razorpay.ts';
import type { AfterCredit } from './credit.ts';
import { find_top_up, is_open } from './order.ts';
import { razorpay_finish } from './razorpay-finish.ts';
import { small_page } from './small-page.ts';

/**
 * Keeps these tokens apart from whatever else is signed with the same secret.
 */
const LABEL = 'payment-page:';

/**
 * The token is computed from the order's id and stored nowhere. Changing the key secret therefore
 * makes all earlier addresses invalid.
 */
export async function razorpay_address(action: 'rzp_page' | 'rzp_cb', order_id: string): Promise<string> {
  const k = hmac(await setting('razorpay_keySecret'), LABEL + order_id);
  return `${api_public_base()}/addmoney.php?${new URLSearchParams({ action, o: order_id, k })}`;
}

/** The order that the address stands for, with its owner. */
async function order_of_token() {
  const id = param('o');
  // A malformed id and a wrong token both give null, so the page answers them alike.
  if (!is_razorpay_order(id) || !signed_with(await setting('razorpay_keySecret'), LABEL + id, param('k')))
    return null;
  const top_up = await find_top_up("reference = ? AND bank = 'Razorpay'", id);
  const owner = top_up && (await account_by_username(top_up.user));
  return top_up && owner ? { top_up, owner } : null;
}

/**
 * After a 303 the browser fetches the wallet with GET, also where it came with a POST.
 */
const way_back = () => new Page('', 'text/plain', 303, { Location: return_url('wallet') });

/** Names are typed by members, and "</script>" in one must not end the script. */
const in_script = (value: unknown) => write_json(value).replaceAll('<', '\\u003c');

/**
 * Stricter than the callback: an order that failed at the gateway gets no new checkout here,
 * though `razorpay_finish` still accepts a payment for it while `is_payable` holds.
 */
export async function rzp_page(): Promise<Page> {
  const found = await order_of_token();
  if (!found) return new Page('This payment link is not valid.', 'text/plain; charset=utf-8', 404);
  const { top_up, owner } = found;
  if (!is_open(top_up)) return way_back();
  // The amount comes from the stored row; the address carries none. Key and amount are taken out
  // because the checkout knows them as `key` and `amount`, and the other fields are passed on
  // under their own names.
  const { key_id, amount_paise, ...order } = await checkout_order(
    owner,
    top_up.reference,
    paise(top_up.amount),
  );
  const callback_url = await razorpay_address('rzp_cb', top_up.reference);
  // With `redirect` the checkout sends its result to `callback_url` instead of calling a function
  // in the page, which is how `rzp_cb` gets the proof.
  const options = { key: key_id, amount: amount_paise, ...order, redirect: true, callback_url };
  return small_page(
    'Secure payment',
    `<p id="state" role="status">Opening the secure payment window...</p>
<a id="back" href="${escape_html(return_url('wallet'))}">Cancel and go back</a>
<script src="${escape_html(outside('checkout', RAZORPAY_CHECKOUT))}"></script>
<script>
try {
  var options = ${in_script(options)};
  options.modal = { ondismiss: function () { location.href = document.getElementById('back').href; } };
  new Razorpay(options).open();
} catch (error) {
  document.getElementById('state').textContent = 'The payment window could not open. Please go back and try again.';
}
</script>`,
  );
}

/** Whatever happens here, the wallet's screen then shows the order's real state. */
export async function rzp_cb(after_credit: AfterCredit): Promise<Page> {
  // Every failure ends in the log, since the browser must be led back whatever the outcome.
  try {
    const found = await order_of_token();
    const [order_id, payment_id, signature] = [
      param('o'),
      param('razorpay_payment_id'),
      param('razorpay_signature'),
    ];
    // The proof must name the same order as the address, because the token vouches for that one
    // alone. A return without payment id or signature settles nothing and goes straight back.
    if (found && param('razorpay_order_id') === order_id && payment_id && signature) {
      // At most 10 proofs an hour for one order. The count starts only after the token has held,
      // so calls with a wrong one do not use it up.
      await throttle(`rzpcb:${order_id}`, 10, 3600);
      await razorpay_finish(found.owner, { order_id, payment_id, signature }, after_credit);
    }
  } catch (error) {
    log('addmoney', error, 'rzp_cb');
  }
  return way_back();
}
