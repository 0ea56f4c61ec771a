// Once all have been put out of an account, some things stay in it that may be somebody else's. Its owner reads them.

import { among } from '../database/conditions.ts';
import { as_one_reader } from '../database/reports.ts';
import { execute, fetch_all } from '../database/sql.ts';
import { type Account, has_proved_email } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { token_hash } from '../frame/passwords.ts';
import { notify_user } from '../messaging/inbox.ts';
import { msg_mask } from '../messaging/redact.ts';
import { bank_ending, read_bank } from './bank-account.ts';
import { changed_by_leaders, numbers_before } from './leader-numbers.ts';
import { TRUSTED } from './sign-in/trusted-devices.ts';

/**
 * Who takes one step after the other has it once in his inbox, on top. Only an older one that says exactly the same goes, and
 * only after the new one stands: whoever was in could have had it written before, and buried it.
 */
async function ask(owner: number, title: string, body: string, link: string): Promise<void> {
  await notify_user(owner, 'alert', title, body, link);
  const [, ...older] = await fetch_all<{ id: number }>(
    `SELECT id FROM app_notif
     WHERE user_id = ? AND deleted_at IS NULL AND read_at IS NULL AND title = ? AND BINARY body = LEFT(?, 600)
     ORDER BY id DESC`,
    [owner, title, body],
  );
  if (older.length === 0) return;
  const [which, ...ids] = among(
    'id',
    older.map(({ id }) => id),
  );
  await execute(`UPDATE app_notif SET deleted_at = NOW() WHERE ${which}`, ids);
}

type Owner = Account & Record<'bank_details' | 'servers' | 'phones', string | null>;

function things_in(account: Owner, number_before?: string): string[] {
  const { mobile_no, email_id, bank_details, delete_requested, kyc_status, servers, phones } = account;
  const bank = read_bank(bank_details);
  const mailbox = msg_mask(email_id ?? '');
  const things: Array<[is_there: unknown, words: string]> = [
    [number_before, `Codes now go to ${mobile_no}, before it was ${number_before}.`],
    [bank, `Payouts go to ${bank_ending(bank ?? {})}.`],
    [delete_requested, 'The account will be deleted within 7 working days, as it was asked for.'],
    [kyc_status === 'Submitted', 'Papers for your KYC wait for our answer.'],
    [has_proved_email(account), `Codes also go to ${mailbox}, until you sign out of all devices.`],
    [phones, `These devices sign in without a code: ${phones}.`],
    [servers, `The API answers these servers: ${servers}.`],
  ];
  return things.flatMap(([is_there, words]) => (is_there ? words : []));
}

async function ask_about_things(owners: number[]): Promise<void> {
  const [is_one, ...values] = among('u.id', owners);
  const accounts = await fetch_all<Owner>(
    `SELECT id, mobile_no, email_id, proved_email, bank_details, delete_requested, kyc_status,
       (SELECT GROUP_CONCAT(ip SEPARATOR ', ') FROM api_ip WHERE user_id = u.id) AS servers,
       (SELECT GROUP_CONCAT(label, DATE_FORMAT(created_at, ' (%e %b)') SEPARATOR ', ')
        FROM api_trusted_devices WHERE ${TRUSTED} AND ? NOT IN (token_hash, old_hash)) AS phones
     FROM loginusers u WHERE ${is_one}`,
    [token_hash(param('device_token')), ...values],
  );
  const numbers = await as_one_reader(true, () => numbers_before(accounts));
  for (const account of accounts) {
    const things = things_in(account, numbers.get(account.id));
    if (things.length > 0)
      await ask(
        account.id,
        'Is all of this yours?',
        `If not, please call us at once. ${things.join(' ')}`,
        '/user/profile',
      );
  }
}

/** A notice has room for a dozen. */
const NAMED = 10;

/**
 * Whoever was in a leader's account may have written SIM cards of his own into others, and goes on there: first of all where
 * there is money.
 */
async function ask_about_numbers(leaders: number[]): Promise<void> {
  const all = await as_one_reader(true, () => changed_by_leaders(leaders));
  for (const [leader, changed] of Map.groupBy(all, ({ member }) => Number(member.leader))) {
    const names = changed
      .toSorted((one, other) => Number(other.member.balance) - Number(one.member.balance))
      .slice(0, NAMED)
      .map(({ member }) => `@${member.username} (${member.mobile_no})`);
    const others = changed.length - names.length;
    await ask(
      leader,
      'Have you changed these mobile numbers?',
      `${names.join(', ')}${others > 0 ? ` and ${others} more` : ''}. If not, somebody else had your phone: correct them under My Team${others > 0 ? ', and call us: we know them all' : ''}.`,
      '/user/team',
    );
  }
}

/** Whoever was in the administrator's account may have let himself in as an employee, and what he wrote counts as right. */
async function ask_about_console(admins: number[]): Promise<void> {
  const [is_one, ...values] = among('u.id', admins);
  const worked = await as_one_reader(true, () =>
    fetch_all<{ id: number; changes: number; employees: string | null }>(
      `SELECT u.id, COUNT(*) AS changes,
         GROUP_CONCAT(DISTINCT IF(action IN ('staff_create', 'staff_reset'), detail, NULL) SEPARATOR ', ') AS employees
       FROM loginusers u JOIN api_admin_log l ON l.user_id = u.id
       WHERE ${is_one} AND usertype = 'mainadmin' AND created_at > NOW() - INTERVAL 7 DAY AND action NOT LIKE 'v:%'
       GROUP BY u.id`,
      values,
    ),
  );
  for (const { id, changes, employees } of worked)
    await ask(
      id,
      'Have you done all of this in the console?',
      `The log shows ${changes} changes by you within a week.${employees ? ` Employees who got a password: ${employees}.` : ''} If somebody else had your phone, look there whom he has let in, and which numbers, keys and addresses he has changed.`,
      '/admin/audit',
    );
}

/** Each owner reads it in the app. */
export const ask_about_rest = (ids: number[]): void =>
  after_response(async () => {
    await ask_about_things(ids);
    await ask_about_numbers(ids);
    await ask_about_console(ids);
  });
