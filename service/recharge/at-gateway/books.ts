/*
 * Declares the rule that a finished intent has a successful top-up and an order of the same user,
 * as SQL that returns the offenders.
 */
import type { Rule } from '../../money/books.ts';

/**
 * The left joins keep intents whose top-up is missing; for those, `<=>` yields 0 where `=` would
 * yield NULL and hide the row.
 */
export const INTENT_RULES: Rule[] = [
  {
    says: 'A recharge that was paid at a gateway and is done has a credited top-up and its order',
    broken_by: `
      SELECT i.intent_id, p.status AS top_up, r.order_id FROM recharge_intents i
      LEFT JOIN paymentreq p ON p.orderid = i.pay_order AND p.user = i.username AND p.mode = 'ONLINE'
      LEFT JOIN recharges r ON r.order_id = i.recharge_order AND r.user_id = i.user_id
      WHERE i.state = 'done' AND (NOT p.status <=> 'success' OR r.id IS NULL)`,
  },
];
