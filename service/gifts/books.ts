/*
 * Adds to the common order rules one that holds a successful gift order's stored credits against
 * its commission lines.
 */
import { order_rules, type Rule } from '../money/books.ts';
import { GIFT_ORDERS } from './orders/order.ts';

const PAID = `paymentreq l WHERE l.reference = CONCAT('TXN', o.order_id) AND l.mode = 'COMMISSION'`;

/**
 * With a NULL credits_json the COALESCE gives 0, so one commission line is enough to break the
 * rule.
 */
export const GIFT_RULES: Rule[] = [
  ...order_rules(GIFT_ORDERS),
  {
    says: 'A successful gift order has paid exactly its stored credits',
    broken_by: `
      SELECT o.order_id, o.credits_json, (SELECT COUNT(*) FROM ${PAID}) AS paid, (
        SELECT COUNT(*) FROM ${PAID} AND l.type = 'credit'
          AND JSON_CONTAINS(o.credits_json, JSON_OBJECT('to', l.user, 'amount', l.amount))) AS as_stored
      FROM gift_orders o WHERE o.status = 'success'
      HAVING paid <> as_stored OR paid <> COALESCE(JSON_LENGTH(credits_json), 0)`,
  },
];
