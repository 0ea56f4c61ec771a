// Who went to which store, and who sends links.

import type { DeskClick, Sender, Senders } from '../../../contract/shop-desk.ts';
import { execute, fetch_all } from '../../database/sql.ts';
import { sum_if } from '../../database/sums.ts';
import { account_by_id } from '../../frame/account.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, out } from '../../frame/answer.ts';
import { like, param, param_int } from '../../frame/input.ts';
import { cut } from '../../frame/text.ts';

/**
 * Lists the 200 newest clicks that fit the search text, which may match the member's username, his
 * owner_name or the store's name.
 */
export async function shop_clicks() {
  const text = like(param('q'));
  // The limit is applied to the clicks before the names are joined. A click whose store or member
  // is gone stays in the list with empty names. The first placeholder gets the text as typed, not
  // the LIKE pattern, so an empty search lets every click through.
  const rows = await fetch_all<DeskClick>(
    `SELECT k.id, k.created_at, COALESCE(c.name, '') AS campaign_name, COALESCE(c.category, '') AS category,
       COALESCE(u.username, '') AS username, COALESCE(u.owner_name, '') AS owner_name
     FROM (
       SELECT * FROM cl_clicks
       WHERE ? = '' OR user_id IN (SELECT id FROM loginusers WHERE username LIKE ? OR owner_name LIKE ?)
         OR campaign_id IN (SELECT id FROM cl_campaigns WHERE name LIKE ?)
       ORDER BY id DESC LIMIT 200) k
     LEFT JOIN cl_campaigns c ON c.id = k.campaign_id LEFT JOIN loginusers u ON u.id = k.user_id ORDER BY k.id DESC`,
    [param('q'), text, text, text],
  );
  return out(true, 'Successfully', rows);
}

/**
 * Sums up the last 30 days of clicks that came through shared links, one row per member, the
 * busiest first.
 */
export async function shop_shares() {
  // The inner join on cl_share_clicks leaves out clicks that came by no shared link. A click with
  // two sales appears in two rows, so clicks are counted as distinct: it adds 1 to `clicks` and 2
  // to `sales`. A click without a sale adds nothing to `sales`, as COUNT skips null.
  const senders = await fetch_all<Sender>(
    `SELECT sent.*, u.username, u.owner_name, u.usertype,
       EXISTS(SELECT 1 FROM cl_share_block WHERE user_id = u.id) AS blocked
     FROM (
       SELECT k.user_id, COUNT(DISTINCT via.share_id) AS links, COUNT(DISTINCT k.id) AS clicks, COUNT(t.id) AS sales,
         ${sum_if('t.credited = 1', 't.share')} AS earned
       FROM cl_clicks k JOIN cl_share_clicks via ON via.click_id = k.id LEFT JOIN cl_txn t ON t.click_id = k.id
       WHERE k.created_at >= NOW() - INTERVAL 30 DAY GROUP BY k.user_id
     ) sent JOIN loginusers u ON u.id = sent.user_id ORDER BY sent.clicks DESC, u.id`,
  );
  // The totals are taken over all senders before the list is cut to 200. The blocked come from a
  // query of their own, so a blocked member without recent clicks can still be found and let in
  // again.
  return out(true, 'Successfully', {
    totals: { senders: senders.length, clicks: senders.reduce((all, { clicks }) => all + clicks, 0) },
    top: senders.slice(0, 200),
    blocked: await fetch_all<Senders['blocked'][number]>(
      `SELECT b.user_id, u.username, u.owner_name FROM cl_share_block b JOIN loginusers u ON u.id = b.user_id
       ORDER BY b.created_at DESC`,
    ),
  } satisfies Senders);
}

export async function shop_share_block() {
  // The acting admin is settled before the member is looked up.
  const [admin, member] = [await acting(), await account_by_id(param_int('user_id'))];
  if (!member) throw new ApiException('User not found.', 'NOT_FOUND');
  // Anything but '1' lifts the block. Lifting one that does not exist deletes no row and still
  // answers as done.
  const block = param('block') === '1';
  if (block)
    await execute('REPLACE INTO cl_share_block (user_id, reason, created_at) VALUES (?, ?, NOW())', [
      member.id,
      cut(param('reason'), 120),
    ]);
  else await execute('DELETE FROM cl_share_block WHERE user_id = ?', [member.id]);
  // The same sentence goes to the log and to the office.
  const told = `${member.username} ${block ? 'can no longer share' : 'can share again'}.`;
  await admin_log(admin, 'shop_share_block', told);
  return out(true, told);
}
