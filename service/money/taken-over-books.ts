import type { Connection } from 'mariadb';
import { minus, paise, rupees } from '../../contract/money.ts';
import { atomic, execute, exists } from '../database/sql.ts';
import { BALANCE_RULE, offence, type Rule } from './books.ts';

const BLOCK = 1000;

/**
 * Takes the books over from an older portal as they are: from now on only what is new breaks a rule. The connection
 * is for reading alone, which sees everything at one moment. False when it was done before, for a second time
 * would hide what was lost since.
 */
export async function open_books(reader: Connection, rules: Rule[]): Promise<boolean> {
  if (await exists('books_past')) return false;
  await reader.query('SET SESSION TRANSACTION ISOLATION LEVEL REPEATABLE READ');
  await reader.query('START TRANSACTION WITH CONSISTENT SNAPSHOT, READ ONLY');
  const balances: Array<{ username: string; balance: string; ledger: string }> = await reader.query(
    BALANCE_RULE.broken_by,
  );
  const past = ['opened'];
  for (const rule of rules.filter((one) => one !== BALANCE_RULE)) {
    const [row] = await reader.query(`SELECT * FROM (${rule.broken_by}) o LIMIT 1`);
    if (!row) continue;
    const [digest, ...values] = offence(rule, row);
    const known: Array<{ digest: string }> = await reader.query(
      `SELECT DISTINCT ${digest} AS digest FROM (${rule.broken_by}) o`,
      values,
    );
    for (const one of known) past.push(one.digest);
  }
  await reader.query('COMMIT');
  await atomic(async () => {
    for (const { username, balance, ledger } of balances)
      await execute('INSERT INTO books_opening (username, difference) VALUES (?, ?)', [
        username,
        rupees(minus(paise(balance), paise(ledger))),
      ]);
    for (let from = 0; from < past.length; from += BLOCK) {
      const block = past.slice(from, from + BLOCK);
      await execute(`INSERT INTO books_past (offence) VALUES ${block.map(() => '(?)').join()}`, block);
    }
  });
  return true;
}
