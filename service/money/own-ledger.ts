import { forced_key } from '../database/forced-key.ts';

/** The ledger as `p`, for days of one account. Left alone, the database may read everybody's rows, or those of all time. */
export const own_ledger = async () => `paymentreq p ${await forced_key('paymentreq', 'idx_pr_user_sums')}`;

/** The same for everybody's movements of a few modes. */
export const ledger_by_mode = async () =>
  `paymentreq p ${await forced_key('paymentreq', 'idx_pr_mode_sums')}`;

/** And for days of everybody's. */
export const ledger_by_day = async () => `paymentreq p ${await forced_key('paymentreq', 'idx_pr_date_sums')}`;

/** In SQL, what a row of `recharges` saved its shop. Where the customer pays a charge on top, nothing is lost. */
export const SAVED = 'GREATEST(amount - debit_amt, 0)';
