import { type Paise, paise } from '../../contract/money.ts';
import { atomic, exists, fetch_value } from '../database/sql.ts';
import { lock_user, type Movement, type Owner, SIGNED_AMOUNT, wallet_move } from './ledger.ts';

type Credit = Omit<Movement, 'type'>;

const already_credited = (reference: string, mode: string, username: string): Promise<boolean> =>
  exists(
    `paymentreq WHERE reference = ? AND mode = ? AND user = ? AND type = 'credit' AND status = 'success'`,
    [reference, mode, username],
  );

/** What the account still holds of the credits under this reference and mode. */
async function net_credit(reference: string, mode: string, username: string): Promise<Paise> {
  const net = await fetch_value(
    `SELECT SUM(${SIGNED_AMOUNT}) FROM paymentreq
     WHERE reference = ? AND mode = ? AND user = ? AND status = 'success'`,
    [reference, mode, username],
  );
  return paise(net ?? 0);
}

/** Locks the recipient first, so that of two calls at once the second sees the first one's row. */
const credit_unless = (account: Owner, credit: Credit, settled: () => Promise<boolean>): Promise<boolean> =>
  atomic(async () => {
    if (credit.amount <= 0) return false;
    await lock_user(account);
    if (await settled()) return false;
    await wallet_move(account, { ...credit, type: 'credit' });
    return true;
  });

/** Credits at most once for a reference, mode and account; tells whether it paid. */
export const credit_once = (account: Owner, credit: Credit): Promise<boolean> =>
  credit_unless(account, credit, () => already_credited(credit.reference, credit.mode, account.username));

/** Credits again when what was paid before has been taken back. */
export const credit_if_net_zero = (account: Owner, credit: Credit): Promise<boolean> =>
  credit_unless(
    account,
    credit,
    async () => (await net_credit(credit.reference, credit.mode, account.username)) > 0,
  );

/** Gives an order's money back once, whichever mode an earlier refund was written under. */
export const refund_order = (
  account: Owner,
  amount: Paise,
  order_id: string,
  mode: string,
  remark: string,
): Promise<boolean> =>
  credit_unless(account, { amount, mode, reference: `TXN${order_id}`, remark, order_id }, () =>
    exists(
      `paymentreq
         WHERE reference = ? AND user = ? AND type = 'credit' AND status = 'success' AND mode <> 'COMMISSION'`,
      [`TXN${order_id}`, account.username],
    ),
  );
