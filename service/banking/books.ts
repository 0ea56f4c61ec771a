/*
 * Builds SQL checks that compare the fees and withdrawals of banking with the ledger. Each query
 * written here returns the rows that break its rule, so an empty result means the books agree.
 * `moved` nets the successful entries of one mode under a prefixed id: a debited fee of 100 counts
 * as -100, which `fee_rule` turns into 100 charged, and its refund brings that to 0.
 */
import { order_rules, type Rule } from '../money/books.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import { ACCOUNT_REQUESTS } from './accounts/requests.ts';

/** What the ledger's rows of one mode moved under a prefix and an id. */
const moved = (prefix: string, id: string, mode: string) =>
  `COALESCE((SELECT SUM(IF(l.mode = '${mode}' AND l.status = 'success', ${SIGNED_AMOUNT}, 0))
     FROM paymentreq l WHERE l.reference = CONCAT('${prefix}', ${id})), 0)`;

/** A fee is debited under one prefix and comes back under another. */
const fee_rule = (table: string, mode: string, debit: string, refund: string): Rule => ({
  says: `A failed agent of ${table} has his fee back once, any other paid it once`,
  broken_by: `
    SELECT username, status, fee, -${moved(debit, 'order_id', mode)} - ${moved(refund, 'order_id', mode)} AS charged
    FROM ${table} WHERE order_id <> '' HAVING charged <> IF(status = 'failed', 0, fee)`,
});

/**
 * A successful withdrawal of 2000.00 with a pool of 6.60 passes when 2000.00 was credited and 5.28
 * shared.
 */
export const BANKING_RULES: Rule[] = [
  ...order_rules(ACCOUNT_REQUESTS),
  fee_rule('imb_agents', 'BANKAGENT', '', 'REF'),
  fee_rule('p2n_agents', 'UPIATM', 'ATM', 'TXN'),
  {
    says: "A bank agent's fee is earned only when he is onboarded, and once",
    broken_by: `
      SELECT username, status, fee, ${moved('TXN', 'order_id', 'COMMISSION')} AS earned
      FROM imb_agents HAVING earned NOT IN (0, IF(status = 'success', fee, 0))`,
  },
  {
    says: 'A successful withdrawal was credited once and paid out at most its pool, any other moved nothing',
    broken_by: `
      SELECT request_id, w.status, w.amount, pool, ${moved('TXN', 'request_id', 'UPIATM')} AS credited,
        ${moved('TXN', 'request_id', 'COMMISSION')} AS shared
      FROM p2n_withdrawals w
      HAVING credited <> IF(status = 'Success', amount, 0) OR shared NOT BETWEEN 0 AND IF(status = 'Success', pool, 0)`,
  },
];
