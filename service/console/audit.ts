import { fetch_all, type Value } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { param, report_days, report_page } from '../frame/input.ts';
import { STAFF_PERMS } from '../frame/staff-rights.ts';

export const log_entries = (where: string, values: Value[]) =>
  fetch_all(
    `SELECT id, created_at AS date_time, username, action, detail, data, ip
     FROM api_admin_log WHERE ${where} ORDER BY id DESC LIMIT ?`,
    [...values, report_page(500, 1000).limit],
  );

/** What was done in the console, newest first: of some days, or the last of all. */
export async function audit_log() {
  const { from, to } = report_days();
  const days = param('from_date') ? 'created_at >= ? AND created_at < ? + INTERVAL 1 DAY' : 'TRUE';
  const changes = param('changes') ? "action NOT LIKE 'v:%'" : 'TRUE';
  return out(true, 'OK', await log_entries(`${days} AND ${changes}`, param('from_date') ? [from, to] : []));
}

/** The administrator holds every right; a staff member is answered by his gate. */
export const staff_me = () =>
  out(true, 'OK', { perms: Object.keys(STAFF_PERMS), catalog: STAFF_PERMS, proc_cap: 0 });
