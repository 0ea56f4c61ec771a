/*
 * Plays PayU for the merchant's site: the payer's browser brings an order in a signed form, and
 * the merchant's server asks later how it went. page() checks the form's hash, records the order
 * in the Till and redirects to its pay page. A press there adds an attempt, and details() then
 * describes the payment alike for the report, the browser's way back and the answer to a status
 * call.
 */
import { createHash } from 'node:crypto';
import type { Simulator } from '../company.ts';
import { stand_in_page } from '../html.ts';
import { PLAIN_OUTCOMES } from '../outcomes.ts';
import { type Fields, json, redirect } from '../visit.ts';
import { GATEWAY_KEYS } from './keys.ts';
import { in_paise, in_rupees, outcome, type Payment, posted_back, Till } from './till.ts';

const { payu_merchant_key: KEY, payu_merchant_salt: SALT } = GATEWAY_KEYS;

/** Whether the fields' hash is that of these names' values and the salt. */
function hashed(fields: Fields, names: string): boolean {
  // A missing field counts as empty text, so its bar stays in place. The form's list of names ends
  // in five empty ones, which puts six bars between udf5 and the salt.
  const text = [...names.split('|').map((name) => fields[name] ?? ''), SALT].join('|');
  return fields.key === KEY && fields.hash === createHash('sha512').update(text).digest('hex');
}

const WORDS = {
  paid: ['success', 'captured'],
  failed: ['failure', 'failed'],
  open: ['pending', 'initiated'],
} as const;

/**
 * Without an attempt the payment is pending and shows the order's amount. An attempt may carry its
 * own: 400 rupees paid on an order of 500 gives amt 400.00.
 */
function details(payment: Payment): Fields {
  const last = outcome(payment);
  const [status, unmappedstatus] = WORDS[last?.result ?? 'open'];
  const mode = last?.method === 'card' ? 'CC' : 'UPI';
  const amt = in_rupees((last ?? payment).paise);
  return {
    mihpayid: payment.id,
    mode,
    status,
    unmappedstatus,
    txnid: payment.order,
    amt,
    bank_ref_num: last?.utr ?? '',
  };
}

export const payu: Simulator = (world) => {
  const till = new Till(world, 'payu', 'PayU', {
    report: (payment) => world.report(payment.back, { form: details(payment) }),
    way_back: (payment) => posted_back(payment.back, details(payment)),
  });
  return till.company({
    addresses: { payu_form: '/payu' },
    outcomes: [...PLAIN_OUTCOMES, 'pending'],
    // PayU learns of an order from the payer's browser.
    page({ path, fields }) {
      if (path !== '_payment') return undefined;
      if (!hashed(fields, 'key|txnid|amount|productinfo|firstname|email|udf1|udf2|udf3|udf4|udf5|||||'))
        return {
          ...stand_in_page('PayU', '<p>Transaction failed: the hash is not correct.</p>'),
          status: 400,
        };
      const { txnid: order = '', amount, surl: back } = fields;
      // A form sent twice for one txnid leads to the payment already there, with its first amount
      // and return address.
      return redirect(till.page_of(till.find(order) ?? till.open({ order, paise: in_paise(amount), back })));
    },
    answer({ fields, choice }) {
      if (choice === 'refused' || !hashed(fields, 'key|command|var1'))
        return json({ status: 0, msg: 'Invalid Hash.' });
      const { var1: order = '' } = fields;
      const known = fields.key === KEY ? till.find(order) : undefined;
      const entry = known ? details(known) : { mihpayid: 'Not Found', status: 'Not Found' };
      // The bank has reserved the money, and PayU has not taken it.
      if (choice === 'pending') entry.unmappedstatus = 'auth';
      // The entry stands under the order's id, also for an unknown order, where status is 0.
      return json({ status: known ? 1 : 0, transaction_details: { [order]: entry } });
    },
  });
};
