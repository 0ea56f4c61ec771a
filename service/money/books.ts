import { fetch_all, type Row } from '../database/sql.ts';
import { SIGNED_AMOUNT } from './ledger.ts';

/** A rule that holds in every database at rest, and the statement that finds what breaks it. */
type Rule = { says: string; broken_by: string };

/** The rows that moved money: a payout leaves the wallet when it is asked for, a top-up comes when it is confirmed. */
const MOVED = `(status = 'success' OR (mode = 'PAYOUT' AND type = 'debit'))`;

/**
 * What each order took from its owner in the end, and what it paid those above him.
 * A recharge is debited under "TXN" and its id, a bill under the bare id.
 */
const ORDERS = `
  SELECT o.order_id, o.status, o.debit_amt, u.username, COALESCE(SUM(l.charged), 0) AS charged
  FROM recharges o JOIN loginusers u ON u.id = o.user_id
  LEFT JOIN (
    SELECT user, IF(reference LIKE 'TXN%', SUBSTRING(reference, 4), reference) AS order_id, -SUM(${SIGNED_AMOUNT}) AS charged
    FROM paymentreq WHERE status = 'success' AND mode <> 'COMMISSION' GROUP BY 1, 2
  ) l ON l.order_id = o.order_id AND l.user = u.username
  GROUP BY o.id`;

const COMMISSIONS = `
  SELECT o.order_id, o.status, c.user, c.net, c.paid
  FROM recharges o JOIN (
    SELECT SUBSTRING(reference, 4) AS order_id, user, SUM(${SIGNED_AMOUNT}) AS net,
      SUM(IF(type = 'credit', 1, -1)) AS paid
    FROM paymentreq WHERE mode = 'COMMISSION' AND status = 'success' AND reference LIKE 'TXN%' GROUP BY 1, 2
  ) c ON c.order_id = o.order_id`;

const RULES: Rule[] = [
  {
    says: "An account's balance is the sum of its ledger",
    broken_by: `
      SELECT u.username, u.balance, COALESCE(l.total, 0) AS ledger
      FROM loginusers u LEFT JOIN (
        SELECT user, SUM(${SIGNED_AMOUNT}) AS total FROM paymentreq WHERE ${MOVED} GROUP BY user
      ) l ON l.user = u.username
      WHERE u.balance <> COALESCE(l.total, 0)`,
  },
  {
    says: 'A movement has an amount above 0 and an owner',
    broken_by: `
      SELECT l.id, l.user, l.amount FROM paymentreq l LEFT JOIN loginusers u ON u.username = l.user
      WHERE l.amount <= 0 OR u.id IS NULL`,
  },
  {
    says: 'A failed order has its money back, once',
    broken_by: `SELECT * FROM (${ORDERS}) o WHERE status = 'failed' AND charged <> 0`,
  },
  {
    says: 'An order that succeeded or still waits was paid for, once',
    broken_by: `SELECT * FROM (${ORDERS}) o WHERE status IN ('success', 'pending') AND charged <> debit_amt`,
  },
  {
    says: 'Commissions stand once on a successful order and on no other',
    broken_by: `
      SELECT * FROM (${COMMISSIONS}) c
      WHERE IF(status = 'success', paid NOT IN (0, 1) OR net < 0, net <> 0)`,
  },
];

const MOST_SHOWN = 5;

const shown = (row: Row) =>
  Object.entries(row)
    .map(([name, value]) => `${name} ${value}`)
    .join(', ');

/** Which rules of the ledger this database breaks, each with its first offenders; empty when the books balance. */
export async function broken_rules(): Promise<string[]> {
  const found: string[] = [];
  for (const { says, broken_by } of RULES) {
    const rows = await fetch_all(`${broken_by} LIMIT ${MOST_SHOWN}`);
    found.push(...rows.map((row) => `${says}: ${shown(row)}`));
  }
  return found;
}
