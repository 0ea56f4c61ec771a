/*
 * Answers the report requests of a signed-in member and supplies two lists of credits to another
 * module. An action first settles who is asking, then hands that account and the requested days to
 * a query, and wraps the rows for the answer. Reports on a downline also pass the team check
 * before any account below is read. The commission lists share one condition, so they select the
 * same ledger rows and differ in whether debits are let in.
 */
import { money, paise, rupees } from '../../../contract/money.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { found, listed } from '../../frame/answer.ts';
import { type Actions, endpoint } from '../../frame/endpoint.ts';
import { param, report_days, report_page } from '../../frame/input.ts';
import { auth_user } from '../../frame/session.ts';
import { SIGNED_AMOUNT } from '../../money/ledger.ts';
import { own_ledger } from '../../money/own-ledger.ts';
import { ledger_page, own_days, text_search_in_few } from '../../wallet/ledger-page.ts';
import { need_team } from '../members/target.ts';
import { commission_rows, total } from './commissions.ts';
import {
  asked_members,
  downline_recharges,
  downline_summary,
  downline_wallet,
  type Member,
} from './downline.ts';
import { income_report, income_summary } from './income.ts';

/**
 * A function and not a value, so the session is read anew for each request.
 */
const signed_in = () => auth_user({ kyc: false });
const leader = async () => need_team(await signed_in());

/**
 * A condition without a placeholder: its text stands alone and brings no value to bind.
 */
const CREDITS: Condition = ["type = 'credit'"];

const commissions = ({ username }: Account) => commission_rows(username, report_days());

async function of_members(rows_of: (members: Member[]) => Promise<unknown[]>) {
  // The team check is awaited first, so a caller without a team is refused before his downline is
  // looked up.
  const { members, outside } = await asked_members(await leader());
  return listed(await rows_of(members), { outside });
}

export const reports = endpoint({
  /** With `taken_back` also what the wallet had to give back, which the sum then leaves out. */
  async commission_history() {
    // The sum and the page are both built from this list, so a condition added here reaches both.
    const asked = [commissions(await signed_in()), ...(param('taken_back') ? [] : [CREDITS])];
    const [where, ...values] = all_of(asked);
    // Summed by the database over the whole period, so a page of one row still shows the full
    // total.
    const sum = await fetch_value(
      `SELECT SUM(${SIGNED_AMOUNT}) FROM ${await own_ledger()} WHERE ${where}`,
      values,
    );
    const rows = await ledger_page(asked, report_page());
    // The ledger column `bank` holds the account that a commission came through, and leaves as
    // `from_user`. `id`, `mode` and `orderid` are taken out of the row here.
    return listed(
      rows.map(({ id, mode, orderid, bank, ...row }) => ({ ...row, from_user: bank })),
      { total_commission: money(sum) },
    );
  },
  income_summary: async () => found(await income_summary(await signed_in(), report_days())),
  income_report: async () => found(await income_report(await signed_in(), report_days())),
  downline_recharges: () => of_members(downline_recharges),
  downline_wallet: () => of_members(downline_wallet),
  downline_summary: async () => found(await downline_summary(await leader())),
});

/** Two lists of credits that belong to the module `account`. */
export const credit_actions: Actions<[member: Account]> = {
  async offers(member) {
    // `orderid` can be searched although it is removed from the rows below.
    const search = text_search_in_few('reference', 'orderid', 'remark', 'bank');
    const rows = await ledger_page(
      [...own_days(member), ["mode = 'OFFER'"], CREDITS, ...search],
      report_page(),
    );
    return listed(rows.map(({ orderid, ...row }) => row));
  },

  async margin(member) {
    // The page is fixed at the first 500 credits, whatever the request asks for.
    const credits = await ledger_page([commissions(member), CREDITS], { limit: 500, offset: 0 });
    const rows = credits.map(({ id, date_time, bank, amount, reference, remark }) => ({
      id,
      date_time,
      from_user: bank,
      amount,
      reference,
      remark,
    }));
    // Added up from the rows listed above, in whole paise, so that no fraction is lost before the
    // sum becomes rupees again.
    return listed(rows, { total: rupees(total(rows.map(({ amount }) => ({ amount: paise(amount) })))) });
  },
};
