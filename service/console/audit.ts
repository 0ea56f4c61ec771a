import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { STAFF_PERMS } from '../frame/staff-rights.ts';

/** What was done in the console, newest first. */
export const audit_log = async () =>
  out(
    true,
    'OK',
    await fetch_all(
      `SELECT id, created_at AS date_time, username, action, detail, data, ip
       FROM api_admin_log ORDER BY id DESC LIMIT 500`,
    ),
  );

/** The administrator holds every right; a staff member is answered by his gate. */
export const staff_me = () =>
  out(true, 'OK', { perms: Object.keys(STAFF_PERMS), catalog: STAFF_PERMS, proc_cap: 0 });
