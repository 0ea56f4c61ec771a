import { type LedgerEntry, type LedgerReport, OFFICE_LOAD } from '../../../contract/wallet-desk.ts';
import { fetch_all } from '../../database/sql.ts';
import { out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { days_asked, filters_asked, TOP_UP } from './filter.ts';
import { type Source, sources } from './sources.ts';
import { gateway_sums, ledger_sums, user_sums } from './sums.ts';

const MOST_LISTED = 500;

const ORDERS = {
  newest: 'p.date_time DESC, p.id DESC',
  oldest: 'p.date_time, p.id',
  amount: 'p.amount DESC, p.id DESC',
};

/** The ids first: they come from a key, and only the listed rows are read. */
function entries([from, ...values]: Source): Promise<LedgerEntry[]> {
  const order = own(ORDERS, param('sort')) ?? ORDERS.newest;
  return fetch_all<LedgerEntry>(
    `SELECT p.id, p.date_time, p.user, u.owner_name, p.mode, p.bank, p.type, p.amount, p.balance, p.reference,
       p.orderid, p.remark, p.status
     FROM (SELECT id FROM ${from} ORDER BY ${order} LIMIT ${MOST_LISTED}) page
     JOIN paymentreq p ON p.id = page.id LEFT JOIN loginusers u ON u.username = p.user ORDER BY ${order}`,
    values,
  );
}

/** Those of the days, whatever else is filtered: a list that shrank to its choice would offer no other. */
async function gateway_names([from, ...values]: Source): Promise<string[]> {
  const rows = await fetch_all(`SELECT bank FROM ${from} AND ${TOP_UP} GROUP BY bank`, values);
  return rows.map(({ bank }) => String(bank ?? '')).filter(Boolean);
}

/** What moved in the wallets. The sums cover all that the filter finds, however few entries are listed. */
export async function ledger_report() {
  const filters = await filters_asked();
  const { modes, unfiltered, all, by_mode } = await sources(days_asked(), filters);
  const [{ totals, ...sums }, { users, by_user }, by_gateway, rows, names] = await Promise.all([
    ledger_sums(all),
    user_sums(all),
    gateway_sums(by_mode),
    entries(all),
    filters.length > 0 ? gateway_names(unfiltered) : undefined,
  ]);
  const capped = totals.n > MOST_LISTED;
  const report = {
    totals: { ...totals, users },
    modes,
    gateways:
      names ?? by_gateway.flatMap(({ gateway }) => (gateway === OFFICE_LOAD ? [] : gateway || [])).sort(),
    ...sums,
    by_gateway,
    by_user,
    rows,
    capped,
  };
  return out(true, 'Successfully', report satisfies LedgerReport);
}
