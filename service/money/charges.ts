// What an order costs its buyer. Refunds and new charges follow the ledger, never the order's price blindly.

import { minus, NOTHING, type Paise, paise, plus } from '../../contract/money.ts';
import { fetch_all } from '../database/sql.ts';
import { lock_user, type Movement, wallet_move } from './ledger.ts';
import { refund_order } from './once.ts';
import type { PaidOrder } from './order-kind.ts';

type Charge = {
  /** What the order still costs its owner: debits less credits. */
  net: Paise;
  /** How many movements of his wallet belong to it. */
  rows: number;
  /** The service under which it is given back. */
  mode: string;
};

/** Some orders are debited under "TXN" and their id, others under the bare id. Locks the owner. */
async function order_net_charge({ kind, order_id, owner }: PaidOrder): Promise<Charge> {
  await lock_user(owner);
  const own = "user = ? AND mode <> 'COMMISSION' AND status = 'success'";
  // Each half has an index of its own; joined by OR they would have none. A UNION leaves an older portal's capitals.
  const rows = await fetch_all<{ type: string; amount: string; mode: string }>(
    `SELECT id, LOWER(type) AS type, amount, mode FROM paymentreq WHERE reference IN (?, ?) AND ${own}
     UNION SELECT id, LOWER(type), amount, mode FROM paymentreq WHERE orderid = ? AND ${own} ORDER BY id`,
    [`TXN${order_id}`, order_id, owner.username, order_id, owner.username],
  );
  const sum = (wanted: string) =>
    plus(NOTHING, ...rows.filter(({ type }) => type === wanted).map(({ amount }) => paise(amount)));
  return {
    net: minus(sum('debit'), sum('credit')),
    rows: rows.length,
    mode: kind.refund_mode ?? rows.find(({ type }) => type === 'debit')?.mode ?? kind.mode,
  };
}

const correct = ({ order_id, owner }: PaidOrder, movement: Omit<Movement, 'reference'>) =>
  wallet_move(owner, { ...movement, reference: `TXN${order_id}`, order_id });

/** Gives back what the order still costs its owner, inside the transaction that makes it fail. */
export async function refund_charge(order: PaidOrder, remark: string): Promise<Paise> {
  const { order_id, owner, price } = order;
  const { net, rows, mode } = await order_net_charge(order);
  // Orders older than the ledger know their price only by themselves.
  if (rows === 0) return (await refund_order(owner, price, order_id, mode, remark)) ? price : NOTHING;
  if (net <= 0) return NOTHING;
  await correct(order, { type: 'credit', amount: net, mode, remark });
  return net;
}

/** A refunded order is paid for once more, inside the transaction that makes it succeed; any other costs nothing again. */
export async function charge_again(order: PaidOrder, remark: string): Promise<Paise> {
  const { net, rows, mode } = await order_net_charge(order);
  const missing = rows === 0 ? NOTHING : minus(order.price, net > 0 ? net : NOTHING);
  if (missing <= 0) return NOTHING;
  await correct(order, { type: 'debit', amount: missing, mode, remark });
  return missing;
}
