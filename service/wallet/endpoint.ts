/*
 * Answers a signed-in member's questions about his own wallet: what he holds, his movements, and
 * sums over a span of days. Each action first gets the user from the session and builds its answer
 * from him alone. The history reads one page of the ledger and then adds the sales to it, while
 * the summary sums up ledger and recharges in the database.
 */
import { money, rupees } from '../../contract/money.ts';
import { fetch_all, fetch_one } from '../database/sql.ts';
import { available_balance } from '../frame/account.ts';
import { listed, out } from '../frame/answer.ts';
import type { Actions } from '../frame/endpoint.ts';
import { param, report_days, report_page } from '../frame/input.ts';
import { auth_user } from '../frame/session.ts';
import { ledger_page, own_days, text_search } from './ledger-page.ts';
import { with_sales } from './sales.ts';

export const wallet_actions: Actions = {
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
    const page = report_page();
    const type = param('type');
    const conditions = [...own_days(user), ...text_search('reference', 'orderid', 'remark', 'mode', 'bank')];
    // Any other type sets no condition, so credits and debits are both listed.
    if (type === 'credit' || type === 'debit') conditions.push(['type = ?', type]);
    const rows = await with_sales(await ledger_page(conditions, page));
    return listed(rows, page);
  },

  async summary() {
    const user = await auth_user({ kyc: false });
    const { from, to } = report_days();
    // Neither query needs the other's result, so they run together. The ledger's bounds carry
    // times to take in the whole last day; a mode with both credits and debits gives two rows.
    const [by_mode, sales] = await Promise.all([
      fetch_all(
        // What came back of a rejected payout was never counted as gone.
        `SELECT mode, type, COUNT(*) AS txns, SUM(amount) AS total FROM paymentreq
         WHERE user = ? AND status = 'success' AND NOT (mode = 'PAYOUT' AND type = 'credit') AND date_time BETWEEN ? AND ? GROUP BY mode, type ORDER BY mode`,
        [user.username, `${from} 00:00:00`, `${to} 23:59:59`],
      ),
      fetch_one(
        `SELECT SUM(amount) AS amount, SUM(debit_amt) AS debit, SUM(amount - debit_amt) AS margin, COUNT(*) AS txns
         FROM recharges WHERE user_id = ? AND status = 'success' AND date BETWEEN ? AND ?`,
        [user.id, from, to],
      ),
    ]);
    // Without a successful recharge the sums are NULL and the count is 0. A recharge of 300 with a
    // debit_amt of 290 has a margin of 10.
    const recharge = {
      amount: money(sales?.amount),
      debit: money(sales?.debit),
      margin: money(sales?.margin),
      txns: sales?.txns ?? 0,
    };
    return out(true, 'Successfully', { from, to, by_mode, recharge });
  },
};
