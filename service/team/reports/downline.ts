// The orders and wallets of the accounts below a member.

import { paise, rupees } from '../../../contract/money.ts';
import { all_of, among, type Condition } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { param, report_days, report_page, search_param } from '../../frame/input.ts';
import { ledger_balances } from '../../money/balances.ts';
import type { Order } from '../../routing/orders.ts';
import { reference_for_others } from '../../routing/told.ts';
import { with_sales } from '../../wallet/sales.ts';
import { total, within } from './commissions.ts';

const LEVELS = 4;
/**
 * It bounds the query of one level and also ends the descent once more accounts than this are
 * found. The level read last is kept whole, so the result can be longer than this number.
 */
const MOST = 5000;

export type Member = Pick<Account, 'id' | 'username'>;

const names = (members: Member[]) => members.map(({ username }) => username);
const ids = (members: Member[]) => members.map(({ id }) => id);

/** The accounts up to four levels below. Nobody is in his own downline, even where a chain loops. */
async function downline(top: Member): Promise<Member[]> {
  // Keyed by id, and filled level by level, so the nearest accounts come first in the result.
  const found = new Map<number, Member>();
  let level = [top];
  for (let depth = 0; depth < LEVELS && level.length > 0 && found.size <= MOST; depth++) {
    // An account points to its creator by username, not by id, so the names of one level are the
    // search for the next.
    const [where, ...values] = among('createby', names(level));
    const below = await fetch_all<Member>(
      `SELECT id, username FROM loginusers WHERE ${where} LIMIT ${MOST}`,
      values,
    );
    // Without this a loop would be walked again: if A created B and B created A, the second level
    // drops A, is empty, and ends the loop.
    level = below.filter(({ id }) => id !== top.id && !found.has(id));
    for (const member of level) found.set(member.id, member);
  }
  return [...found.values()];
}

/** The one member that the request names, or all. A name from `outside` the downline narrows nothing. */
export async function asked_members(top: Member) {
  const [all, name] = [await downline(top), search_param('username').toLowerCase()];
  const named = all.filter(({ username }) => username.toLowerCase() === name);
  // No name gives all members and `outside` false, a name in the downline gives that one account,
  // and an unknown name gives all members with `outside` true, so that the screen can tell the
  // last two apart.
  return { members: named.length > 0 ? named : all, outside: name !== '' && named.length === 0 };
}

/** The ids of one page are found in a key; only then are its rows read. */
function page_of(table: string, conditions: Condition[], time: string): Condition {
  const { limit, offset } = report_page();
  const [where, ...values] = all_of(conditions);
  // The table and the time column become SQL text, so callers must pass fixed names and never
  // input. The id settles the order of rows with the same time, which could otherwise change
  // pages.
  const picked = `SELECT id FROM ${table} WHERE ${where} ORDER BY ${time} DESC, id DESC LIMIT ? OFFSET ?`;
  // The text belongs after FROM, with the full row under the alias `o`. The values follow the
  // order of the placeholders: conditions first, then limit and offset.
  return [`(${picked}) picked JOIN ${table} o USING (id)`, ...values, limit, offset];
}

export async function downline_recharges(members: Member[]) {
  const conditions = [within('date', report_days()), among('user_id', ids(members))];
  const status = param('status').toLowerCase();
  // Any other status is ignored and lists every order. `Failed` still works, because it was
  // lowered first.
  if (['success', 'pending', 'failed'].includes(status)) conditions.push(['status = ?', status]);
  const [page, ...values] = page_of('recharges', conditions, 'date');
  // The rows are sorted again here, since a join does not keep the order of the subquery that
  // picked them.
  const orders = await fetch_all<Order>(
    `SELECT o.order_id, o.date_time, u.username, u.owner_name AS agent_name, o.operator_type, o.operator_id, o.number,
       o.operator, o.amount, o.debit_amt, o.amount - o.debit_amt AS margin, o.ref_id, o.status
     FROM ${page} JOIN loginusers u ON u.id = o.user_id ORDER BY o.id DESC`,
    values,
  );
  // The stored `ref_id` is overwritten before the rows leave, so a new caller should take them
  // from here and not from the query.
  return orders.map((order) => ({ ...order, ref_id: reference_for_others(order) }));
}

export async function downline_wallet(members: Member[]) {
  // The ledger knows an account by its username, while recharges know it by id.
  const conditions = [within('date_time', report_days()), among('user', names(members))];
  const [page, ...values] = page_of('paymentreq', conditions, 'date_time');
  const rows = await fetch_all(
    `SELECT date_time, user, mode, type, amount, balance, reference, remark, status FROM ${page} ORDER BY id DESC`,
    values,
  );
  return with_sales(ledger_balances(rows));
}

export async function downline_summary(top: Member) {
  const members = await downline(top);
  const [where, ...values] = among('id', ids(members));
  const by_type = await fetch_all(
    `SELECT usertype, COUNT(*) AS users, SUM(balance) AS balance FROM loginusers WHERE ${where} GROUP BY usertype`,
    values,
  );
  // SUM gives null when a group holds nothing but null balances, so that counts as 0. The member
  // at the top is not in the sum.
  const balances = by_type.map(({ balance }) => ({ amount: paise(balance ?? 0) }));
  return { users: members.length, by_type, total_balance: rupees(total(balances)) };
}
