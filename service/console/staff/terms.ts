// What an employee may do, how much and from where.

import { isIP } from 'node:net';
import { USUAL_PROC_CAP } from '../../../contract/staff.ts';
import { update_of } from '../../database/insertion.ts';
import { execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { bad_input } from '../../frame/errors.ts';
import { param, param_list, was_sent } from '../../frame/input.ts';
import { write_json } from '../../frame/json.ts';
import { addresses_in, known_rights } from '../../frame/staff.ts';
import { cut } from '../../frame/text.ts';

type Terms = { perms?: string[]; proc_cap?: number; ip_list?: string };

function daily_limit(): number {
  const typed = param('proc_cap') || String(USUAL_PROC_CAP);
  if (!/^\d{1,6}$/.test(typed))
    throw bad_input('The daily limit must be a whole number of six digits at most.');
  return Number(typed);
}

/** Addresses are compared exactly, so a range or a slip would shut the employee out without a word. */
function allowed_addresses(): string {
  const list = param('ip_list').toLowerCase();
  if (list.length > 500) throw bad_input('The list of addresses can have 500 characters at most.');
  const wrong = addresses_in(list).find((address) => !isIP(address));
  if (wrong) throw bad_input(`"${cut(wrong, 50)}" is not an IP address.`);
  return list;
}

/** What the request leaves out stays as it is. */
export function read_terms(): Terms {
  return {
    ...(was_sent('perms') && { perms: known_rights([...new Set(param_list('perms'))]) }),
    ...(was_sent('proc_cap') && { proc_cap: daily_limit() }),
    ...(was_sent('ip_list') && { ip_list: allowed_addresses() }),
  };
}

/** Makes the employee's row where he has none. */
export async function store_terms(id: number, { perms, ...limits }: Terms, by: Account): Promise<void> {
  await execute(
    `INSERT INTO staff_perms (user_id, perms, created_by, created_at) VALUES (?, '[]', ?, NOW())
     ON DUPLICATE KEY UPDATE user_id = user_id`,
    [id, by.id],
  );
  const row = { ...(perms && { perms: write_json(perms) }), ...limits, updated_at: now() };
  await execute(...update_of('staff_perms', id, row, 'user_id'));
}
