/*
 * Builds the invoice for one successful credit to a wallet, whether paid online, loaded by the
 * office or transferred by another member. The ledger row gives the amounts and the source, and
 * the account it belongs to gives the parties.
 */
import type { AddMoneyInvoice, LedgerEntry } from '../../../contract/wallet-desk.ts';
import { invoice_parties } from '../../accounts/site-card.ts';
import { fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { ApiException, out } from '../../frame/answer.ts';
import { param_int } from '../../frame/input.ts';
import { balance_pair } from '../../money/balances.ts';
import { LOADED_BY_OFFICE } from './filter.ts';

/** The paper for money that was added to a wallet. */
export async function addmoney_invoice() {
  // The order of the cases matters: the last takes whatever PORTAL credit is not the office's.
  const entry = await fetch_one<LedgerEntry & { gateway: string }>(
    `SELECT id, date_time, user, amount, balance, reference, orderid,
       CASE WHEN mode = 'ONLINE' THEN bank WHEN ${LOADED_BY_OFFICE} THEN 'Loaded by office'
         ELSE CONCAT('Transfer from ', bank) END AS gateway
     FROM paymentreq WHERE id = ? AND mode IN ('ONLINE', 'PORTAL') AND type = 'credit' AND status = 'success'`,
    [param_int('id')],
  );
  const owner = entry && (await account_by_username(entry.user));
  // An unknown id, an entry of another kind and an owner without an account all end here.
  if (!owner) throw new ApiException('Only money that was added to a wallet has an invoice.', 'NOT_FOUND');
  const { id, date_time, gateway, reference, orderid, amount, balance } = entry;
  // The stored balance is the one after the credit: 980 with a balance of 1500 opens at 520.
  const [opening, closing] = balance_pair('credit', amount, balance);
  const { user, site } = await invoice_parties(owner);
  return out(true, 'Successfully', {
    site,
    invoice_no: `INV-${String(id).padStart(8, '0')}`,
    date_time,
    user: { ...user, id: owner.username },
    gateway,
    reference,
    orderid: orderid ?? '',
    opening,
    amount,
    closing,
  } satisfies AddMoneyInvoice);
}
