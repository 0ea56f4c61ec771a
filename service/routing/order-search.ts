import { any_of, type Condition } from '../database/conditions.ts';
import { exists, fetch_all, fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { acting } from '../frame/acting.ts';
import { contains, like } from '../frame/input.ts';

const SELLER = 'SELECT id FROM loginusers WHERE username = ? OR mobile_no = ? LIMIT 1';
const SELLERS = "SELECT id FROM loginusers WHERE CONCAT_WS('\\n', username, owner_name, mobile_no) LIKE ?";

/** An index of their own holds these columns, so that nobody reads the orders' long logs for a part of one. */
const NAMES = ['number', 'order_id', 'txn_id', 'customername'];

/** Letter by letter, an employee would find a Google Play code of which he sees the end. */
const names_for = ({ usertype }: Account): string =>
  `CONCAT_WS('\\n', ${[...NAMES, ...(usertype === 'staff' ? [] : ['ref_id'])].map((name) => `r.${name}`)})`;

/** One value for all, or each search would be a statement to prepare. */
const LISTED = "r.id IN (SELECT id FROM JSON_TABLE(?, '$[*]' COLUMNS (id INT UNSIGNED PATH '$')) listed)";
const LONGEST_LIST = 20_000;

/** The orders `r` whose number, id or operator's reference this text is. */
export const orders_named = (text: string): Condition =>
  any_of(['number', 'order_id', 'ref_id'].map((column) => [`r.${column} = ?`, text]));

/** The orders `r` that somebody means by this text: what it names whole, and only without that what it is a part of. */
export async function orders_called(text: string, { few_days = false } = {}): Promise<Condition> {
  const whole = orders_named(text);
  const seller = await fetch_value<number>(SELLER, [text, text]);
  if (seller !== undefined) return any_of([whole, ['r.user_id = ?', seller]]);
  const [where, ...values] = whole;
  if (await exists(`recharges r WHERE ${where}`, values)) return whole;

  const part = any_of([contains(names_for(await acting()), text), [`r.user_id IN (${SELLERS})`, like(text)]]);
  if (few_days) return part;
  // Alone and in its index's order, or the database would look through the orders themselves.
  const [holds, ...patterns] = part;
  const found = await fetch_all<{ id: number }>(
    `SELECT r.id FROM recharges r WHERE ${holds} ORDER BY r.ref_id LIMIT ${LONGEST_LIST}`,
    patterns,
  );
  if (found.length === LONGEST_LIST) return part;
  return [LISTED, JSON.stringify(found.map(({ id }) => id))];
}
