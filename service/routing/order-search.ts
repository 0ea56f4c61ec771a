import type { Condition } from '../database/conditions.ts';
import { exists, fetch_all, fetch_value } from '../database/sql.ts';
import { like } from '../frame/input.ts';

/** An index of their own holds these columns, so that nobody reads the orders' long logs for a part of one. */
const NAMES = "LOWER(CONCAT_WS('\\n', r.number, r.order_id, r.ref_id, r.txn_id, r.customername))";
const SELLERS = `SELECT id FROM loginusers WHERE CONCAT_WS('\\n', username, owner_name, mobile_no) LIKE ?`;

/** So many orders can still be named one by one, and as one value, or each search would be a statement to prepare. */
const MANY = 20_000;
const NAMED = "r.id IN (SELECT id FROM JSON_TABLE(?, '$[*]' COLUMNS (id INT UNSIGNED PATH '$')) named)";

/** The orders `r` that somebody means by this text: what it names whole, and only without that what it is a part of. */
export async function orders_called(text: string): Promise<Condition> {
  const seller = await fetch_value<number>(
    'SELECT id FROM loginusers WHERE username = ? UNION SELECT id FROM loginusers WHERE mobile_no = ? LIMIT 1',
    [text, text],
  );
  const whole: Condition = [
    'r.number = ? OR r.order_id = ? OR r.ref_id = ? OR r.user_id = ?',
    ...[text, text, text, seller ?? 0],
  ];
  if (await exists(`recharges r WHERE ${whole[0]}`, whole.slice(1))) return whole;

  // Letter by letter, by the rules of a language, this takes twice as long.
  const part: Condition = [
    `${NAMES} LIKE BINARY LOWER(?) OR r.user_id IN (${SELLERS})`,
    like(text),
    like(text),
  ];
  const found = await fetch_all<{ id: number }>(
    `SELECT r.id FROM recharges r WHERE ${part[0]} LIMIT ${MANY + 1}`,
    part.slice(1),
  );
  return found.length > MANY ? part : [NAMED, JSON.stringify(found.map(({ id }) => id))];
}
