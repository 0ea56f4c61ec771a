/*
 * Two lists of the signed-in member's wallet: the online top-ups that still wait in process, and a
 * paged history of credited money with a total. Both look up the member first and build their
 * conditions from him. The first runs its own query and adds an age to each row; the second gives
 * one set of conditions to the page of rows and to the sum, and the request's search words to the
 * rows alone.
 */
import { money } from '../../../contract/money.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_value } from '../../database/sql.ts';
import { listed, out } from '../../frame/answer.ts';
import { seconds_since } from '../../frame/clock.ts';
import { param, report_page } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { auth_user } from '../../frame/session.ts';
import { first_capital } from '../../frame/text.ts';
import { ledger_by_mode } from '../../money/own-ledger.ts';
import { ledger_page, own_days, text_search_in_few } from '../ledger-page.ts';

/** Without those that pay for a recharge: its own screen follows them. */
export async function pending() {
  const user = await auth_user({ kyc: false });
  const rows = await fetch_all<{ date_time: string }>(
    `SELECT date_time, bank AS gateway, amount, reference, orderid, status FROM ${await ledger_by_mode()}
     WHERE user = ? AND mode = 'ONLINE' AND status = 'process'
       AND NOT EXISTS (SELECT 1 FROM recharge_intents i WHERE i.pay_order = p.orderid AND i.user_id = ?)
     ORDER BY date_time DESC, id DESC LIMIT 50`,
    [user.username, user.id],
  );
  // A stored time that lies a little ahead of the clock gives a negative age, which becomes 0;
  // 90.7 seconds become 90.
  const aged = rows.map((row) => ({
    ...row,
    age_sec: Math.max(0, Math.floor(seconds_since(row.date_time))),
  }));
  return out(true, 'Successfully', aged);
}

const STORED_STATUS = { success: 'success', failed: 'failed', pending: 'process' };

/** Top-ups, and money that came from above. */
export async function history() {
  const user = await auth_user({ kyc: false });
  const page = report_page();
  // These bound both the rows and the total, so they are kept apart from the filters below.
  const added: Condition[] = [...own_days(user), ["type = 'credit' AND mode IN ('ONLINE', 'PORTAL')"]];
  // The request says "pending" where the table holds "process". A word that is not in the map adds
  // no condition, so rows of every status are listed.
  const status = own(STORED_STATUS, param('status').toLowerCase());
  const filters = text_search_in_few('orderid', 'reference', 'bank', 'remark');
  if (status) filters.push(['status = ?', status]);
  const rows = (await ledger_page([...added, ...filters], page)).map(({ bank, ...row }) => ({
    ...row,
    gateway: bank || row.mode,
    status: row.status === 'process' ? 'Pending' : first_capital(String(row.status)),
  }));
  // The sum leaves out the search and status filters: with status=failed the rows are failed ones,
  // while the total still counts the successful credits of the same days.
  const [where, ...values] = all_of([...added, ["status = 'success'"]]);
  const total = await fetch_value(`SELECT SUM(amount) FROM paymentreq WHERE ${where}`, values);
  return listed(rows, { ...page, total_added: money(total) });
}
