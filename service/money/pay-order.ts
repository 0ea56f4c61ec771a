import { minus, type Paise, paise, plus, rupees } from '../../contract/money.ts';
import { is_duplicate } from '../database/connection.ts';
import { insertion } from '../database/insertion.ts';
import { is_shared } from '../database/shared-tables.ts';
import { atomic, insert, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { lock_user, type Owner, wallet_move } from './ledger.ts';
import type { OrderKind, PaidOrder } from './order-kind.ts';

/** The buyer's whole wallet before and after the debit. */
type Debited = { order_id: string; old_balance: Paise; balance: Paise };

type Purchase = {
  /** The id that the order must have, or how to draw one. */
  order_id: string | (() => string);
  price: Paise;
  /** For the wallet's history. */
  remark: string;
  counterparty?: string;
  /** Runs under the buyer's lock before anything is written, and throws to refuse: for limits that two taps must not both pass. */
  check?: () => Promise<unknown>;
  /** The order's own columns; id, buyer, price and status are added. */
  row: (debited: Debited) => Row;
  /** Writes what else must exist exactly when the order does. */
  also?: (debited: Debited) => Promise<unknown>;
};

/** Thrown by `check` in place of a second payment: the request has been here before, and only its answer was lost. */
export class Repeated extends Error {
  /** The row of what it bought. */
  readonly order: Row;
  constructor(order: Row) {
    super('Repeated request');
    this.order = order;
  }
}

/** `id` is the number of its row, and `balance` by now what the buyer can still spend: that is what his wallet shows. */
export type NewOrder = PaidOrder & Debited & { id: number };

type Buyer = Owner & Partial<Pick<Account, 'backup_balance'>>;

const TRIES = 5;

/**
 * Takes the money and writes the pending order, both or neither. A drawn id that is taken is drawn again,
 * in a new transaction: so call this outside of one.
 */
export async function pay_for_order(kind: OrderKind, buyer: Buyer, purchase: Purchase): Promise<NewOrder> {
  const { order_id } = purchase;
  if (typeof order_id === 'string') return pay(kind, buyer, purchase, order_id);
  for (let tried = 1; ; tried++) {
    try {
      return await pay(kind, buyer, purchase, order_id());
    } catch (error) {
      if (!is_duplicate(error) || tried === TRIES) throw error;
    }
  }
}

const pay = (kind: OrderKind, owner: Buyer, purchase: Purchase, order_id: string): Promise<NewOrder> =>
  atomic(async () => {
    const { price, remark, counterparty, check, row, also } = purchase;
    if (check) {
      await lock_user(owner);
      await check();
    }
    const balance = await wallet_move(owner, {
      type: 'debit',
      amount: price,
      mode: kind.mode,
      reference: kind.prefix.debit + order_id,
      remark,
      order_id,
      counterparty,
    });
    const debited = { order_id, old_balance: plus(balance, price), balance };
    const id = await insert(
      ...insertion(kind.table, {
        ...row(debited),
        order_id,
        [kind.owner]: kind.owner === 'user_id' ? owner.id : owner.username,
        [kind.price]: rupees(price),
        status: kind.words.pending[0],
        ...(is_shared(kind.table) && { ours: 1 }),
      }),
    );
    await also?.(debited);
    const spendable = minus(balance, paise(owner.backup_balance ?? 0));
    return { kind, owner, price, id, ...debited, balance: spendable };
  });
