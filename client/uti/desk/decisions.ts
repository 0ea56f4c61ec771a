// The questions that the office answers before money moves.

import type { OrderService, ServiceOrder } from '../../../contract/uti.ts';
import { formatMoney } from '../../kit/format.ts';
import type { Decision } from '../../office/DecisionSheet.tsx';
import { told } from '../../shell/callAdmin.ts';
import { reasonField } from './asking.ts';

/**
 * The keys are in lower case because `stateOf` looks them up with the lowered status.
 */
const SAME_AS: Record<string, string> = { objection: 'success', rejected: 'failed' };

/**
 * 'Objection' becomes 'success', 'Rejected' becomes 'failed', and 'PENDING' merely 'pending'. A
 * status without an entry passes through in lower case, so comparisons with the result must use
 * lower case.
 */
export const stateOf = ({ status }: ServiceOrder) => SAME_AS[status.toLowerCase()] ?? status.toLowerCase();

/** What the office copies from the provider's panel. The order's number is known unless its first answer was lost. */
export const providerNumbers = ({ number }: ServiceOrder) => [
  { name: 'txn_id', label: 'Payment ref no. (required)', least: 1, most: 60 },
  { name: 'ref_id', label: 'Application / ack no. (required)', least: 1, most: 60 },
  ...(number ? [] : [{ name: 'provider_order_id', label: 'Provider order no. (for documents)', most: 60 }]),
];

const EARLY_SHARES = 'Any commission already paid to the up-line for this application is taken back.';

const NO_SHARES = 'No commission was paid, so nothing to take back.';

/** Of a pending order: what its provider or its customer may still do after the refund. */
export function refundWarning(service: string, { number }: ServiceOrder): string {
  if (service === 'nsdl')
    return 'The customer can still finish the application on the NSDL page, and would then have it for nothing: ask the shop first.';
  if (service !== 'uti') return NO_SHARES;
  // One without the provider's number may have reached it all the same.
  return number
    ? EARLY_SHARES
    : 'The provider did not answer and may have the application: check its panel before you refund.';
}

/**
 * Words the consequence for the person who decides; it moves nothing itself. Making a failed order
 * of 100 successful announces a new charge of 100, while a pending one is said to be charged
 * already. On the way to failed, an order that had succeeded speaks of commissions taken back, and
 * one in another state gets the text of `refundWarning`.
 */
function effectOf(service: OrderService, order: ServiceOrder, to: 'success' | 'failed'): string {
  const [from, amount] = [stateOf(order), formatMoney(order.amount)];
  if (to === 'success') {
    const charge =
      from === 'failed'
        ? `The user is charged ${amount} again. If the wallet does not have it, nothing changes.`
        : 'The amount was already charged, so nothing more is taken.';
    return `${charge} Up-line commissions are credited.`;
  }
  const shares =
    from === 'success'
      ? 'Every commission paid to the up-line for this order is taken back.'
      : refundWarning(service, order);
  return `The user gets ${amount} back in the wallet (if it was not refunded already). ${shares}`;
}

/**
 * Builds the question with its fields; nothing is sent until `run` is called with what was typed.
 */
export function forceService(service: OrderService, order: ServiceOrder, to: 'success' | 'failed'): Decision {
  const { id, name, amount, order_id, username, status } = order;
  // Only a pending 'uti' order made successful asks for the provider's numbers: two of them, and a
  // third if the order has no `number`. A failed one made successful asks for the reason alone.
  const confirms = service === 'uti' && to === 'success' && stateOf(order) === 'pending';
  return {
    title: `Make this ${to === 'success' ? 'successful' : 'failed'}`,
    question: `${name} · ${formatMoney(amount)} · order ${order_id} of ${username}, now ${status}`,
    effect: effectOf(service, order, to),
    action: `Make ${to}`,
    danger: to === 'failed',
    fields: [...(confirms ? providerNumbers(order) : []), reasonField(100)],
    // The typed fields are spread first, so none of them can replace the service, the order or the
    // target. `seen` is the raw status on which the decision was made.
    run: (typed) => told('svc_force', { ...typed, service, id, status: to, seen: status }),
  };
}
