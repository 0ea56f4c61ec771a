/*
 * Serves the order desk with a page of orders, their totals and the choices for its filters. The
 * request is turned into a list of conditions, each an SQL piece with its own values, and the same
 * list drives both the page and the totals. A search tries exact matches before it falls back to
 * comparing parts of many columns.
 */
import type { DeskOrder, DeskTotals } from '../../contract/order-desk.ts';
import { fetch_all, fetch_one, fetch_value, type Value } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { date_range, like, page_limit, param } from '../frame/input.ts';

/**
 * The left joins keep an order in the list even when its member or provider row cannot be found.
 * The totals use the same joins because a condition may name a column of the member.
 */
const ROWS = `FROM recharges r LEFT JOIN loginusers u ON u.id = r.user_id LEFT JOIN apis a ON a.api_id = r.api_id`;

const LISTED = `r.id, u.username, u.owner_name, u.mobile_no, r.order_id, r.date_time, r.number, r.customername,
  r.operator, r.operator_type, a.api_name, r.amount, r.debit_amt, r.amount - r.debit_amt AS profit, r.balance,
  r.txn_id, r.ref_id, r.remark, r.status, r.is_dispute`;

/**
 * Both arguments are pasted into the SQL as they are, so only fixed words from the code may be
 * passed, never input.
 */
const sum = (status: string, what = 'r.amount') => `COALESCE(SUM(IF(r.status = '${status}', ${what}, 0)), 0)`;

/**
 * A sum over no rows is NULL, hence the zeros. Profit counts successful orders only: 199 sold for
 * 196.01 adds 2.99.
 */
const TOTALS = `COUNT(*) AS total_txns, COALESCE(SUM(r.amount), 0) AS total_amount, ${sum('success')} AS success,
  ${sum('pending')} AS pending, ${sum('failed')} AS failed, ${sum('success', 'r.amount - r.debit_amt')} AS profit`;

/**
 * The values must stand in the order of the question marks in the SQL piece.
 */
type Condition = readonly [sql: string, ...values: Value[]];

const DISPUTES: Record<string, Condition> = {
  open: ["r.is_dispute = 'Yes'"],
  '1': ["r.is_dispute IN ('Yes', 'Success', 'Rejected')"],
};

/** People read a number out in groups, and copy it with the country before it. */
export const whole_number = (typed: string): string =>
  /^\+?[\d\s]+$/.test(typed) ? typed.replace(/\s/g, '').replace(/^\+?91(?=[6-9]\d{9}$)/, '') : typed;

/** What is typed whole is found by the indexes; a part of something only by looking at every order. */
async function found_by(typed: string): Promise<Condition> {
  // "+91 98200 11195" becomes "9820011195". The prefix goes only when a ten-digit number starting
  // with 6 to 9 follows, so a ten-digit number that itself begins with 91 stays whole.
  const text = whole_number(typed);
  const person = await fetch_value<number>(
    'SELECT id FROM loginusers WHERE username = ? UNION SELECT id FROM loginusers WHERE mobile_no = ? LIMIT 1',
    [text, text],
  );
  // Zero fills the third place when the text names no member.
  const whole: Condition = [
    '(r.number = ? OR r.order_id = ? OR r.user_id = ?)',
    ...[text, text, person ?? 0],
  ];
  // This probe knows nothing of the dates or other filters. If an exact match exists anywhere, the
  // search stays exact, even when the chosen dates then leave the list empty.
  if (await fetch_value(`SELECT 1 FROM recharges r WHERE ${whole[0]} LIMIT 1`, whole.slice(1))) return whole;
  const searched = [
    ...['r.number', 'r.order_id', 'r.ref_id', 'r.txn_id', 'r.customername'],
    ...['u.username', 'u.owner_name', 'u.mobile_no'],
  ];
  // Pieces and values come from the same column list, so their numbers agree.
  return [
    `(${searched.map((column) => `${column} LIKE ?`).join(' OR ')})`,
    ...searched.map(() => like(text)),
  ];
}

async function asked_for(): Promise<Condition[]> {
  const { from, to } = date_range();
  const [search, username, status, api_id, operator] = [
    ...[param('search_input'), param('username'), param('status'), param('api_id'), param('operator')],
  ];
  // The dates are a condition in every request, so the joined text is never empty.
  const conditions: Condition[] = [['r.date BETWEEN ? AND ?', from, to]];
  if (search) conditions.push(await found_by(search));
  if (username) conditions.push(['u.username = ?', username]);
  if (status) conditions.push(['r.status = ?', status]);
  if (api_id) conditions.push(['r.api_id = ?', api_id]);
  if (operator) conditions.push(['r.operator_id = ?', operator]);
  const dispute = DISPUTES[param('dispute')];
  if (dispute) conditions.push(dispute);
  return conditions;
}

/** Orders of all members, newest first, with the totals of everything that the filter finds. */
export async function recharges() {
  const conditions = await asked_for();
  const where = conditions.map(([sql]) => sql).join(' AND ');
  // Flattened in the order in which the pieces were joined, so each value meets its own question
  // mark.
  const values = conditions.flatMap(([, ...some]) => some);
  const { limit, offset } = page_limit(200, 1000);
  const [rows, totals] = await Promise.all([
    fetch_all<DeskOrder>(`SELECT ${LISTED} ${ROWS} WHERE ${where} ORDER BY r.id DESC LIMIT ? OFFSET ?`, [
      ...values,
      limit,
      offset,
    ]),
    fetch_one<DeskTotals & { total_txns: number; total_amount: string }>(
      `SELECT ${TOTALS} ${ROWS} WHERE ${where}`,
      values,
    ),
  ]);
  // An aggregate without grouping returns one row even when no order matches, so the totals are
  // there.
  const { total_txns, total_amount, ...sums } = totals!;
  return out(true, 'Successfully', rows, { sum: sums, total_txns, total_amount });
}

/** What the list can be filtered by. Two operators of one name are told apart by their types. */
export const recharge_filters = async () =>
  out(true, 'Successfully', {
    apis: await fetch_all('SELECT api_id, api_name FROM apis ORDER BY api_name'),
    operators: await fetch_all(
      `SELECT operator_id AS value, IF(COUNT(*) OVER (PARTITION BY operator_name) > 1,
         CONCAT(operator_name, ' (', operator_type, ')'), operator_name) AS label
       FROM operator_code ORDER BY operator_name`,
    ),
  });
