import { MKBILL_TYPE } from '../../contract/bills.ts';
import type { Rule } from '../money/books.ts';

/** Beside these, bills keep the rules of the recharges, whose table they share. */
export const BILL_RULES: Rule[] = [
  {
    says: 'An order of the catalogue pays no commission',
    broken_by: `
      SELECT o.order_id, (
        SELECT l.user FROM paymentreq l
        WHERE l.reference = CONCAT('TXN', o.order_id) AND l.mode = 'COMMISSION' LIMIT 1) AS earner
      FROM recharges o WHERE o.operator_type = '${MKBILL_TYPE}' HAVING earner IS NOT NULL`,
  },
];
