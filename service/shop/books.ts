/*
 * Checks the shop's payouts against the ledger: each rule pairs a sentence with a query for the
 * records that contradict it, so an empty result means the rule holds.
 */
import type { Rule } from '../money/books.ts';
import { CL_MODE } from './payouts.ts';

/**
 * Needs an outer query that names cl_txn t: sale 12 finds its credits under the reference CL12.
 */
const CREDITS = `paymentreq l WHERE l.reference = CONCAT('CL', t.id) AND l.mode = '${CL_MODE}' AND l.type = 'credit'`;

/**
 * SUM over no credits is NULL, which <=> 1 turns into false, so a missing credit is reported just
 * like a doubled one, which sums to 2.
 */
export const SHOP_RULES: Rule[] = [
  {
    says: 'A paid sale of the shop has one credit of its share to its member',
    broken_by: `
      SELECT t.id, t.share, u.username FROM cl_txn t JOIN loginusers u ON u.id = t.user_id
      WHERE t.credited = 1 AND NOT (SELECT SUM(l.user = u.username AND l.amount = t.share) FROM ${CREDITS}) <=> 1`,
  },
  {
    says: 'Every other credit for a sale of the shop is one team share',
    broken_by: `
      SELECT t.id, (SELECT COUNT(*) FROM ${CREDITS}) AS credits,
        (t.credited = 1) + (SELECT COUNT(*) FROM cl_up WHERE txn_id = t.id) AS shares
      FROM cl_txn t WHERE t.credited <> 0 HAVING credits <> shares`,
  },
  {
    says: 'A team share of the shop was credited as it is recorded',
    broken_by: `
      SELECT t.id, up.username, up.amount FROM cl_up up JOIN cl_txn t ON t.id = up.txn_id
      JOIN loginusers u ON u.id = up.user_id
      WHERE NOT (SELECT SUM(l.user = u.username AND l.amount = up.amount) FROM ${CREDITS}) <=> 1`,
  },
  {
    says: 'Nobody was paid for a sale of the shop that is not settled',
    broken_by: `SELECT t.id, t.status FROM cl_txn t WHERE t.credited = 0 AND EXISTS(SELECT 1 FROM ${CREDITS})`,
  },
];
