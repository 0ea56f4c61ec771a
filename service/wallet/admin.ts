/*
 * Builds the table of wallet actions for the console. Six are passed on as they are, while
 * wallet_check and wallet_settle are wrapped so that each call hands them the after_credit given
 * here.
 */
import type { Actions } from '../frame/endpoint.ts';
import { addmoney_invoice } from './ledger-report/invoice.ts';
import { ledger_report } from './ledger-report/report.ts';
import { payout_decide, payout_list } from './payouts/desk.ts';
import type { AfterCredit } from './top-ups/credit.ts';
import { wallet_check, wallet_pending, wallet_settle, wallet_why } from './top-ups/desk.ts';

/** The console's actions about money that comes into the wallets and leaves them. */
export const wallet_admin = (after_credit: AfterCredit): Actions => ({
  addmoney_invoice,
  ledger_report,
  payout_decide,
  payout_list,
  wallet_check: () => wallet_check(after_credit),
  wallet_pending,
  wallet_settle: () => wallet_settle(after_credit),
  wallet_why,
});
