/*
 * Lists the shop's sales for the console and carries out an admin's decision on a single one: pay
 * it, skip it or assign it to a member. A decision is tried at once, and its own conditions settle
 * whether the sale allows it. Only when nothing came of it is the sale read, to explain why. What
 * succeeded is logged and its text returned as the answer.
 */
import { type DeskSale, MOST_SALES_LISTED } from '../../../contract/shop-desk.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { changes_row, fetch_all, fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { like, param, param_int, search_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { cl_pay_ready } from '../payouts.ts';

/**
 * The request only picks a key here, so its text never becomes part of the SQL. An unknown key
 * filters nothing.
 */
const ONLY = {
  waiting: "t.credited = 0 AND t.status <> 'rejected'",
  unmatched: 't.user_id IS NULL',
};

export async function shop_txns() {
  const conditions: Condition[] = [[own(ONLY, param('only')) ?? 'TRUE']];
  // An id of 0 or none at all sets no filter.
  if (param_int('id')) conditions.push(['t.id = ?', param_int('id')]);
  if (param('status')) conditions.push(['t.status = ?', param('status')]);
  const text = like(param('q'));
  if (param('q'))
    conditions.push([
      't.user_id IN (SELECT id FROM loginusers WHERE username LIKE ?) OR t.campaign_name LIKE ? OR t.order_ref LIKE ?',
      text,
      text,
      text,
    ]);
  // The first element is the text of the WHERE, the rest are the values for its placeholders in
  // the same order.
  const [where, ...values] = all_of(conditions);
  // The two networks' numbers say nothing about which sale is newer.
  const sales = await fetch_all<DeskSale>(
    `SELECT t.id, t.txn_date, t.campaign_name, t.status, t.sale_amount, t.commission, t.order_ref, t.sub_id,
       COALESCE(u.username, '') AS username, COALESCE(u.owner_name, '') AS owner_name, t.user_pct, t.share, t.credited
     FROM cl_txn t LEFT JOIN loginusers u ON u.id = t.user_id
     WHERE ${where} ORDER BY t.seen_at DESC, t.id DESC LIMIT ${MOST_SALES_LISTED}`,
    values,
  );
  // The 0 keeps the list from being empty, since IN () is a syntax error in MySQL. Sales 7 and 9
  // give ?,?,? with the values 0, 7 and 9.
  const ids = [0, ...sales.map(({ id }) => id)];
  const shares = await fetch_all<{ txn_id: number; username: string; amount: string }>(
    `SELECT txn_id, username, amount FROM cl_up WHERE txn_id IN (${ids.map(() => '?')}) ORDER BY amount DESC`,
    ids,
  );
  // Keeps the order of the query, so the largest share comes first.
  const team_of = (id: number) =>
    shares.filter(({ txn_id }) => txn_id === id).map(({ username, amount }) => ({ username, amount }));
  return out(
    true,
    'Successfully',
    sales.map((sale) => ({ ...sale, team: team_of(sale.id) })),
  );
}

const sale_now = (id: number) =>
  fetch_one<Pick<DeskSale, 'credited' | 'share'>>('SELECT credited, share FROM cl_txn WHERE id = ?', [id]);

/**
 * For sales whose credited is not 0: 1 means the member was paid, any other value that the sale
 * was closed without payment.
 */
const settled = ({ credited, share }: Pick<DeskSale, 'credited' | 'share'>) =>
  `This sale is already settled. ${credited === 1 ? `The customer got Rs.${share}.` : 'It is not paid.'}`;

/** Each gives what it did, or nothing when the sale did not let it. */
const DECISIONS: Record<string, { decide: (id: number) => Promise<string | false>; otherwise: string }> = {
  pay: {
    // A sale can be settled without a payment, so it is read again to tell which of the two
    // happened.
    async decide(id) {
      if ((await cl_pay_ready(id)) === 0) return false;
      const { credited, share } = (await sale_now(id))!;
      return credited === 1
        ? `Paid Rs.${share} to the customer.`
        : 'Settled: the cashback is too small to pay.';
    },
    otherwise: 'Nothing was paid. A sale needs a customer, a confirmed status and a commission.',
  },
  skip: {
    // The test for credited = 0 stands in the UPDATE itself, so a sale that was settled a moment
    // earlier stays as it is and the decision counts as refused.
    decide: async (id) =>
      (await changes_row(
        'UPDATE cl_txn SET credited = 2, share = 0, credited_at = NOW() WHERE id = ? AND credited = 0',
        [id],
      )) && 'Skipped. This sale will never be paid.',
    otherwise: 'Nothing was changed.',
  },
  assign: {
    // Only sets the member and pays nothing. A sale that already has one is not moved to another.
    async decide(id) {
      const member = await account_by_username(search_param('username'));
      if (!member) throw new ApiException('User not found.', 'NOT_FOUND');
      const given = await changes_row(
        'UPDATE cl_txn SET user_id = ? WHERE id = ? AND credited = 0 AND user_id IS NULL',
        [member.id, id],
      );
      return given && `Given to ${member.username}. It is paid by the usual rules.`;
    },
    otherwise: 'This sale already has a customer.',
  },
};

export async function shop_txn_set() {
  const [admin, id, decision] = [await confirmed(), param_int('id'), own(DECISIONS, param('do'))];
  if (!decision) throw bad_input('Choose what to do with the sale.');
  // Without a positive id no decision runs, and the lookup below answers instead.
  const told = id > 0 && (await decision.decide(id));
  if (!told) {
    const sale = await sale_now(id);
    if (!sale) throw new ApiException('Sale not found.', 'NOT_FOUND');
    // Skipping a sale that was already paid a share of 40.00 reports that the customer got
    // Rs.40.00; an open sale gets the decision's own explanation.
    throw new ApiException(sale.credited ? settled(sale) : decision.otherwise, 'BAD_STATE');
  }
  await admin_log(admin, 'shop_txn_set', `Sale ${id}: ${told}`);
  return out(true, told);
}
