/*
 * Builds the dialogs with which an administrator settles a waiting order or clears a PSA request.
 * Each builder turns one row into a Decision whose question names the order or the member. Its run
 * comes from doing, so making a Decision sends nothing; the admin action is called only when run
 * is, and the text that run returns reports the success.
 */
import type { ServiceOrder, WaitingPsa } from '../../../contract/uti.ts';
import { formatMoney } from '../../kit/format.ts';
import type { Decision } from '../../office/DecisionSheet.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { providerNumbers, refundWarning } from '../../uti/desk/decisions.ts';

/**
 * The fixed fields are spread after the typed ones, so an answer typed in the dialog cannot
 * replace them: typed { id: 9 } with fields { id: 5 } sends id 5. If callAdmin rejects, the
 * rejection passes to the caller and the done text is not returned.
 */
const doing = (action: string, fields: object, done: string) => async (typed: object) => {
  await callAdmin(action, { ...typed, ...fields, _quiet: true });
  return done;
};

export const confirmApplication = (order: ServiceOrder): Decision => ({
  title: 'Make this successful',
  question: `Has the provider taken ${order.order_id}?`,
  effect:
    "Needs the provider's payment ref no. and application no., from its panel. The up-line commission is paid.",
  action: 'Make success',
  fields: providerNumbers(order),
  run: doing(
    'svc_force',
    { service: 'uti', id: order.id, status: 'success', note: 'from the waiting list' },
    'Marked successful. Commissions paid.',
  ),
});

export const refundOrder = (type: string, order: ServiceOrder): Decision => ({
  title: 'Refund this order',
  question: `Refund ${formatMoney(order.amount)} to ${order.username} and close ${order.order_id}?`,
  effect: refundWarning(type, order),
  action: 'Refund',
  danger: true,
  run: doing('service_refund', { type, id: order.id }, 'Refunded.'),
});

export const deliverTokens = ({ id, order_id }: ServiceOrder): Decision => ({
  title: 'Make this successful',
  question: `Mark ${order_id} as DELIVERED? The up-line commission will be paid.`,
  action: 'Make success',
  run: doing('coupon_resolve', { id, decision: 'success' }, 'Marked success.'),
});

/**
 * Uses the same admin action as deliverTokens; only the decision value differs. The order's own
 * remark takes the place of a fixed effect text.
 */
export const failTokens = ({ id, order_id, amount, username, remark }: ServiceOrder): Decision => ({
  title: 'Make this failed',
  question: `Mark ${order_id} as FAILED and refund ${formatMoney(amount)} to ${username}?`,
  effect: remark,
  action: 'Fail + refund',
  danger: true,
  run: doing('coupon_resolve', { id, decision: 'failed' }, 'Failed and refunded.'),
});

export const clearRequest = ({ id, of_partner, username }: WaitingPsa): Decision => ({
  title: 'Clear this request',
  question: `Clear the PSA request of ${username}? They can apply again.`,
  effect: 'The activation fee that is on hold goes back to their wallet.',
  action: 'Clear request',
  danger: true,
  run: doing('psa_reset', { id, of_partner }, 'Cleared.'),
});
