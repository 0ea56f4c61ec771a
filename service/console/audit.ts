import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { date_range, page_limit, param } from '../frame/input.ts';
import { STAFF_PERMS } from '../frame/staff-rights.ts';

/** What was done in the console, newest first: of some days, or the last of all. */
export async function audit_log() {
  const { from, to } = date_range();
  const days = param('from_date') ? 'created_at >= ? AND created_at < ? + INTERVAL 1 DAY' : 'TRUE';
  const changes = param('changes') ? "action NOT LIKE 'v:%'" : 'TRUE';
  const rows = await fetch_all(
    `SELECT id, created_at AS date_time, username, action, detail, data, ip
     FROM api_admin_log WHERE ${days} AND ${changes} ORDER BY id DESC LIMIT ?`,
    [...(param('from_date') ? [from, to] : []), page_limit(500, 1000).limit],
  );
  return out(true, 'OK', rows);
}

/** The administrator holds every right; a staff member is answered by his gate. */
export const staff_me = () =>
  out(true, 'OK', { perms: Object.keys(STAFF_PERMS), catalog: STAFF_PERMS, proc_cap: 0 });
