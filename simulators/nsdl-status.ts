/*
 * Answers questions about the state of a PAN application without storing any. After the API key is
 * checked, a choice or else the order id decides between not found, pending, failed and succeeded.
 */
import type { Simulator } from './company.ts';
import { ORDER_OUTCOMES, outcome_of_number } from './outcomes.ts';
import { new_acknowledgement } from './pan-numbers.ts';
import { json } from './visit.ts';

const refusal = (message: string) => json({ status: 'FAILED', message });
const found = (data: object) => json({ status: 'SUCCESS', message: 'Transaction found', data });

/** Knows the applications of the older web portal. None was opened in a demo, so their order id says how they ended. */
export const nsdl_status: Simulator = () => ({
  name: 'nsdl_status',
  label: 'NSDL status service',
  outcomes: ORDER_OUTCOMES,
  answer({ fields: { api_key, order_id = '' }, choice }) {
    if (api_key !== 'demo') return refusal('Invalid API key');
    // Handled before the order id is looked at, so only a choice can make an order pending.
    if (choice === 'pending') return found({ txn_status: 'PENDING' });
    const outcome = choice ?? outcome_of_number(order_id);
    if (outcome === 'refused') return refusal('Order not found');
    if (outcome === 'pending-failed') return found({ txn_status: 'FAILED', err_msg: 'Aadhaar e-KYC failed' });
    // Any outcome not caught above ends here as a success. The acknowledgement number is requested
    // anew for each answer and not kept with the order.
    return found({ txn_status: 'SUCCESS', ack_no: new_acknowledgement() });
  },
  guide: [
    ['order id … 91', 'is not found'],
    ['… 94', 'has failed'],
    ['others', 'has succeeded'],
  ],
});
