/*
 * Turns confirmed sales into credit for the buyer and the members above him. cl_pay_ready collects
 * ids, from its argument or from the query for sales past their hold, and gives each to pay_sale
 * in an atomic call of its own. There the row is locked and tested again, then marked as credited,
 * and only after that is money sent. That order keeps two runs that meet the same sale from both
 * paying it.
 */
import { type Paise, paise, rupees } from '../../contract/money.ts';
import type { ShopRules } from '../../contract/shop-desk.ts';
import { buyer_share, cl_upline_shares } from '../../contract/shop-split.ts';
import { atomic, changes_row, execute, fetch_all, fetch_one } from '../database/sql.ts';
import { log } from '../frame/log.ts';
import type { Owner } from '../money/ledger.ts';
import { credit_once } from '../money/once.ts';
import { upline_chain } from '../money/upline.ts';
import { cl_settings } from './rules.ts';
import { CONFIRMED } from './sales.ts';
import { cl_pct } from './stores.ts';

export const CL_MODE = 'SHOP';

/** Sales of members who are gone are left out: they would keep their places among the oldest for ever. */
export const PAYABLE = `t.credited = 0 AND ${CONFIRMED} AND t.commission > 0
  AND EXISTS(SELECT 1 FROM loginusers WHERE id = t.user_id)`;

/** Pays the sales whose hold is over, or the named one at once. Tells how many it settled. */
export async function cl_pay_ready(only = 0): Promise<number> {
  const rules = cl_settings();
  if (!only && !rules.auto_pay) return 0;
  // A named sale passes by auto_pay and the hold, but not PAYABLE, which pay_sale tests again.
  // With hold_days 7, a sale ready for eight days is listed and one ready for six is not.
  const ready = only
    ? [{ id: only }]
    : await fetch_all<{ id: number }>(
        `SELECT id FROM cl_txn t
         WHERE ${PAYABLE} AND (ready_at IS NULL OR ready_at <= NOW() - INTERVAL ? DAY) ORDER BY id LIMIT 200`,
        [rules.hold_days],
      );
  let settled = 0;
  for (const { id } of ready)
    try {
      if (await atomic(() => pay_sale(id, rules))) settled += 1;
    } catch (error) {
      // One failing sale is logged and not counted; those behind it still get their turn.
      log('shop', error, `pay ${id}:`);
    }
  return settled;
}

type Sale = { campaign_id: number; campaign_name: string; commission: string; user_id: number };

/** The sale may have been skipped, rejected or paid since it was listed: only its locked row counts. */
async function pay_sale(id: number, rules: ShopRules): Promise<boolean> {
  const sale = await fetch_one<Sale>(
    `SELECT campaign_id, campaign_name, commission, user_id FROM cl_txn t WHERE id = ? AND ${PAYABLE} FOR UPDATE`,
    [id],
  );
  // The chain starts with the buyer himself, so the rest are the members above him.
  const [buyer, ...parents] = sale ? await upline_chain({ id: sale.user_id }) : [];
  if (!sale || !buyer) return false;
  const store = await fetch_one<{ user_pct: string | null }>(
    'SELECT user_pct FROM cl_campaigns WHERE id = ?',
    [sale.campaign_id],
  );
  const [commission, pct] = [paise(sale.commission), cl_pct(store, rules)];
  const share = buyer_share(commission, pct, rules);
  // 1 marks a paid sale, 2 one whose share was too small. Both leave PAYABLE, so neither is listed
  // again.
  const won = await changes_row(
    'UPDATE cl_txn SET credited = ?, user_pct = ?, share = ?, credited_at = NOW() WHERE id = ? AND credited = 0',
    [share.too_small ? 2 : 1, pct, rupees(share.amount), id],
  );
  if (!won) return false;

  const credit = (to: Owner, amount: Paise, remark: string) =>
    credit_once(to, { amount, mode: CL_MODE, reference: `CL${id}`, remark, counterparty: buyer.username });
  await credit(buyer, share.amount, `Cashback: ${sale.campaign_name}`);
  // The row in cl_up is written only when the credit reports success, so it records no share that
  // was not paid out.
  for (const { member, pct, amount } of cl_upline_shares(parents, commission, share.amount, rules))
    if (await credit(member, amount, `Team cashback: ${sale.campaign_name} (${buyer.username})`))
      await execute(
        `INSERT IGNORE INTO cl_up (txn_id, user_id, username, role, from_user, pct, amount, credited_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, NOW())`,
        [id, member.id, member.username, member.usertype, buyer.username, pct, rupees(amount)],
      );
  return true;
}
