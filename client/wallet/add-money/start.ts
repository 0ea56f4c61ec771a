/*
 * Begins the payment for a top-up by one of four routes, chosen by the method's id: Razorpay's
 * checkout, a QR code, an UPI app or a gateway's own page. On each route the server first creates
 * an order, which then reaches the screen through the callbacks of Showing. Failures pass through
 * startTopUpPayment, which takes the overlay down before the caller sees them.
 */
import type { CheckoutOrder, UpiAppOrder } from '../../../contract/top-ups.ts';
import { callApi, notRefused } from '../../frame/api.ts';
import { nativeCheckout } from '../../frame/checkout.ts';
import { webCheckout } from '../../frame/checkout-web.ts';
import { inNativeShell } from '../../frame/native.ts';
import { hideGoOverlay, showGoOverlay } from '../../frame/overlays.ts';
import { leaveForPaymentPage, postToPaymentPage } from '../../frame/payment-page.ts';
import { forgetWatch, keepWatch } from './watch.ts';

export type QrOrder = { order_id: string; qr_string: string; expires_in?: number; amount: string };

/** What the panel does for a payment that has begun. */
export type Showing = {
  /** `paid`: the payer has done his part. */
  watch(orderId: string, paid?: boolean): void;
  apps(order: UpiAppOrder): void;
  qr(order: QrOrder): void;
};

type Wanted = { method: string; amount: string; mobile: string };

async function byRazorpay(amount: string, show: Showing) {
  const order = await callApi<CheckoutOrder & { pay_url?: string }>('addmoney', 'razorpay_create', {
    amount,
  });
  // A phone may throw the app away while somebody pays in another.
  const watch = keepWatch({ orderId: order.order_id, gateway: 'Razorpay', amount });
  let result = await nativeCheckout(order);
  // The native checkout is tried first. Without it, the phone app goes to pay_url if the order has
  // one, and everything else gets the web checkout.
  if (result === 'unavailable') {
    // A checkout inside the phone app's web view could not open UPI apps.
    if (inNativeShell && order.pay_url) {
      // Handed over before leaving, since code after a navigation may not run.
      show.watch(order.order_id);
      return leaveForPaymentPage(order.pay_url);
    }
    result = await webCheckout(order, { notLoaded: 'Could not load Razorpay.' });
  }
  // Nothing was paid, so the order kept above must not be followed when the page begins anew.
  if (result === 'cancelled') return forgetWatch(watch);
  // The money may have left the payer's account, whatever becomes of this call.
  await callApi('addmoney', 'razorpay_verify', { ...result })
    .catch((failure) => {
      // A failure that notRefused accepts ends here; any other goes on to the caller. In both
      // cases the watch has begun by then, marked as paid.
      if (!notRefused(failure)) throw failure;
    })
    .finally(() => show.watch(order.order_id, true));
}

type HostedOrder = { order_id: string; fields?: Record<string, string> } & Partial<
  Record<'payment_url' | 'pay_url' | 'post_url', string>
>;

async function onGatewayPage({ method, amount }: Wanted, show: Showing) {
  showGoOverlay('Opening the payment page', 'Do not close the app until the payment is done');
  const order = await (method === 'upigateway'
    ? callApi<HostedOrder>('wallet', 'add_money_create', { amount })
    : callApi<HostedOrder>('addmoney', 'gw_create', { gateway: method, amount }));
  show.watch(order.order_id);
  const { post_url, fields, payment_url, pay_url = '' } = order;
  // Posting needs both the address and its fields. An order with only one of them is opened as a
  // plain link, payment_url before pay_url.
  if (post_url && fields) postToPaymentPage(post_url, fields);
  else await leaveForPaymentPage(payment_url ?? pay_url);
}

export async function startTopUpPayment(wanted: Wanted, show: Showing): Promise<void> {
  const { method, amount, mobile } = wanted;
  try {
    // The await keeps a rejection inside this try. A promise returned without it would pass the
    // catch by and leave the overlay up.
    if (method === 'razorpay') await byRazorpay(amount, show);
    else if (method === 'upiqr')
      show.qr(await callApi('addmoney', 'atm_create', { amount, customer_mobile: mobile }));
    else if (method === 'tez') {
      const order = await callApi<UpiAppOrder & { order_id: string }>('addmoney', 'tez_create', { amount });
      show.apps(order);
      show.watch(order.order_id);
    } else await onGatewayPage(wanted, show);
  } catch (failure) {
    hideGoOverlay();
    throw failure;
  }
}
