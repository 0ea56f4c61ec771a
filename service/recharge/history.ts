import { minus, paise, rupees } from '../../contract/money.ts';
import { all_of, type Condition } from '../database/conditions.ts';
import { begin_report } from '../database/reports.ts';
import { fetch_all, type Row } from '../database/sql.ts';
import { type Account, account_by_username } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { like, param, report_days, report_page } from '../frame/input.ts';
import { server_host } from '../frame/site.ts';
import { attach_balances } from '../money/balances.ts';
import { GOOGLE_PLAY_OPERATOR } from '../money/operators.ts';
import { upline_chain } from '../money/upline.ts';
import { codes_of } from '../routing/hubble/recharge.ts';
import type { Order } from '../routing/orders.ts';
import { reference_for_others, told_order } from '../routing/told.ts';

/** The accounts whose orders the user may look at, as a condition on `u`, the order's owner. */
type Scope = { own: boolean; condition: Condition };

const STEPS_UP = 6;

async function scope(user: Account, member: string): Promise<Scope> {
  const one = (id: number, own: boolean): Scope => ({ own, condition: ['o.user_id = ?', id] });
  if (!member || user.usertype === 'retailer' || member.toLowerCase() === user.username.toLowerCase())
    return one(user.id, true);
  const owns_site = user.usertype === 'wluser';
  if (member === '*') {
    if (!owns_site) throw bad_input('Choose one user of your team.');
    return { own: false, condition: ['u.web_url = ? AND u.id <> ?', server_host(), user.id] };
  }
  const found = await account_by_username(member);
  const in_team =
    found &&
    ((owns_site && found.web_url.toLowerCase() === server_host()) ||
      (await upline_chain(found, STEPS_UP)).slice(1).some(({ id }) => id === user.id));
  if (!in_team) throw new ApiException('This user is not in your team.', 'FORBIDDEN', 403);
  return one(found.id, false);
}

const COLUMNS = `o.id, o.order_id, o.date_time, o.number, o.operator, o.operator_id, o.operator_type, o.ref_id, o.amount,
  o.debit_amt, o.balance, o.remark, o.status, o.customername, o.is_dispute, o.time, u.username AS member`;

/** Orders by day, newest first: the user's own with his balances, or a team member's without them. */
export async function order_history(user: Account) {
  const { own, condition } = await scope(user, param('member'));
  const { from, to } = report_days();
  const { limit, offset } = report_page();
  const conditions: Condition[] = [condition, ['o.date BETWEEN ? AND ?', from, to]];
  const status = param('status').toLowerCase();
  if (['success', 'pending', 'failed'].includes(status)) conditions.push(['o.status = ?', status]);
  const search = param('search_input');
  const ref_id = own ? 'o.ref_id' : `IF(o.operator_id = '${GOOGLE_PLAY_OPERATOR}', NULL, o.ref_id)`;
  if (search)
    conditions.push([`CONCAT_WS(' ', o.order_id, o.number, o.operator, ${ref_id}) LIKE ?`, like(search)]);
  const [where, ...values] = all_of(conditions);
  const found = await fetch_all<Order>(
    `SELECT ${COLUMNS}, ${codes_of('o')} AS has_code FROM recharges o JOIN loginusers u ON u.id = o.user_id
     WHERE ${where} ORDER BY o.date DESC, o.id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  const rows = found.map((row) => ({
    ...told_order(row),
    margin: rupees(minus(paise(row.amount), paise(row.debit_amt))),
  }));
  const closing = { closing: 'balance', debit: 'debit_amt' };
  return {
    rows: own ? await attach_balances(rows, user.username, 'order_id', closing) : rows.map(for_leader),
    limit,
    offset,
  };
}

/** What a member holds is his own business, and what he sold his customer's. */
const for_leader = ({ balance: _, ...row }: Order & Row) => ({
  ...row,
  ref_id: reference_for_others(row),
  has_code: 0,
});

const RECENT_LOOKED_AT = 80;
const RECENT_SHOWN = 5;

/** The numbers that the shop recharged last, each with its newest order. */
export function recent_numbers(user: Pick<Account, 'id'>, type: string) {
  // Whoever has sold little that went well is read through all his years.
  begin_report();
  const kind =
    type.toUpperCase() === 'DTH'
      ? "operator_type = 'DTH'"
      : "COALESCE(operator_type, '') <> 'DTH' AND number REGEXP '^[6-9][0-9]{9}$'";
  // The ids first: a busy shop's few DTH orders are found in the key, without reading all its others.
  const ids = `SELECT id FROM recharges WHERE user_id = ? AND status = 'success' AND ${kind}
    ORDER BY date DESC, id DESC LIMIT ${RECENT_LOOKED_AT}`;
  return fetch_all(
    `WITH latest AS (
       SELECT id, number, operator, amount, date_time FROM recharges JOIN (${ids}) picked USING (id))
     SELECT newest.number, newest.id AS last_id, times.date_time, newest.operator, newest.amount
     FROM (SELECT number, MAX(id) AS last_id, MAX(date_time) AS date_time FROM latest GROUP BY number) times
     JOIN latest newest ON newest.id = times.last_id ORDER BY newest.id DESC LIMIT ${RECENT_SHOWN}`,
    [user.id],
  );
}

/** Whom the user can choose in his team's history. */
export function team_members({ id, username, usertype }: Account) {
  const members = (...[condition, ...values]: Condition) =>
    fetch_all(
      `SELECT username, owner_name FROM loginusers WHERE ${condition} ORDER BY id DESC LIMIT 500`,
      values,
    );
  if (usertype === 'retailer') return [];
  return usertype === 'wluser'
    ? members('web_url = ? AND id <> ?', server_host(), id)
    : members('createby = ?', username);
}
