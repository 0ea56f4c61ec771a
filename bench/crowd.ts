import type { Connection } from 'mariadb';

/** A chain of the crowd from its seller upwards; above them stand the demo's white-label owner and administrator. */
export type Seller = {
  id: number;
  username: string;
  app_token: string;
  above: Array<{ id: number; username: string }>;
};

export const PIN = '4826';

export const SELLERS = 20_000;
const ROWS_EACH = 25;

/** Numbers that no amount, time or text of a statement holds by chance. */
const FIRST_ID = { supdistributor: 71_000_000, distributor: 72_000_000, retailer: 73_000_000 };

export const FIRST_SELLER = FIRST_ID.retailer;

/** In a home of our own the token of an account may follow from its name; the database holds its digest. */
export const token_of = (username: string) => `SHA1(${username})`;
export const session_of = (username: string) => `SHA2(${token_of(username)}, 256)`;

const LEVELS = [
  { type: 'supdistributor', name: 'BS', plan: 'Super Distributor', people: 20, above: () => "'WL1000001'" },
  { type: 'distributor', name: 'BD', plan: 'Distributor', people: 400, above: parent('BS', 20) },
  { type: 'retailer', name: 'BR', plan: 'Retailer', people: SELLERS, above: parent('BD', 400) },
] as const;

function parent(name: string, people: number) {
  return () => `CONCAT('${name}', 1000000 + seq % ${people})`;
}

/** Fills a fresh home with accounts in chains under a few top accounts, and with a history for each. */
export async function make_crowd(connection: Connection): Promise<Seller[]> {
  for (const { type, name, plan, people, above } of LEVELS)
    await connection.query(
      `INSERT INTO loginusers (id, username, usertype, status, web_url, date_time, createby, plan_name, kyc_status,
         t_pin, app_token, mobile_no, state)
       SELECT ${FIRST_ID[type]} + seq, CONCAT('${name}', 1000000 + seq), '${type}', 'approved', 'localhost',
         '05-Jan-2026 03:04:05 PM', ${above()}, '${plan}', 'Completed', '${PIN}',
         ${session_of(`CONCAT('${name}', 1000000 + seq)`)}, CONCAT('6', ${FIRST_ID[type]} + seq), '15'
       FROM seq_0_to_${people - 1}`,
    );
  return connection.query<Seller[]>(
    `SELECT r.id, r.username, ${token_of('r.username')} AS app_token, JSON_ARRAY(
         JSON_OBJECT('id', d.id, 'username', d.username), JSON_OBJECT('id', s.id, 'username', s.username)) AS above
     FROM loginusers r JOIN loginusers d ON d.username = r.createby JOIN loginusers s ON s.username = d.createby
     WHERE r.id >= ${FIRST_SELLER} ORDER BY RAND()`,
  );
}

/** Gives every seller a ledger: money from above, then small movements, a day apart. */
export async function make_history(connection: Connection): Promise<number> {
  const balance = `1000000 - 10 * row.seq`;
  await connection.query(
    `INSERT INTO paymentreq (web_url, date_time, user, bank, mode, type, amount, balance, reference, remark)
     SELECT 'localhost', NOW() - INTERVAL ${ROWS_EACH} - row.seq DAY, who.username, who.createby, 'PORTAL',
       IF(row.seq = 0, 'credit', 'debit'), IF(row.seq = 0, 1000000, 10), ${balance},
       CONCAT('B', who.id, '-', row.seq), 'Earlier days'
     FROM loginusers who JOIN seq_0_to_${ROWS_EACH - 1} row WHERE who.id >= ${FIRST_SELLER}`,
  );
  await connection.query(
    `UPDATE loginusers SET balance = 1000000 - 10 * ${ROWS_EACH - 1} WHERE id >= ${FIRST_SELLER}`,
  );
  await connection.query('ANALYZE TABLE loginusers, paymentreq, recharges');
  return SELLERS * ROWS_EACH;
}
