/*
 * Gathers the ledger rules for UTI orders: those that order_rules makes for PAN2 and COUPONS, and
 * two for agents' charges. The query of each of these two selects the charges that break it.
 * Related rows share the order id under another prefix: charge UTI123, refund and margins TXN123,
 * margins taken back RVC123.
 */
import { order_rules, type Rule } from '../money/books.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import { CHARGE } from './agents/uti-wallet.ts';
import { PAN2 } from './pan2/orders.ts';
import { COUPONS } from './tokens/orders.ts';

const under = (prefix: string) => `CONCAT('${prefix}', ${CHARGE.order_id})`;

const moved = (prefix: string, which: string) =>
  `COALESCE((SELECT SUM(IF(${which} AND status = 'success', ${SIGNED_AMOUNT}, 0))
     FROM paymentreq WHERE reference = ${under(prefix)}), 0)`;

/**
 * A margin row belongs to an account above the agent; the charged agent stands in its bank column.
 */
const MARGINS = "mode = 'COMMISSION' AND bank = p.user";

export const UTI_RULES: Rule[] = [
  ...order_rules(PAN2),
  ...order_rules(COUPONS),
  {
    says: 'A UTI charge stands once',
    broken_by: `SELECT p.user, p.reference, COUNT(*) AS charges FROM paymentreq p WHERE ${CHARGE.is}
      GROUP BY p.user, p.reference HAVING charges > 1`,
  },
  {
    says: 'A refunded UTI charge came back once and leaves no margin',
    broken_by: `SELECT p.user, p.reference, p.amount, ${moved('TXN', "mode <> 'COMMISSION' AND user = p.user")} AS returned,
        ${moved('TXN', MARGINS)} + ${moved('RVC', MARGINS)} AS margins
      FROM paymentreq p WHERE ${CHARGE.is} AND ${CHARGE.refunded} HAVING returned <> p.amount OR margins <> 0`,
  },
];
