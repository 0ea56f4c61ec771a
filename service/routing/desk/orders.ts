import type { DeskCounts, DeskOrder, DeskTotals } from '../../../contract/order-desk.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { forced_key } from '../../database/forced-key.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if, sum_if } from '../../database/sums.ts';
import { asked_username } from '../../frame/acting.ts';
import { out } from '../../frame/answer.ts';
import { param, report_days, report_page, search_param } from '../../frame/input.ts';
import { SAVED } from '../../money/own-ledger.ts';
import { codes_of } from '../hubble/recharge.ts';
import { DISPUTE_UNTAKEN } from '../order-log.ts';
import { orders_called } from '../order-search.ts';
import { WAS_DISPUTED } from '../orders.ts';
import { reference_for_others } from '../told.ts';

const NAMED = 'LEFT JOIN loginusers u ON u.id = r.user_id LEFT JOIN apis a ON a.api_id = r.api_id';
const NEWEST_FIRST = 'ORDER BY r.date DESC, r.id DESC';

const LISTED = `r.id, u.username, u.owner_name, u.mobile_no, r.order_id, r.date_time, r.number, r.customername,
  r.operator, r.operator_type, r.operator_id, r.api_id, a.api_name, r.amount, r.debit_amt, ${SAVED} AS profit, r.balance,
  r.txn_id, r.ref_id, r.remark, LOWER(r.status) AS status, r.is_dispute,
  ${DISPUTE_UNTAKEN} AS dispute_untaken, ${codes_of('r')} AS has_code`;

const sum_of = (status: string, what = 'r.amount') => sum_if(`r.status = '${status}'`, what);

const STATES = ['success', 'pending', 'failed'] as const;

const TOTALS = `COUNT(*) AS total_txns, COALESCE(SUM(r.amount), 0) AS total_amount, ${sum_of('success')} AS success,
  ${sum_of('pending')} AS pending, ${sum_of('failed')} AS failed, ${sum_of('success', SAVED)} AS profit,
  ${STATES.map((state) => `${count_if(`r.status = '${state}'`)} AS ${state}_orders`).join()}`;

type Totals = DeskTotals &
  Record<'total_txns' | `${keyof DeskCounts}_orders`, number> & { total_amount: string };

const DISPUTES = new Map<string, Condition>([
  ['open', ["r.is_dispute = 'Yes'"]],
  ['1', [WAS_DISPUTED]],
]);

/** What each other field of the filter asks of an order. */
const FILTERS = {
  status: 'r.status = ?',
  api_id: 'r.api_id = ?',
  operator: 'r.operator_id = ?',
};

async function asked_for(): Promise<Condition[]> {
  const { from, to } = report_days();
  const conditions: Condition[] = [['r.date BETWEEN ? AND ?', from, to]];
  const search = search_param('search_input');
  // The orders of a few days are looked through sooner than the names of all.
  const few_days = Date.parse(to) - Date.parse(from) < 7 * 86_400_000;
  if (search) conditions.push(await orders_called(search, { few_days }));
  const username = await asked_username();
  if (username)
    conditions.push(['r.user_id = (SELECT id FROM loginusers WHERE username = ? LIMIT 1)', username]);
  for (const [name, condition] of Object.entries(FILTERS))
    if (param(name)) conditions.push([condition, param(name)]);
  const dispute = DISPUTES.get(param('dispute'));
  if (dispute) conditions.push(dispute);
  return conditions;
}

/** These filters find few orders, each by a key of its own. */
const finds_few = () =>
  ['search_input', 'username', 'dispute'].some((name) => param(name)) || param('status') === 'pending';

/** Orders of all members, newest first, with the totals of everything that the filter finds. */
export async function recharges() {
  const [where, ...values] = all_of(await asked_for());
  const { limit, offset } = report_page(200, 1000);
  // Left to itself the database may go by the status or the provider, and read the orders of all time.
  const key = finds_few() ? '' : await forced_key('recharges', 'idx_rc_date_sums');
  const found = `FROM recharges r ${key} WHERE ${where}`;
  const [rows, totals] = await Promise.all([
    fetch_all<DeskOrder>(
      `SELECT ${LISTED} FROM (SELECT r.id ${found} ${NEWEST_FIRST} LIMIT ? OFFSET ?) page
       JOIN recharges r ON r.id = page.id ${NAMED} ${NEWEST_FIRST}`,
      [...values, limit, offset],
    ),
    fetch_one<Totals>(`SELECT ${TOTALS} ${found}`, values),
  ]);
  const { total_txns, total_amount, success_orders, pending_orders, failed_orders, ...sum } = totals!;
  const counts: DeskCounts = { success: success_orders, pending: pending_orders, failed: failed_orders };
  const told = rows.map((row) => ({ ...row, ref_id: reference_for_others(row) }));
  return out(true, 'Successfully', told, { sum, counts, total_txns, total_amount });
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
