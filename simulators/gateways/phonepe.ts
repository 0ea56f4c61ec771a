/*
 * Plays PhonePe's pay and status calls, which share one entrance. answer() checks the signature
 * first, then takes a request with a payload as a new order and one without as a question about an
 * old one. pay() records the order in the Till and returns the address of its pay page; status()
 * reads the last attempt made there.
 */
import { createHash } from 'node:crypto';
import type { Simulator } from '../company.ts';
import { json, type Visit } from '../visit.ts';
import { GATEWAY_KEYS } from './keys.ts';
import { outcome, posted_back, Till } from './till.ts';

const { phonepe_mid: MERCHANT, phonepe_apikey: SALT } = GATEWAY_KEYS;

const no = (code: string, message: string, status = 400) => json({ success: false, code, message }, status);

const STATES = { paid: ['COMPLETED', 'SUCCESS'], failed: ['FAILED', 'ZM'], open: ['PENDING', null] };

/** The header covers the path, and before it the payload where there is one. */
const verified = ({ path, fields, headers }: Visit) =>
  headers['x-verify'] ===
  `${createHash('sha256')
    .update((fields.request ?? '') + path.replace('apis/hermes', '') + SALT)
    .digest('hex')}###1`;

export const phonepe: Simulator = (world) => {
  const till = new Till(world, 'phonepe', 'PhonePe', {
    // The report and the browser's return name the order but not its result, so the merchant
    // learns that from the status call.
    report: ({ back, order }) => world.report(back, { form: { transactionId: order } }),
    way_back: ({ back, order }) => posted_back(back, { merchantId: MERCHANT, transactionId: order }),
  });

  function pay(request: string) {
    // The payload is JSON in base64. Its amount is already in paise, so it goes to the Till
    // unchanged.
    const sent = JSON.parse(Buffer.from(request, 'base64').toString());
    if (sent.merchantId !== MERCHANT) return no('KEY_NOT_CONFIGURED', 'Key not found for the merchant');
    const url = till.page_of(
      till.open({ order: sent.merchantTransactionId, paise: sent.amount, back: sent.redirectUrl }),
    );
    return json({ success: true, data: { instrumentResponse: { type: 'PAY_PAGE', redirectInfo: { url } } } });
  }

  function status({ path, headers }: Visit) {
    // The order's id is the last part of the path. A wrong merchant header gives false, which is
    // answered like an unknown order.
    const known = headers['x-merchant-id'] === MERCHANT && till.find(path.split('/').at(-1));
    if (!known) return no('TRANSACTION_NOT_FOUND', 'No transaction found with the given details');
    const last = outcome(known);
    const [state, responseCode] = STATES[last?.result ?? 'open'];
    // While nobody has paid, this is undefined and JSON leaves it out.
    const paymentInstrument = last && { type: last.method.toUpperCase(), utr: last.utr };
    const data = {
      state,
      responseCode,
      amount: (last ?? known).paise,
      transactionId: `T${known.id}`,
      paymentInstrument,
    };
    // A waiting order is a success too, with state PENDING, so success alone does not mean paid.
    return json({ success: last?.result !== 'failed', data });
  }

  return till.company({
    answer(visit) {
      // The signed text leaves out apis/hermes: for apis/hermes/pg/v1/pay it is the payload,
      // /pg/v1/pay and the salt.
      if (!verified(visit)) return no('UNAUTHORIZED', 'X-VERIFY header is incorrect', 401);
      if (visit.choice === 'refused') return no('BAD_REQUEST', 'Please check the inputs you have provided');
      return visit.fields.request ? pay(visit.fields.request) : status(visit);
    },
  });
};
