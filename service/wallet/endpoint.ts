import { money, rupees } from '../../contract/money.ts';
import { all_of, type Condition } from '../database/conditions.ts';
import { fetch_all, fetch_one } from '../database/sql.ts';
import { available_balance } from '../frame/account.ts';
import { out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { date_range, like, page_limit, param } from '../frame/input.ts';
import { auth_user } from '../frame/session.ts';
import { ledger_balances } from '../money/balances.ts';

const LEDGER = 'id, date_time, mode, type, amount, balance, reference, orderid, bank, remark, status';

const SEARCHED = `CONCAT_WS(' ', NULLIF(reference, ''), NULLIF(orderid, ''), NULLIF(remark, ''), mode, NULLIF(bank, ''))`;

/** From the first second of one day to the last of another. */
const whole_days = ({ from, to }: { from: string; to: string }) => [`${from} 00:00:00`, `${to} 23:59:59`];

export const wallet = endpoint({
  async balance() {
    const user = await auth_user({ kyc: false });
    return out(true, 'Successfully', {
      balance: rupees(available_balance(user)),
      wallet_balance: money(user.balance),
      locked_balance: money(user.backup_balance),
    });
  },

  async history() {
    const user = await auth_user({ kyc: false });
    const { limit, offset } = page_limit();
    const type = param('type');
    const search = param('search_input');
    const conditions: Condition[] = [
      ['user = ?', user.username],
      ['date_time BETWEEN ? AND ?', ...whole_days(date_range())],
    ];
    if (type === 'credit' || type === 'debit') conditions.push(['type = ?', type]);
    if (search) conditions.push([`${SEARCHED} LIKE ?`, like(search)]);
    const [where, ...values] = all_of(conditions);
    const rows = await fetch_all(
      `SELECT ${LEDGER} FROM paymentreq WHERE ${where}
       ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
      [...values, limit, offset],
    );
    return out(true, 'Successfully', ledger_balances(rows), { count: rows.length, limit, offset });
  },

  async summary() {
    const user = await auth_user({ kyc: false });
    const { from, to } = date_range();
    const [by_mode, sales] = await Promise.all([
      fetch_all(
        `SELECT mode, type, COUNT(*) AS txns, SUM(amount) AS total FROM paymentreq
         WHERE user = ? AND status = 'success' AND date_time BETWEEN ? AND ? GROUP BY mode, type ORDER BY mode`,
        [user.username, ...whole_days({ from, to })],
      ),
      fetch_one(
        `SELECT SUM(amount) AS amount, SUM(debit_amt) AS debit, SUM(amount - debit_amt) AS margin, COUNT(*) AS txns
         FROM recharges WHERE user_id = ? AND status = 'success' AND date BETWEEN ? AND ?`,
        [user.id, from, to],
      ),
    ]);
    const recharge = {
      amount: money(sales?.amount),
      debit: money(sales?.debit),
      margin: money(sales?.margin),
      txns: sales?.txns ?? 0,
    };
    return out(true, 'Successfully', { from, to, by_mode, recharge });
  },
});
