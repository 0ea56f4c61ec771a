/*
 * Plays SmartUPI, where one signed-in entrance both creates orders and tells their state. answer()
 * checks the token, then opens a payment in the Till or reads its last attempt. The report and the
 * browser's return carry the order's id alone, so the merchant has to ask for the result.
 */
import type { Simulator } from '../company.ts';
import { json } from '../visit.ts';
import { GATEWAY_KEYS } from './keys.ts';
import { in_paise, outcome, posted_back, Till } from './till.ts';

const no = (message: string) => json({ status: false, message });

const WORDS = { paid: 'Success', failed: 'Failed', open: 'Pending' };

export const smartupi: Simulator = (world) => {
  const till = new Till(world, 'smartupi', 'SmartUPI', {
    report: ({ back, order }) => world.report(back, { form: { order_id: order } }),
    way_back: ({ back, order }) => posted_back(back, { order_id: order }),
  });
  return till.company({
    answer({ path, fields, choice }) {
      const { token, order_id: order = '', txn_amount, callback_url: back } = fields;
      if (token !== GATEWAY_KEYS.smartupi_token) return no('Invalid token');
      if (choice === 'refused') return no('Account is not active');
      const known = till.find(order);
      if (path === 'order/create') {
        // An order's id can be used once, since later calls find the payment by it.
        if (known) return no('Order id already exists');
        const payment_url = till.page_of(till.open({ order, paise: in_paise(txn_amount), back }));
        return json({ status: true, message: 'Order created', results: { payment_url } });
      }
      if (!known) return no('Order not found');
      const last = outcome(known);
      // Without an attempt the amount is the order's, and the mode and number are left out of the
      // JSON. 49900 paise is told as 499.
      const results = {
        status: WORDS[last?.result ?? 'open'],
        txn_amount: (last ?? known).paise / 100,
        payment_mode: last?.method.toUpperCase(),
        utr_number: last?.utr,
      };
      return json({ status: true, results });
    },
  });
};
