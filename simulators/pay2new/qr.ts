/*
 * Opens a payment in the till for each new QR and later tells its state. The first call stores the
 * outlet and the customer as notes on the payment; the second finds the payment again by id and
 * uses those notes. What the customer does is settled during the status call, not when the QR is
 * made.
 */
import { in_paise, outcome, type Till } from '../gateways/till.ts';
import { outcome_of_number } from '../outcomes.ts';
import { json } from '../visit.ts';
import { type Calls, missing_field, refusal } from './calls.ts';
import { let_customer_act } from './customers.ts';

const STATES = {
  paid: { status: 1, qrStatus: 'SUCCESS', message: 'Transaction successful' },
  failed: { status: 2, qrStatus: 'FAILED', message: 'Insufficient balance' },
  open: { status: 0, qrStatus: 'PENDING', message: 'Waiting for the payment' },
};

const NEEDED = ['amount', 'latitude', 'longitude', 'customer_mobile', 'request_id', 'product_code', 'ip'];

/** A QR is an open payment of its outlet until somebody pays it. */
export const qr_calls = (till: Till): Calls => ({
  'upiAtm/v1/generateQr'({ fields, choice }, outlet) {
    const incomplete = missing_field(fields, NEEDED);
    if (incomplete) return incomplete;
    if (!outlet) return refusal('Outlet not found');
    const { request_id: order = '', amount, customer_mobile = '' } = fields;
    const customer = order.startsWith('ATM') ? customer_mobile : '';
    const manner = choice ?? outcome_of_number(customer);
    if (manner === 'refused') return refusal('Pay2New cannot make a QR right now');
    // Comes after the forced refusal, so a request refused there opens no payment and its id can
    // be used again.
    if (till.find(order)) return refusal('Duplicate request id');
    const { id } = till.open({ order, paise: in_paise(amount), notes: { outlet, customer } });
    const qrString = `upi://pay?pa=demo@invalid&pn=Demo&am=${amount}&tr=${id}&cu=INR`;
    return {
      ...json({ status: 1, message: 'QR generated', qrString, order_id: id, displayExpirySec: 120 }),
      manner,
    };
  },

  'upiAtm/v1/qrStatus'({ fields, choice }, outlet) {
    const known = till.find(fields.order_id);
    // An order of another outlet gets the same answer as an unknown one.
    if (choice === 'refused' || known?.notes?.outlet !== outlet) return refusal('Order not found');
    // Must run before `outcome`, so that a payment settled here already shows in this answer.
    let_customer_act(till, known);
    const last = outcome(known);
    // Paise become rupees with Indian grouping: 12345678 gives `1,23,456.78`.
    const txn_value = ((last ?? known).paise / 100).toLocaleString('en-IN', { minimumFractionDigits: 2 });
    return json({ ...STATES[last?.result ?? 'open'], order_id: known.id, txn_value });
  },
});
