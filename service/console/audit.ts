import { all_of, among, any_of, type Condition } from '../database/conditions.ts';
import { fetch_all, type Value } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { like, param, param_list, report_days, report_page, search_param } from '../frame/input.ts';
import { STAFF_PERMS } from '../frame/staff-rights.ts';

export const log_entries = (where: string, values: Value[]) =>
  fetch_all(
    `SELECT id, created_at AS date_time, username, action, detail, data, ip
     FROM api_admin_log WHERE ${where} ORDER BY id DESC LIMIT ?`,
    [...values, report_page(500, 1000).limit],
  );

/** Actions are stored as codes: whoever asks names those whose words hold his text. */
const mentions = (text: string): Condition =>
  any_of([
    ["CONCAT_WS(' ', username, action, detail, data, ip) LIKE ?", like(text)],
    among('action', param_list('actions')),
  ]);

/** What was done in the console, newest first: of some days, or the last of all. */
export async function audit_log() {
  const { from, to } = report_days();
  const conditions: Condition[] = [];
  if (param('from_date')) conditions.push(['created_at >= ? AND created_at < ? + INTERVAL 1 DAY', from, to]);
  if (param('changes')) conditions.push(["action NOT LIKE 'v:%'"]);
  const text = search_param('q');
  if (text) conditions.push(mentions(text));
  const [where, ...values] = all_of(conditions);
  return out(true, 'OK', await log_entries(where, values));
}

/** The administrator holds every right; a staff member is answered by his gate. */
export const staff_me = () =>
  out(true, 'OK', { perms: Object.keys(STAFF_PERMS), catalog: STAFF_PERMS, proc_cap: 0 });
