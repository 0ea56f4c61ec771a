/*
 * Plays UPI Gateway, which creates orders and answers questions about them by order id and day.
 * The Till gets no habits here, so no report is sent: the browser simply returns to the merchant,
 * who then asks for the state.
 */
import type { Simulator } from '../company.ts';
import { json } from '../visit.ts';
import { GATEWAY_KEYS } from './keys.ts';
import { in_paise, outcome, Till } from './till.ts';

const no = (msg: string) => json({ status: false, msg });

const WORDS = { paid: 'success', failed: 'failure', open: 'created' };

/**
 * Gives dd/mm/yyyy by India's clock, whatever zone the server runs in.
 */
const day = new Intl.DateTimeFormat('en-GB', { timeZone: 'Asia/Kolkata' });

export const upigateway: Simulator = (world) => {
  const till = new Till(world, 'upigateway', 'UPI Gateway');
  return till.company({
    answer({ path, fields, choice }) {
      const { key, client_txn_id: order = '', amount, redirect_url = '', txn_date } = fields;
      if (key !== GATEWAY_KEYS.upigateway_token) return no('Invalid key');
      if (choice === 'refused') return no('Plan expired at upigateway');
      const known = till.find(order);
      if (path === 'api/create_order') {
        if (known) return no('Client txn id already exists');
        // The id is added with &, so it joins a query that redirect_url already has.
        const back = `${redirect_url}&client_txn_id=${order}`;
        const payment = till.open({ order, paise: in_paise(amount), back });
        // The id has twelve digits and no leading zero, so it survives as a number.
        const data = { order_id: Number(payment.id), payment_url: till.page_of(payment) };
        return json({ status: true, msg: 'Order Created', data });
      }
      // The right id with another day is answered like an unknown order.
      if (!known || day.format(new Date(known.at)).replaceAll('/', '-') !== txn_date)
        return no('Record not found');
      const last = outcome(known);
      const data = {
        client_txn_id: order,
        status: WORDS[last?.result ?? 'open'],
        amount: (last ?? known).paise / 100,
        remark: last?.result === 'failed' ? 'Declined by the bank' : '',
        upi_txn_id: last?.utr ?? '',
      };
      return json({ status: true, msg: 'Transaction found', data });
    },
  });
};
