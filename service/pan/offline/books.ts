/*
 * Adds a check of correction fees to the usual order rules of paam_apps. Each row its query finds
 * is a breach: without its leading TXN, a credit TXN7H1 is grouped with the debit 7H1.
 */
import { order_rules, type Rule } from '../../money/books.ts';
import { OFFLINE_APPLICATIONS } from './applications.ts';

export const PAN_OFFLINE_RULES: Rule[] = [
  ...order_rules(OFFLINE_APPLICATIONS),
  {
    says: 'The fee for a correction of paam_apps is taken once, and comes back whole or not at all',
    broken_by: `
      SELECT TRIM(LEADING 'TXN' FROM reference) AS correction, SUM(type = 'debit') AS taken,
        SUM(type = 'credit') AS returned, MAX(amount) - MIN(amount) AS difference
      FROM paymentreq WHERE mode = '${OFFLINE_APPLICATIONS.mode}' AND status = 'success' AND reference LIKE '%H%'
      GROUP BY correction HAVING taken <> 1 OR returned > 1 OR difference <> 0`,
  },
];
