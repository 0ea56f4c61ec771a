import type { Condition } from '../database/conditions.ts';
import { exists, fetch_all, type Row } from '../database/sql.ts';
import { SIGNED_AMOUNT } from './ledger.ts';
import type { OrderKind, OrderState } from './order-kind.ts';

/** A rule that holds in every database at rest, and the statement that finds what breaks it. */
export type Rule = { says: string; broken_by: string };

/** The rows that moved money: a payout leaves the wallet when it is asked for, a top-up comes when it is confirmed. */
export const MOVED = `(status = 'success' OR (mode = 'PAYOUT' AND type = 'debit'))`;

export const BALANCE_RULE: Rule = {
  says: "An account's balance is the sum of its ledger",
  broken_by: `
    SELECT u.username, COALESCE(u.balance, 0) AS balance, COALESCE(l.total, 0) AS ledger, COALESCE(p.difference, 0) AS opening
    FROM loginusers u LEFT JOIN (
      SELECT user, SUM(${SIGNED_AMOUNT}) AS total FROM paymentreq WHERE ${MOVED} GROUP BY user
    ) l ON l.user = u.username LEFT JOIN books_opening p ON p.username = u.username
    WHERE COALESCE(u.balance, 0) <> COALESCE(l.total, 0) + COALESCE(p.difference, 0)`,
};

export const LEDGER_RULES: Rule[] = [
  BALANCE_RULE,
  {
    says: 'A movement has an amount above 0 and an owner',
    broken_by: `
      SELECT l.id, l.user, l.amount FROM paymentreq l LEFT JOIN loginusers u ON u.username = l.user
      WHERE l.amount <= 0 OR u.id IS NULL`,
  },
  {
    says: "A transfer's debit has exactly one credit of the same amount under its reference",
    broken_by: `
      SELECT reference, SUM(type = 'debit') AS debits, SUM(type = 'credit') AS credits, SUM(${SIGNED_AMOUNT}) AS net
      FROM paymentreq
      WHERE mode = 'PORTAL' AND status = 'success' AND reference LIKE 'TXN%' AND remark REGEXP '^Transfer (to|from) '
      GROUP BY reference HAVING debits <> 1 OR credits <> 1 OR net <> 0`,
  },
];

/**
 * The rules that every kind of order keeps. Each order's movements are looked up by their reference alone:
 * offered the key of the account too, the database would read a whole ledger for every order.
 */
export function order_rules({ table, owner, price, words, prefix, early_shares }: OrderKind): Rule[] {
  const is = (...states: OrderState[]) =>
    `o.status IN (${states.flatMap((state) => words[state].map((word) => `'${word}'`)).join()})`;
  const under = (before: string) => `paymentreq l WHERE l.reference = CONCAT('${before}', o.order_id)`;
  const own = "l.user = u.username AND l.status = 'success' AND l.mode <> 'COMMISSION'";
  const charged = (before: string) =>
    `COALESCE((SELECT -SUM(IF(${own}, ${SIGNED_AMOUNT}, 0)) FROM ${under(before)}), 0)`;
  const charges = (which: string) => `
    SELECT o.order_id, o.status, o.${price} AS price, u.username, ${charged('TXN')} + ${charged(prefix.debit === 'INS' ? 'INS' : '')} AS charged
    FROM ${table} o JOIN loginusers u ON ${owner === 'user_id' ? 'u.id = o.user_id' : 'u.username = o.user'}
    WHERE ${which}`;

  const net = `SUM(IF(l.status = 'success', ${SIGNED_AMOUNT}, 0))`;
  const paid = "SUM(IF(l.status = 'success', IF(l.type = 'credit', 1, -1), 0))";
  const earners = (which: string, having: string) => `
    SELECT o.order_id, o.status, (
      SELECT CONCAT(l.user, ' holds ', ${net}) FROM ${under(prefix.shares)} AND l.mode = 'COMMISSION'
      GROUP BY l.user HAVING ${having} LIMIT 1) AS commission
    FROM ${table} o WHERE ${which} HAVING commission IS NOT NULL`;
  const earning = early_shares ? is('success', 'pending') : is('success');

  return [
    {
      says: `A failed order of ${table} has its money back, once`,
      broken_by: `${charges(is('failed'))} HAVING charged <> 0`,
    },
    {
      says: `An order of ${table} that succeeded or still waits was paid for, once`,
      broken_by: `${charges(is('success', 'pending'))} HAVING charged <> price`,
    },
    {
      says: `Commissions stand once on a successful order of ${table}`,
      broken_by: earners(earning, `${paid} NOT IN (0, 1) OR ${net} < 0`),
    },
    {
      says: `No commission stands on any other order of ${table}`,
      broken_by: earners(`NOT ${earning}`, `${net} <> 0`),
    },
  ];
}

const MOST_SHOWN = 5;

const shown = (row: Row) =>
  Object.entries(row)
    .map(([name, value]) => `${name} ${value}`)
    .join(', ');

/**
 * In SQL, by what an offence is known again: everything that its rule tells of it but the state, which may still
 * change. Who rewords a rule makes its old offences new ones.
 */
export const offence = ({ says }: Rule, row: Row): Condition => [
  `CONVERT(SHA1(CONCAT_WS('|', ?, ${Object.keys(row)
    .filter((column) => column !== 'status')
    .map((column) => `BINARY ${column}`)
    .join(', ')})) USING ascii) COLLATE ascii_bin`,
  says,
];

/** Which of the rules this database breaks, each with its first offenders. Each of `at_once` takes a connection. */
export async function offences(rules: Rule[], at_once = 1): Promise<string[]> {
  const found: string[][] = [];
  const waiting = rules.entries();
  const has_past = await exists('books_past');
  const check = async () => {
    for (const [place, rule] of waiting) {
      let rows = await fetch_all(`${rule.broken_by} LIMIT ${MOST_SHOWN}`);
      if (has_past && rows[0]) {
        const [digest, ...values] = offence(rule, rows[0]);
        rows = await fetch_all(
          `SELECT * FROM (${rule.broken_by}) o WHERE ${digest} NOT IN (SELECT offence FROM books_past) LIMIT ${MOST_SHOWN}`,
          values,
        );
      }
      found[place] = rows.map((row) => `${rule.says}: ${shown(row)}`);
    }
  };
  await Promise.all(Array.from({ length: at_once }, check));
  return found.flat();
}
