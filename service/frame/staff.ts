import { execute, fetch_one } from '../database/sql.ts';
import type { Account } from './account.ts';
import { admin_log } from './admin-log.ts';
import { type Answer, ApiException, bad_input, out } from './answer.ts';
import { today } from './clock.ts';
import { action, param, param_int } from './input.ts';
import { read_json } from './json.ts';
import { limit_reached, throttle, within_limit } from './limits.ts';
import type { PasswordHash } from './passwords.ts';
import { client_ip, request } from './request.ts';
import { staff_answer } from './staff-mask.ts';
import {
  STAFF_ACTIONS,
  STAFF_LOGGED_READS,
  STAFF_OPEN_ONE,
  STAFF_PERMS,
  type StaffPermission,
} from './staff-rights.ts';

type StaffRow = {
  user_id: number;
  perms: string;
  proc_cap: number;
  ip_list: string;
  /** The rights that still exist, in the stored order. */
  perm_list: StaffPermission[];
};

export async function staff_row(id: number): Promise<StaffRow | undefined> {
  const row = await fetch_one<Omit<StaffRow, 'perm_list'>>(
    'SELECT user_id, perms, proc_cap, ip_list FROM staff_perms WHERE user_id = ?',
    [id],
  );
  return row && { ...row, perm_list: known_rights(read_json(row.perms)) };
}

/** The administrator may do everything. */
export const may = async ({ id, usertype }: Account, right: StaffPermission): Promise<boolean> =>
  usertype !== 'staff' || Boolean((await staff_row(id))?.perm_list.includes(right));

export const known_rights = (list: unknown): StaffPermission[] =>
  (Array.isArray(list) ? list : []).filter(
    (key): key is StaffPermission => typeof key === 'string' && Object.hasOwn(STAFF_PERMS, key),
  );

export const addresses_in = (list: string): string[] => list.split(/[\s,;]+/).filter(Boolean);

/** An empty list lets the member work from anywhere. */
function staff_ip_ok(list: string, address: string): boolean {
  const known = addresses_in(list);
  return known.length === 0 || known.includes(address);
}

export const staff_pin_set = (id: number, pin: PasswordHash): Promise<number> =>
  execute('UPDATE staff_perms SET pin_hash = ?, updated_at = NOW() WHERE user_id = ?', [pin, id]);

const CONTACT = /https?:\/\/|www\.|[a-z0-9._-]@[a-z0-9.-]|\d[\d\s-]{8,}\d/i;

// Both look like phone numbers.
const ORDER_IDS = /\b[a-z]*(\d{12}[0-9a-f]{3,6}|[0-9a-f]{24})\b/gi;
const DATES = /\b([0-3]?\d-[01]?\d-(20)?\d\d|20\d\d-\d\d-\d\d)\b/g;

/** A member could otherwise send customers to a payment outside the platform. */
export function staff_clean_text(text: string): void {
  if (CONTACT.test(text.replace(ORDER_IDS, 'order').replace(DATES, 'day')))
    throw bad_input('Do not write links, phone numbers or UPI ids in a message to a customer.');
}

const refuse = (words: string) => new ApiException(words, 'FORBIDDEN', 403);

/** An office's line may have got another address over night, so it is told which one the administrator has to add. */
export async function refuse_foreign_address(member: Account, ip_list = ''): Promise<void> {
  if (staff_ip_ok(ip_list, client_ip())) return;
  await admin_log(member, 'staff_ip_denied', action());
  throw refuse(
    `This account cannot be used from ${client_ip()}. Ask the administrator to add this address under Employees.`,
  );
}

/** Stands before every action of a staff member; answers by itself when he asks for his own rights. */
export async function staff_gate(member: Account): Promise<Answer | null> {
  const row = await staff_row(member.id);
  const asked = action();
  if (!row) throw refuse('This staff account has no permissions.');
  await refuse_foreign_address(member, row.ip_list);
  await throttle(`staff:all:${member.id}`, 1500, 3600);
  if (asked === 'staff_me')
    return out(true, 'OK', { perms: row.perm_list, catalog: STAFF_PERMS, proc_cap: row.proc_cap });

  const right = STAFF_ACTIONS.get(asked)?.find((key) => row.perm_list.includes(key));
  if (!right) {
    await admin_log(member, 'staff_denied', asked.slice(0, 60));
    throw refuse('You do not have permission for this.');
  }
  await limit_work(member.id, asked, right, row.proc_cap);
  if (asked === 'complaint_reply') staff_clean_text(param('admin_msg'));
  if (asked === 'paam_hold') staff_clean_text(param('reason'));
  if (STAFF_LOGGED_READS.has(asked))
    await admin_log(member, `v:${asked}`, (param('id') || param('q') || param('search_input')).slice(0, 60));
  request().staff_filter = staff_answer(asked, row.perm_list.includes('kyc_full'));
  return null;
}

const LOOKS = 180;

/** Whoever was looked at in this hour costs nothing more: his papers are several pictures. */
async function limit_looks(id: number, asked: string): Promise<void> {
  const seen = STAFF_OPEN_ONE.has(asked) && `staff:seen:${id}:${param_int('id')}`;
  if (seen && (await limit_reached(seen, 1))) return;
  const words = `You have looked at ${LOOKS} people or lists within an hour, and may open no more for now. Please wait up to an hour.`;
  await throttle(`staff:look:${id}`, LOOKS, 3600, words);
  if (seen) await within_limit(seen, 1, 3600);
}

/** Status checks and refunds cost money, and look-ups could page through all customers. */
async function limit_work(
  id: number,
  asked: string,
  right: StaffPermission,
  proc_cap: number,
): Promise<void> {
  if (right === 'check_status' || asked === 'recharge_check') {
    await throttle(`staff:chk:${id}`, 150, 3600);
    await throttle(`staff:chkd:${id}`, 800, 86_400);
  }
  if (right === 'view_users' || right === 'kyc_view') await limit_looks(id, asked);
  if (asked === 'paam_process') {
    const most = Math.max(1, proc_cap);
    const words = `You have processed ${most} ${most === 1 ? 'form' : 'forms'} today, and may process no more. You can go on tomorrow.`;
    await throttle(`staff:proc:${id}:${today()}`, most, 86_400, words);
  }
  if (asked === 'recharge_dispute') await throttle(`staff:disp:${id}`, 60, 86_400);
}
