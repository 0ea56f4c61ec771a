import { minus, NOTHING, type Paise, paise, plus, short_rupees } from '../../contract/money.ts';
import { atomic, fetch_all, fetch_value } from '../database/sql.ts';
import { account_by_username } from '../frame/account.ts';
import { ApiException } from '../frame/errors.ts';
import { log } from '../frame/log.ts';
import { lock_user, type Owner, SIGNED_AMOUNT, wallet_move } from '../money/ledger.ts';
import { refund_order } from '../money/once.ts';
import { sale_words } from '../money/sale-words.ts';
import type { Order } from './orders.ts';

type Charge = {
  /** What the order still costs its owner: debits less credits. */
  net: Paise;
  /** How many movements of his wallet belong to it. */
  rows: number;
  /** The service under which it was charged, and is given back. */
  mode: string;
};

/** A recharge is debited under "TXN" and its id, a bill under the bare id. Ask under the owner's lock. */
export async function order_net_charge(order_id: string, username: string): Promise<Charge> {
  const own = "user = ? AND mode <> 'COMMISSION' AND status = 'success'";
  // Each half has an index of its own; joined by OR they would have none.
  const rows = await fetch_all<{ type: string; amount: string; mode: string }>(
    `SELECT id, type, amount, mode FROM paymentreq WHERE reference IN (?, ?) AND ${own}
     UNION SELECT id, type, amount, mode FROM paymentreq WHERE orderid = ? AND ${own} ORDER BY id`,
    [`TXN${order_id}`, order_id, username, order_id, username],
  );
  const sum = (wanted: string) =>
    plus(NOTHING, ...rows.filter(({ type }) => type === wanted).map(({ amount }) => paise(amount)));
  return {
    net: minus(sum('debit'), sum('credit')),
    rows: rows.length,
    mode: rows.find(({ type }) => type === 'debit')?.mode ?? 'RECHARGE',
  };
}

/** Gives back what the order still costs its owner, inside the transaction that makes it fail. */
export async function refund_charge(
  owner: Owner,
  order: Pick<Order, 'order_id' | 'debit_amt'>,
  remark: string,
): Promise<Paise> {
  const { order_id } = order;
  await lock_user(owner);
  const { net, rows, mode } = await order_net_charge(order_id, owner.username);
  if (rows === 0) {
    // Orders older than the ledger know their price only by themselves.
    const price = paise(order.debit_amt);
    return (await refund_order(owner, price, order_id, mode, remark)) ? price : NOTHING;
  }
  if (net <= 0) return NOTHING;
  await wallet_move(owner, {
    type: 'credit',
    amount: net,
    mode,
    reference: `TXN${order_id}`,
    remark,
    order_id,
  });
  return net;
}

const COMMISSIONS = `FROM paymentreq WHERE reference = ? AND mode = 'COMMISSION' AND status = 'success'`;
const STILL_CREDITED = `SUM(${SIGNED_AMOUNT})`;

/** Takes back what the accounts above the seller still hold of an order, whatever their rates are now. */
export async function reverse_commission(
  order_id: string,
  number: string,
  operator: string,
  amount: Paise,
): Promise<void> {
  const reference = `TXN${order_id}`;
  // In the order in which they were paid: from the seller upwards.
  const earned = await fetch_all<{ user: string; bank: string }>(
    `SELECT user, bank ${COMMISSIONS} GROUP BY user, bank HAVING ${STILL_CREDITED} > 0 ORDER BY MIN(id)`,
    [reference],
  );
  for (const { user, bank } of earned) {
    const account = await account_by_username(user);
    if (!account) continue;
    await atomic(async () => {
      await lock_user(account);
      const held = await fetch_value(`SELECT ${STILL_CREDITED} ${COMMISSIONS} AND user = ? AND bank = ?`, [
        reference,
        user,
        bank,
      ]);
      const taken = paise(held ?? 0);
      if (taken <= 0) return;
      const remark = `Rs.${short_rupees(taken)}, Reverse Commission, ${sale_words(number, operator, amount)}`;
      await wallet_move(
        account,
        { type: 'debit', amount: taken, mode: 'COMMISSION', reference, remark, counterparty: bank },
        { enforce_balance: false },
      );
    }).catch((error) => {
      // Nothing is taken from an account that has not paid its activation; the seller gets his refund all the same.
      if (!(error instanceof ApiException && error.errorCode === 'ACTIVATION_REQUIRED')) throw error;
      log('recharge', `${order_id}: ${user} keeps his commission, since his activation is not paid`);
    });
  }
}
