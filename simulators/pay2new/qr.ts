import { in_paise, outcome, type Till } from '../gateways/till.ts';
import { json } from '../visit.ts';
import { type Calls, refusal } from './calls.ts';

const STATES = {
  paid: { status: 1, qrStatus: 'SUCCESS', message: 'Transaction successful' },
  failed: { status: 2, qrStatus: 'FAILED', message: 'Transaction failed' },
  open: { status: 0, qrStatus: 'PENDING', message: 'Waiting for the payment' },
};

const NEEDED = ['amount', 'latitude', 'longitude', 'customer_mobile', 'request_id', 'product_code', 'ip'];

/** A QR is an open payment of its outlet until somebody pays it. */
export const qr_calls = (till: Till): Calls => ({
  'upiAtm/v1/generateQr'({ fields, choice }, outlet) {
    const missing = NEEDED.find((name) => !fields[name]);
    if (missing) return refusal('Validation failed', { [missing]: [`The ${missing} field is required.`] });
    if (!outlet) return refusal('Outlet not found');
    if (choice === 'refused') return refusal('Pay2New cannot make a QR right now');
    const { request_id: order = '', amount } = fields;
    if (till.find(order)) return refusal('Duplicate request id');
    const { id } = till.open({ order, paise: in_paise(amount), notes: { outlet } });
    const qrString = `upi://pay?pa=demo@invalid&pn=Demo&am=${amount}&tr=${id}&cu=INR`;
    return json({ status: 1, message: 'QR generated', qrString, order_id: id, displayExpirySec: 120 });
  },

  'upiAtm/v1/qrStatus'({ fields, choice }, outlet) {
    const known = till.find(fields.order_id);
    if (choice === 'refused' || known?.notes?.outlet !== outlet) return refusal('Order not found');
    const last = outcome(known);
    const txn_value = ((last ?? known).paise / 100).toLocaleString('en-IN', { minimumFractionDigits: 2 });
    return json({ ...STATES[last?.result ?? 'open'], order_id: known.id, txn_value });
  },
});
