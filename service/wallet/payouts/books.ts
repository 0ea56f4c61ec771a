import type { Rule } from '../../money/books.ts';

export const PAYOUT_RULES: Rule[] = [
  {
    says: 'A rejected payout came back once, and no other did',
    // A paid one has the bank's UTR as its reference, and its first one still as its order id.
    broken_by: `
      SELECT p.orderid, p.status, p.amount, COALESCE((
        SELECT SUM(r.amount) FROM paymentreq r
        WHERE r.reference = CONCAT('REF', COALESCE(p.orderid, p.reference)) AND r.mode = 'PAYOUT' AND r.type = 'credit'
      ), 0) AS returned
      FROM paymentreq p WHERE p.mode = 'PAYOUT' AND p.type = 'debit'
      HAVING returned <> IF(p.status = 'failed', p.amount, 0)`,
  },
];
