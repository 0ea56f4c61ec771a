import type { LedgerMode } from '../../contract/ledger-modes.ts';
import { type Paise, paise } from '../../contract/money.ts';
import type { Row } from '../database/sql.ts';
import { type Account, account_by_id, account_by_username } from '../frame/account.ts';
import { ApiException } from '../frame/errors.ts';
import type { Owner } from './ledger.ts';

export type FinalState = 'success' | 'failed';
export type OrderState = 'pending' | FinalState;

/**
 * How a room keeps its orders. Paying for one (pay-order.ts), ending it (order-life.ts) and the rules of the
 * books (books.ts) all follow from this.
 */
export type OrderKind = {
  /** It has the columns `status` and `order_id`, the second with a unique key. */
  table: string;
  /** The column that names the buyer: `user_id` by his number, `user` by his user name. */
  owner: 'user_id' | 'user';
  /** The column that holds what he paid. */
  price: string;
  /** The words of `status` that mean each state; the first is the one that is written. */
  words: Record<OrderState, readonly [string, ...string[]]>;
  /** The ledger's mode of the debit. */
  mode: LedgerMode;
  /** The mode of refunds and later charges, where it is not the one that the order was debited under. */
  refund_mode?: LedgerMode;
  /** What stands before the order id in the reference of the debit and of the shares. A refund always has "TXN". */
  prefix: { debit: 'TXN' | 'INS' | ''; shares: 'TXN' | '' };
  /** The chain may have been paid while the order still waits. */
  early_shares?: true;
};

/** An order as far as its money goes. */
export type PaidOrder<Buyer extends Owner = Owner> = {
  kind: OrderKind;
  order_id: string;
  owner: Buyer;
  price: Paise;
};

/** The order in a row of the kind's table; nothing when its buyer's account is gone. */
export async function paid_order(kind: OrderKind, row: Row): Promise<PaidOrder<Account> | undefined> {
  const owner = await (kind.owner === 'user_id'
    ? account_by_id(Number(row.user_id))
    : account_by_username(String(row.user)));
  return owner && { kind, order_id: String(row.order_id), owner, price: paise(row[kind.price]) };
}

/** The same for whoever ends it, since its money needs a wallet to go to. */
export async function order_with_buyer(kind: OrderKind, row: Row): Promise<PaidOrder<Account>> {
  const order = await paid_order(kind, row);
  if (order) return order;
  throw new ApiException('The user of this order was not found.', 'NOT_FOUND', 404);
}

const STATES = ['pending', 'success', 'failed'] as const;

/** What a word of `status` means, whatever its letter case; nothing for one that the kind does not know. */
export const order_state = ({ words }: Pick<OrderKind, 'words'>, status: string): OrderState | undefined =>
  STATES.find((state) => words[state].some((word) => word.toLowerCase() === status.toLowerCase()));

/** The same for whoever wants to change it. An older portal has words of its own, such as "Refund". */
export function changeable_state(kind: Pick<OrderKind, 'words'>, status: string): OrderState {
  const state = order_state(kind, status);
  if (state) return state;
  throw new ApiException(
    `This order is "${status}". Only pending, success or failed orders can be changed.`,
    'BAD_STATE',
  );
}
