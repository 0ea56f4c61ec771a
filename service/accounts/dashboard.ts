/*
 * Gathers the home screen's answer for one member: his sums for today and this month, the app's
 * details, the main switches and his identity. The sums come from orders, ledger and gift orders,
 * read side by side. They arrive as strings, pass through paise and plus, and become rupees only
 * when the answer is put together.
 */
import { BILL_TYPES, MKBILL_TYPE } from '../../contract/bills.ts';
import { paise, plus, rupees } from '../../contract/money.ts';
import { begin_report } from '../database/reports.ts';
import { fetch_one } from '../database/sql.ts';
import { sum_if } from '../database/sums.ts';
import { type Account, available_balance } from '../frame/account.ts';
import { today } from '../frame/clock.ts';
import { gateway } from '../frame/site.ts';
import { services } from '../frame/switches.ts';
import { MOVED } from '../money/books.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import { SAVED } from '../money/own-ledger.ts';
import { identity } from './profile.ts';
import { app_info } from './site-card.ts';

type Sums<Name extends string> = Record<Name, string>;

/** The ledger's modes of sales. Tokens are refunded under one of their own. */
const SALES = ['RECHARGE', ...BILL_TYPES, MKBILL_TYPE, 'COUPON', 'UTITOKEN'].map((mode) => `'${mode}'`);

/** What the member sold, saved and moved, today and this month. */
async function figures(member: Account) {
  const day = today();
  // The first eight characters of the day are year and month with both hyphens, so adding '01'
  // gives the first of the month.
  const first = `${day.slice(0, 8)}01`;
  // Placeholders are filled by position: in the orders query the three days belong to the sums
  // before WHERE, then come the member's id and the month's first day twice.
  const [orders, ledger, gifts] = await Promise.all([
    fetch_one<Sums<'month' | 'sold' | 'saved' | 'pending'>>(
      `SELECT ${sum_if("status = 'success'", SAVED)} AS month,
         ${sum_if("status = 'success' AND date = ?", 'amount')} AS sold,
         ${sum_if("status = 'success' AND date = ?", SAVED)} AS saved,
         ${sum_if("status = 'pending' AND date = ?", 'amount')} AS pending
       FROM recharges WHERE user_id = ? AND date BETWEEN ? AND LAST_DAY(?)`,
      [day, day, day, member.id, first, first],
    ),
    ledger_sums(member, first, day),
    gift_sums(member, first, day),
  ]);
  // A missing row or sum counts as 0, and so do a retailer's commissions, which are left
  // undefined.
  const amount = (value: string | undefined) => paise(value ?? 0);
  // A retailer's figure is what his own orders saved.
  const commissions = member.usertype === 'retailer' ? undefined : ledger;
  // With 12.50 saved on orders, 3.00 earned on gifts and 4.50 in commission, today's margin is
  // 20.00, but 15.50 for a retailer. These keys go into the answer as they stand, so renaming one
  // changes what the app receives.
  return {
    today_margin: plus(amount(orders?.saved), amount(gifts?.today), amount(commissions?.commission_today)),
    monthly_margin: plus(amount(orders?.month), amount(gifts?.month), amount(commissions?.commission)),
    success_recharge_amt: amount(orders?.sold),
    pending_recharge_amt: amount(orders?.pending),
    today_sele_amt: plus(amount(ledger?.sold), amount(gifts?.sold)),
    today_walletload_amt: amount(ledger?.loaded),
    today_walletdebit_amt: amount(ledger?.debited),
  };
}

/** Commissions that were taken back are debits of the same mode, so they count against the others. */
function ledger_sums({ username }: Account, first: string, day: string) {
  // Each use of this condition takes one more day at the front of the parameters: four uses, four
  // days. Sales are debits, so their signed sum is negated: 100 sold and 30 refunded under the
  // same mode give 70. The ledger is searched by username, not by id.
  const now = 'date_time >= ?';
  return fetch_one<Sums<'commission' | 'commission_today' | 'sold' | 'loaded' | 'debited'>>(
    `SELECT ${sum_if("mode = 'COMMISSION'", SIGNED_AMOUNT)} AS commission,
       ${sum_if(`mode = 'COMMISSION' AND ${now}`, SIGNED_AMOUNT)} AS commission_today,
       ${sum_if(`mode IN (${SALES}) AND ${now}`, `-${SIGNED_AMOUNT}`)} AS sold,
       ${sum_if(`mode IN ('ONLINE', 'PORTAL') AND type = 'credit' AND ${now}`, 'amount')} AS loaded,
       ${sum_if(`type = 'debit' AND ${now}`, 'amount')} AS debited
     FROM paymentreq WHERE user = ? AND ${MOVED} AND date_time BETWEEN ? AND ?`,
    [day, day, day, day, username, first, `${day} 23:59:59`],
  );
}

/**
 * Only orders with a positive earn count towards the margin, while the face value of every
 * successful one counts as sold.
 */
const gift_sums = ({ id }: Account, first: string, day: string) =>
  fetch_one<Sums<'month' | 'today' | 'sold'>>(
    `SELECT ${sum_if('earn > 0', 'earn')} AS month, ${sum_if('earn > 0 AND created_at >= ?', 'earn')} AS today,
       ${sum_if('created_at >= ?', 'face')} AS sold
     FROM gift_orders WHERE user_id = ? AND status = 'success' AND created_at BETWEEN ? AND ?`,
    [day, day, id, first, `${day} 23:59:59`],
  );

/** The operator's main switches, as the home screen reads them. */
async function service_flags() {
  const settings = await gateway();
  // Only the exact word 'Active' switches something on; a missing setting reads as off.
  const active = (key: string) => settings[key] === 'Active';
  return {
    recharge_active: active('recharge_active'),
    addmoney_active: active('addmoney_active'),
    uti_active: active('uti_active'),
    nsdl_active: active('nsdl_active'),
    add_gateway: settings.mobile_add_gateway ?? null,
    svc: services(),
  };
}

/** Everything that the first screen after sign-in shows. */
export async function dashboard(member: Account) {
  begin_report();
  const [sums, app, flags, who] = await Promise.all([
    figures(member),
    app_info(member),
    service_flags(),
    identity(member),
  ]);
  const { createby, p_coupon, e_coupon } = member;
  // Every entry of the sums is formatted as rupees, so figures must return nothing but amounts.
  return {
    user: { ...who, createby, p_coupon, e_coupon },
    balance: rupees(available_balance(member)),
    ...Object.fromEntries(Object.entries(sums).map(([name, amount]) => [name, rupees(amount)])),
    app,
    services: flags,
  };
}
