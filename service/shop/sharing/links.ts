// A member's links. Whoever buys through one earns him the cashback that he would get for buying himself.

import { randomBytes } from 'node:crypto';
import { money, paise, plus, rupees } from '../../../contract/money.ts';
import type { LinkTotals, SharedLink } from '../../../contract/shop.ts';
import { execute, exists, fetch_all, fetch_value } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { throttle } from '../../frame/limits.ts';
import { app_url } from '../../frame/site.ts';
import { cl_gate } from '../rules.ts';
import { WAITING } from '../sales.ts';
import { cl_campaign, type StoreRow, usable } from '../stores.ts';
import { shop_share_text } from './message.ts';

const address_of = (code: string) => `${app_url()}/s/${code}`;

export const is_blocked = (user_id: number) => exists('cl_share_block WHERE user_id = ?', [user_id]);

/** One link for a member and store. An insert is ignored when its code is taken, or his link was made meanwhile. */
async function code_of(user_id: number, store: StoreRow): Promise<string> {
  // The store's address is part of the key: when it changes, the next share makes a new link and
  // the old row stays.
  const link = [user_id, store.id, store.url];
  for (let tried = 0; ; tried++) {
    const code = await fetch_value<string>(
      'SELECT code FROM cl_shares WHERE user_id = ? AND campaign_id = ? AND target = ? ORDER BY id LIMIT 1',
      link,
    );
    if (code) return code;
    // Reached after five inserts and a sixth look, so the last insert still gets its chance to be
    // found.
    if (tried === 5) throw new ApiException('The link could not be made. Try again.', 'SERVER', 500);
    // The result is not examined. The next round's SELECT finds either this row or the one a
    // parallel request made; if the code was taken it finds nothing, and a new code is drawn.
    await execute(
      'INSERT IGNORE INTO cl_shares (user_id, campaign_id, target, code, created_at) VALUES (?, ?, ?, ?, NOW())',
      [...link, randomBytes(3).toString('hex')],
    );
  }
}

export async function share_store(member: Account, store_id: number, deal: string) {
  if (!cl_gate(member).share_on) throw new ApiException('Sharing is not open now.', 'SERVICE_OFF', 503);
  if (await is_blocked(member.id))
    throw new ApiException('Sharing is not available for your account.', 'FORBIDDEN', 403);
  // Comes after the refusals above, so those requests do not use up the member's allowance.
  await throttle(`shop:share:${member.id}`, 60, 600);
  const store = await cl_campaign(store_id);
  if (store.share_ok !== 1) throw bad_input('This store cannot be shared now.');
  // The link is made last, so a store that cannot be shared leaves no row behind.
  const url = address_of(await code_of(member.id, store));
  return { url, name: store.name, text: await shop_share_text(store, url, deal) };
}

const MOST_LISTED = 200;

/** The latest links, and the sums of all. */
export async function links_of(user_id: number): Promise<{ links: SharedLink[]; totals: LinkTotals }> {
  // Clicks and sales are each grouped by link before they are joined. Joined row by row, a link
  // with 3 clicks today and 2 sales would yield 6 rows and wrong counts. The three arguments are
  // the same member, for clicks, sales and links in turn. There is no LIMIT, because the sums need
  // every row.
  const rows = await fetch_all<SharedLink>(
    `SELECT s.id, s.code, s.created_at, s.hits AS clicks, s.last_at, s.campaign_id,
       c.name, c.domain, c.image, c.category, c.cb_text, c.deeplink_ok, ${usable('c.')} AS live,
       COALESCE(visits.today, 0) AS today, COALESCE(sold.sales, 0) AS sales, COALESCE(sold.waiting, 0) AS waiting,
       COALESCE(sold.paid, 0) AS paid, COALESCE(sold.rejected, 0) AS rejected, sold.earned
     FROM cl_shares s JOIN cl_campaigns c ON c.id = s.campaign_id
     LEFT JOIN (
       SELECT via.share_id, COUNT(*) AS today FROM cl_clicks k JOIN cl_share_clicks via ON via.click_id = k.id
       WHERE k.user_id = ? AND k.created_at >= CURDATE() GROUP BY via.share_id
     ) visits ON visits.share_id = s.id
     LEFT JOIN (
       SELECT via.share_id, COUNT(*) AS sales, ${count_if(WAITING)} AS waiting, ${count_if('t.credited = 1')} AS paid,
         ${count_if("t.credited = 2 OR t.status = 'rejected'")} AS rejected, SUM(IF(t.credited = 1, t.share, 0)) AS earned
       FROM cl_txn t JOIN cl_share_clicks via ON via.click_id = t.click_id WHERE t.user_id = ? GROUP BY via.share_id
     ) sold ON sold.share_id = s.id
     WHERE s.user_id = ? ORDER BY COALESCE(s.last_at, s.created_at) DESC, s.id DESC`,
    [user_id, user_id, user_id],
  );
  // earned is NULL for a link without sales, so it goes through money() before the total below
  // reads it with paise().
  const links = rows.map(
    (row): SharedLink => ({
      ...row,
      earned: money(row.earned),
      url: address_of(row.code),
      status: row.live ? 'active' : 'paused',
    }),
  );
  const sum = (of: 'clicks' | 'today' | 'sales' | 'waiting' | 'paid') =>
    links.reduce((all, link) => all + link[of], 0);
  // Amounts are added as paise rather than as rupee text: 50.00 and 0.10 make 5010 paise, which is
  // 50.10.
  const totals = {
    links: links.length,
    clicks: sum('clicks'),
    today: sum('today'),
    sales: sum('sales'),
    waiting: sum('waiting'),
    paid: sum('paid'),
    earned: rupees(plus(...links.map(({ earned }) => paise(earned)))),
  };
  // Cut only after the sums are made: of 202 links 200 are listed, yet totals.links says 202.
  return { links: links.slice(0, MOST_LISTED), totals };
}
