import { ORDER_SERVICES, type OrderService } from '../../../contract/uti.ts';
import type { Row } from '../../database/sql.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { cut, first_capital } from '../../frame/text.ts';
import { changeable_state, order_with_buyer } from '../../money/order-kind.ts';
import { by_now, force_order } from '../../money/order-life.ts';
import { tell_buyer } from '../../money/order-news.ts';
import { svc_def } from './services.ts';

export const changed_meanwhile = async (order: Parameters<typeof by_now>[0]) =>
  new ApiException(
    `This order was changed by someone else just now. Reload the list and look again. It ${await by_now(order)}.`,
    'CHANGED',
  );

export const admin_remark = (target: string, note = ''): string =>
  `${first_capital(target)} (set by admin)${note && `: ${note}`}`;

/**
 * What the provider's panel calls the payment, the application and the order. The last one is missing here only where
 * the first answer was lost; receipt and documents are asked for by it.
 */
type Numbers = Record<'pay_ref_no' | 'application_no' | 'txn_id', string>;

function checked({ txn_id, ...needed }: Numbers, row: Row) {
  const texts = Object.values(needed);
  if (texts.includes('') || [...texts, txn_id].some((text) => text.length > 60))
    throw bad_input('Enter the payment ref no. and the application no. (60 characters at most).');
  return row.txn_id ? needed : { ...needed, txn_id };
}

/** The administrator gives an order its end, whatever the provider says. Tells what happened to the money. */
export async function admin_force_service(key: string, row: Row, to: string, note: string, numbers: Numbers) {
  const service = svc_def(key);
  if (!service || (to !== 'success' && to !== 'failed')) throw bad_input('Choose success or failed.');
  const status = String(row.status);
  const from = changeable_state(service.kind, status);
  if (to === 'success' && status.toLowerCase() === 'objection')
    throw new ApiException(
      'This application has an objection. Use "Clear objection" to make it successful again.',
      'BAD_STATE',
    );
  if (from === to) throw new ApiException(`This order is already ${to}.`, 'NO_CHANGE');
  const order = await order_with_buyer(service.kind, row);

  const confirmed = key === 'uti' && from === 'pending' && to === 'success' ? checked(numbers, row) : {};
  const { label } = ORDER_SERVICES[key as OrderService];
  const remark = admin_remark(to, cut(note.trim(), 100));
  const done = await force_order(order, {
    from,
    to,
    set: key === 'uti' ? confirmed : { remark },
    shares: to === 'success' ? await service.shares(order, { ...row, ...confirmed }) : undefined,
    refund: `${label} refund (admin), ${order.order_id}`,
    charge: `${label} charged again (admin), ${order.order_id}`,
  });
  if (!done) throw await changed_meanwhile(order);
  if (from === 'pending') service.ended?.(order.owner, row, to, remark);
  // The PAN itself is still awaited there.
  if (to === 'success' && key !== 'find') await tell_buyer(order, 'successful');
  return done;
}
