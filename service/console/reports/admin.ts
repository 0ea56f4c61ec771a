/*
 * Answers the office's report requests: each action name leads to a query whose result is wrapped
 * by `found`. Sales, income and rankings cover the days that `report_days` reads from the request,
 * while the counts of accounts and the money in wallets are those of the moment. The rankings and
 * sums of sales are made in business.ts; the income and the counts of accounts are put together
 * here.
 */
import { rupees } from '../../../contract/money.ts';
import { INCOME_SERVICES, type OfficeIncome } from '../../../contract/reports.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import { acting } from '../../frame/acting.ts';
import { found } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, report_days } from '../../frame/input.ts';
import { SIGNED_AMOUNT } from '../../money/ledger.ts';
import { own_ledger } from '../../money/own-ledger.ts';
import { commissions_of } from '../../team/reports/busy-days.ts';
import {
  best_accounts,
  by_day,
  commission_rows,
  type Days,
  ranked,
  total,
} from '../../team/reports/commissions.ts';
import { held_in_wallets } from '../../wallet/daily-total.ts';
import { IS_MEMBER, ONLY } from '../accounts.ts';
import { by_operator, by_service, by_state, top_sellers, top_wallets } from './business.ts';

async function office_income(username: string, days: Days): Promise<OfficeIncome> {
  const earned = await commissions_of(username, days);
  // Credits and reversals are both entries: 7 credits and 2 taken back give a `count` of 9 and a
  // `taken_back` of 2.
  const count = (what: 'credits' | 'taken_back') => earned.reduce((sum, part) => sum + part[what], 0);
  // These rows stop at the newest 500, but the sums come from `earned`, so in a busy period the
  // rows add up to less than the total.
  const [where, ...values] = commission_rows(username, days);
  return {
    total: rupees(total(earned)),
    count: count('credits') + count('taken_back'),
    taken_back: count('taken_back'),
    by_service: ranked(earned, ({ service }) => service).map(({ key, amount }) => ({
      service: INCOME_SERVICES[key][0],
      amount: rupees(amount),
    })),
    by_day: by_day(earned).map(({ key, amount }) => ({ date: key, amount: rupees(amount) })),
    by_user: best_accounts(earned, username, 20).map(({ key, amount }) => ({
      user: key,
      amount: rupees(amount),
    })),
    rows: await fetch_all(
      `SELECT date_time, bank AS from_user, ${SIGNED_AMOUNT} AS amount, reference, remark
       FROM ${await own_ledger()} WHERE ${where} ORDER BY date_time DESC, id DESC LIMIT 500`,
      values,
    ),
  };
}

/** Counted as the list of users filters them, and new ones as the dashboard does. */
async function accounts_by_type() {
  // The month begins at the first eight characters of today's date, year and month with their
  // dashes, followed by 01. This needs `today` to put the year first.
  const figures = await fetch_one(
    `SELECT ${count_if(`joined_on >= ? AND ${IS_MEMBER}`)} AS new_month, ${count_if(ONLY.psa)} AS psa_ready,
       ${count_if(ONLY.insurance)} AS insurance_agents FROM loginusers`,
    [`${today().slice(0, 8)}01`],
  );
  // Unlike `new_month` above, this counts every usertype, so balances of accounts that are not
  // members appear as well.
  const types = await fetch_all(
    `SELECT usertype, COUNT(*) AS users, ${count_if("status = 'approved'")} AS approved,
       ${count_if("status = 'pending'")} AS pending, ${count_if("kyc_status = 'Completed'")} AS kyc_done,
       ${count_if("kyc_status = 'Submitted'")} AS kyc_waiting, SUM(balance) AS balance
     FROM loginusers GROUP BY usertype ORDER BY users DESC, usertype`,
  );
  return { ...figures, types };
}

export const report_actions: Actions = {
  rep_business: async () => found(await by_service(report_days())),
  // Shows the income of whoever asks; no parameter can name another account.
  rep_income: async () => found(await office_income((await acting()).username, report_days())),
  rep_operator: async () => found(await by_operator(report_days())),
  // Any other value of `by`, or none, ranks by sales.
  top_users: async () => found(await (param('by') === 'wallet' ? top_wallets : top_sellers)(report_days())),
  state_report: async () => found(await by_state(report_days())),
  rep_users: async () => found(await accounts_by_type()),
  rep_lastday: async () =>
    found({
      now: await held_in_wallets(),
      history: await fetch_all(
        'SELECT date_time, balance FROM totalbalance ORDER BY date_time DESC LIMIT 1000',
      ),
    }),
};
