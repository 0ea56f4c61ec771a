/*
 * Plays the Tez gateway: creating an order, two status calls and a report to the merchant's hook.
 * answer() checks the user token, then opens a payment in the Till or looks one up. word() turns
 * the last attempt into the gateway's term for both the report and the status calls, so the two
 * agree.
 */
import type { Simulator } from '../company.ts';
import { bytes, json } from '../visit.ts';
import { GATEWAY_SECRETS } from './keys.ts';
import { in_paise, in_rupees, outcome, type Payment, Till } from './till.ts';

const no = (message: string) => json({ status: false, message });

const word = (payment: Payment) =>
  ({ paid: 'SUCCESS', failed: 'FAILURE', open: 'PENDING' })[outcome(payment)?.result ?? 'open'];

const NO_QR = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 88 88"><path fill="#fff" d="M0 0h88v88H0z"/>
<path fill="none" stroke="#000" stroke-width="4" d="M8 8h18v18H8zM62 8h18v18H62zM8 62h18v18H8z"/>
<text x="44" y="48" font-family="sans-serif" font-size="10" text-anchor="middle">Simulated QR</text></svg>`;

export const tez: Simulator = (world) => {
  const till = new Till(world, 'tez', 'TezGateway', {
    // The report goes to a fixed address of the portal, not to the order's own. With no way_back
    // given, the Till redirects the browser to the order's redirect_url.
    report: (payment) =>
      world.report('/portal_api/tezhook.php', {
        form: { order_id: payment.order, status: word(payment), amount: in_rupees(payment.paise) },
      }),
  });

  /** A computer has no UPI apps, so every app's link leads to the gateway's page. */
  function created(payment: Payment) {
    const page = till.page_of(payment);
    const data = {
      gpay_link: page,
      paytm_link: page,
      phonepe_link: page,
      bhim_link: page,
      amazonpay_link: `${world.url}/tez/api/unsupported`,
      intPermit: 'allowed',
      qr_image: `${world.url}/tez/qr.svg`,
    };
    return json({ status: true, message: 'Order Created Successfully', result: { payment_url: page, data } });
  }

  return till.company({
    calls: { 'check-order': 'newer status call' },
    // Serves the picture that qr_image in created() points to; undefined leaves other paths
    // without a page.
    page: ({ path }) => (path === 'qr.svg' ? bytes(NO_QR, 'image/svg+xml') : undefined),
    answer({ path, fields, choice }) {
      const { user_token, order_id: order = '', amount, redirect_url: back } = fields;
      if (user_token !== GATEWAY_SECRETS.tez_user_token) return no('Invalid user token');
      if (choice === 'refused') return no('Merchant not linked');
      const known = till.find(order);
      // Creation comes before the check for unknown orders, because a new id is not in the Till
      // yet.
      if (path === 'api/create-order')
        return known
          ? no('Order id already exists')
          : created(till.open({ order, paise: in_paise(amount), back }));
      if (!known) return no('Order not found');
      // Both calls give the same answer, but the newer one names the state txnStatus and the older
      // one payment_status.
      const status = path === 'api/check-order' ? 'txnStatus' : 'payment_status';
      const paid = in_rupees((outcome(known) ?? known).paise);
      return json({ status: true, result: { orderId: order, [status]: word(known), amount: paid } });
    },
  });
};
