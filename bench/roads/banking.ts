// Cash withdrawals at Pay2New and bank accounts at IMB. Neither has a webhook: whoever asks first settles.

import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import { fetch_all, fetch_value } from '../../service/database/sql.ts';
import { outcome, type Payment } from '../../simulators/gateways/till.ts';
import type { Account } from '../../simulators/imb/accounts.ts';
import { at_once } from '../fire/tries.ts';
import { column, type Order, orders_of, type Roads, recent, sales_of } from './road.ts';

export const POSITION = { latitude: '18.5204', longitude: '73.8567' };

/**
 * The audit looks up IMB's status here to get a state that judge can count, so a new status needs
 * its entry.
 */
const IMB_STATES = { created: 'success', processing: 'pending', rejected: 'failed' } as const;

/** Without the link nobody can finish the request that IMB may have opened. */
const GOT_NO_LINK = "status <> 'Pending' AND remark LIKE 'Bank service did not answer%'";

/** A PAN of this number alone. */
const pan_of = (number: number) =>
  `ABCP${String.fromCharCode(65 + (Math.floor(number / 10_000) % 26))}${String(number % 10_000).padStart(4, '0')}K`;

/**
 * On both roads a sale is a request that was seen outside, and its state comes from the provider's
 * own book.
 */
export const banking: Roads = ({ ask, buy, office, outside }) => [
  {
    name: 'UPI ATM',
    async drive({ shop, mobile, one_in }) {
      const { id } = await ask(shop, 'upiatm', 'qr_create', {
        ...POSITION,
        amount: 2000,
        customer_mobile: mobile,
      });
      // Some withdrawals are not asked about here. If such a one is paid and nothing else settles
      // it, the audit reports it as paid and not settled.
      if (one_in(3)) return;
      const request_id = await fetch_value('SELECT request_id FROM p2n_withdrawals WHERE id = ?', [id]);
      // Call 0 is the office's and calls 1 and 2 are the shop's, all about one withdrawal, so they
      // race to settle it. The shop knows it by `id`, the office by `request_id`.
      await at_once(3, (which) =>
        which ? ask(shop, 'upiatm', 'qr_status', { id }) : office('upiatm_check', { request_id }),
      );
    },
    async audit() {
      // A part payment counts as unpaid, so an order that became a success on it would have no
      // sale behind it.
      const paid_in_full = outside
        .book<Payment[]>('pay2new-payments')
        .filter(
          (payment) => outcome(payment)?.result === 'paid' && outcome(payment)?.paise === payment.paise,
        );
      const paid = new Set(paid_in_full.map(({ order }) => order));
      return {
        orders: await fetch_all<Order>(
          'SELECT request_id AS id, LOWER(status) AS state FROM p2n_withdrawals',
        ),
        sales: sales_of(outside.seen(/^pay2new\/.*generateQr$/), ({ fields: { request_id = '' } }) => ({
          key: request_id,
          state: paid.has(request_id) ? 'success' : 'failed',
        })).filter(({ key }) => key.startsWith('ATM')),
        listed: column(
          (await office('upiatm_withdrawals', { status: 'Pending', ...recent() })).rows,
          'request_id',
        ),
        money_comes_in: true,
      };
    },
  },
  {
    name: 'bank account',
    async drive({ shop, taps, mobile, ending, number, pick, one_in }) {
      const { order_id, redirect } = await buy(taps, shop, 'bankacc', 'apply', {
        ...{ first_name: 'Mira', last_name: 'Kale', email: 'mira@example.in', pincode: '411030' },
        ...{ phone: mobile, pancard: pan_of(number) },
      });
      // Without a redirect there is no page to finish, and a number whose ending starts with 9
      // stands for a customer who never opens it.
      if (!redirect || ending.startsWith('9')) return { order_id };
      const body = new URLSearchParams({ result: pick(['success', 'success', 'failed']) });
      // The answer's redirect is not followed, so nobody returns to our site by it and the calls
      // below have something to settle.
      await fetch(redirect, { method: 'POST', body, redirect: 'manual' });
      if (!one_in(3)) await at_once(2, () => ask(shop, 'bankacc', 'order_status', { order_id }));
      return { order_id };
    },
    async audit() {
      const accounts = outside.book<Account[]>('imb-accounts');
      // The return address is what the request and the account have in common, so it joins them.
      const states = new Map(accounts.map(({ return_url, status }) => [return_url, IMB_STATES[status]]));
      // Our order id travels in the `o` parameter of that address. A request that left no account
      // counts as failed. With the PAN as customer, two orders for one PAN that have not failed
      // are a double charge.
      return {
        orders: await orders_of(ACCOUNT_REQUESTS, 'pancard AS customer'),
        sales: sales_of(outside.seen(/^imb\/.*create$/), ({ fields: { return_url = '' } }) => ({
          key: new URL(return_url).searchParams.get('o') ?? '',
          state: states.get(return_url) ?? 'failed',
        })),
        listed: column((await office('bank_pending')).accounts),
        apart: (await orders_of(ACCOUNT_REQUESTS, 'NULL', GOT_NO_LINK)).map(() => 'refunded on silence'),
      };
    },
  },
];
