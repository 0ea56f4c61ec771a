// What those above the seller get of an order. Who earns how much is each service's own rule.

import { type Paise, paise, short_rupees } from '../../contract/money.ts';
import { atomic, fetch_all, fetch_value } from '../database/sql.ts';
import { type Write, write_all } from '../database/writes.ts';
import { account_by_username } from '../frame/account.ts';
import { ApiException } from '../frame/errors.ts';
import { log } from '../frame/log.ts';
import { crediting, lock_user, type Movement, type Owner, SIGNED_AMOUNT, wallet_move } from './ledger.ts';
import { credit_if_net_zero } from './once.ts';
import type { PaidOrder } from './order-kind.ts';

/** What one account earns, and through whom below it. Lists of them run from the seller upwards. */
export type Share = { to: Owner; through: string; amount: Paise; remark: string };

type Named = Pick<PaidOrder, 'kind' | 'order_id'>;

const credit = ({ kind, order_id }: Named, { amount, through, remark }: Share): Movement => ({
  type: 'credit',
  amount,
  mode: 'COMMISSION',
  reference: kind.prefix.shares + order_id,
  order_id,
  counterparty: through,
  remark,
});

/** For the transaction that moves an order out of pending: that happens once, so nobody needs to be asked whether he was paid. */
export const first_shares = (order: Named, shares: Share[]): Write[] =>
  crediting(shares.filter(({ amount }) => amount > 0).map((share) => [share.to, credit(order, share)]));

/** Pays the shares of an order that may have paid before, to those who hold nothing of it now. */
export async function distribute_commission(order: Named, shares: Share[]): Promise<void> {
  for (const share of shares) await credit_if_net_zero(share.to, credit(order, share));
}

const COMMISSIONS = "mode = 'COMMISSION' AND status = 'success'";
const STILL_CREDITED = `SUM(${SIGNED_AMOUNT})`;

/** Nothing is taken from an account that has not paid its activation; the seller gets his refund all the same. */
export const kept_by_newcomer = (order_id: string, user: string) => (error: unknown) => {
  if (!(error instanceof ApiException && error.errorCode === 'ACTIVATION_REQUIRED')) throw error;
  log('commission', `${order_id}: ${user} keeps his commission, since his activation is not paid`);
};

type Earned = { reference: string; user: string; bank: string };

/** What the accounts above the seller still hold of an order, in the order in which they were paid: from him upwards. */
const still_held = ({ kind, order_id }: Named) =>
  fetch_all<Earned>(
    `SELECT reference, user, bank FROM paymentreq WHERE reference IN (?, ?) AND ${COMMISSIONS}
     GROUP BY reference, user, bank HAVING ${STILL_CREDITED} > 0 ORDER BY MIN(id)`,
    [`TXN${order_id}`, kind.prefix.shares + order_id],
  );

/**
 * For the transaction that moves an order out of pending whose chain may have been paid when it was accepted. That was
 * the whole of it, also for who has joined the chain since or would get more at today's prices.
 */
export async function shares_unless_paid(order: Named, shares: Share[]): Promise<void> {
  if ((await still_held(order)).length === 0) await write_all(first_shares(order, shares));
}

/** Takes back what the accounts above the seller still hold of an order, whatever their rates are now. True if they held any. */
export async function reverse_commission(order: Named, about: string): Promise<boolean> {
  const earned = await still_held(order);
  for (const share of earned)
    await take_back(share, about).catch(kept_by_newcomer(order.order_id, share.user));
  return earned.length > 0;
}

async function take_back({ reference, user, bank }: Earned, about: string): Promise<void> {
  const account = await account_by_username(user);
  if (!account) return;
  await atomic(async () => {
    await lock_user(account);
    const held = await fetch_value(
      `SELECT ${STILL_CREDITED} FROM paymentreq WHERE reference = ? AND ${COMMISSIONS} AND user = ? AND bank = ?`,
      [reference, user, bank],
    );
    const amount = paise(held ?? 0);
    if (amount <= 0) return;
    const remark = `Rs.${short_rupees(amount)}, Reverse Commission, ${about}`;
    await wallet_move(
      account,
      { type: 'debit', amount, mode: 'COMMISSION', reference, remark, counterparty: bank },
      { enforce_balance: false },
    );
  });
}
