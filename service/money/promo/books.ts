/*
 * Two queries hold promo uses, used claims and ledger credits against each other; each returns the
 * rows that break its rule, so an empty result means that the books agree.
 */
import type { Rule } from '../books.ts';

/**
 * A missing credit leaves `moved` NULL and a second one lengthens it; `<=>` makes both a plain
 * mismatch, where `=` on NULL would hide the row.
 */
export const PROMO_RULES: Rule[] = [
  {
    says: 'A use of a promotion code has one credit of its bonus and one used claim',
    broken_by: `
      SELECT u.code, u.order_id, u.bonus, c.state, (
        SELECT GROUP_CONCAT(l.type, ' ', l.user, ' ', l.amount) FROM paymentreq l
        WHERE l.reference = CONCAT('PROMO', u.claim_id) AND l.mode = 'PROMO') AS moved, u.username
      FROM promo_uses u LEFT JOIN promo_claims c ON c.id = u.claim_id
      HAVING NOT (state <=> 'used' AND moved <=> CONCAT('credit ', username, ' ', bonus))`,
  },
  {
    says: 'A used claim has its use',
    broken_by: `
      SELECT c.id, c.user_id FROM promo_claims c LEFT JOIN promo_uses u ON u.claim_id = c.id
      WHERE c.state = 'used' AND u.id IS NULL`,
  },
];
