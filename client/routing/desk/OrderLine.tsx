import type { ReactNode } from 'react';
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';

/** The order that a dialog is about, so that nobody decides the wrong one. */
export const OrderLine = ({ order, children }: { order: DeskOrder; children: ReactNode }) => (
  <div className="text-dense">
    <p className="font-semibold tabular-nums">
      <GroupedNumber number={order.number} /> · {order.operator} · {formatMoney(order.amount)}
    </p>
    <p className="text-soft">order {order.order_id}</p>
    <p className="text-soft">
      {order.username ?? '?'} · {children}
    </p>
  </div>
);
