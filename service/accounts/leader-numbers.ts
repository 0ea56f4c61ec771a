// A leader may write another mobile number into the accounts that he leads, and their codes go there. A SIM card of his own
// must not open them once he has deceived somebody, nor one of whoever had his phone.

import { among, type Condition } from '../database/conditions.ts';
import { execute, fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { write_to } from '../messaging/templates.ts';

const OFFICE = "('mainadmin', 'staff')";

type Members = Array<Pick<Account, 'id'>>;

const is_new_number = (log: string) =>
  `${log}.action = 'team_contact' AND NOT JSON_VALUE(${log}.data, '$.from.mobile') <=> JSON_VALUE(${log}.data, '$.to.mobile')`;

/**
 * Where an `author` has changed the number of `u` within a month, and the one before. Whoever lost his codes by an earlier
 * change has called us by now, and what the office has written since is right.
 */
async function changed_numbers([is_meant, ...values]: Condition) {
  const changes = await fetch_all<Account & { before: string | null }>(
    `SELECT u.*, JSON_VALUE(l.data, '$.from.mobile') AS \`before\`
     FROM loginusers author JOIN api_admin_log l ON l.user_id = author.id AND ${is_new_number('l')}
     JOIN loginusers u ON u.username = l.detail
     WHERE ${is_meant} AND l.created_at > NOW() - INTERVAL 1 MONTH
       AND u.mobile_no <> '' AND author.usertype NOT IN ${OFFICE}
       AND NOT EXISTS (
         SELECT 1 FROM api_admin_log later JOIN loginusers office ON office.id = later.user_id
         WHERE later.detail = l.detail AND later.id > l.id AND ${is_new_number('later')}
           AND office.usertype IN ${OFFICE})
     ORDER BY l.id DESC`,
    values,
  );
  // The first of several changes, for whoever had that number may be the owner.
  return [...new Map(changes.map((change) => [change.id, change])).values()];
}

/**
 * Their leader may have done it as such, from the list of one of them who leads others, or from the account itself, on the
 * phone on which he once set it up.
 */
function changed_in(members: Members) {
  const ids = members.map(({ id }) => id);
  return changed_numbers(among('u.id', ids));
}

/** By a leader, or whoever had his phone, and not put right since. */
async function changed_by({ id }: Pick<Account, 'id'>, where: string) {
  const changes = await changed_numbers([`author.id = ? AND ${where}`, id]);
  return changes.filter(({ before, mobile_no }) => before !== mobile_no);
}

/** The numbers of those who have left him are not his to read. */
export const changed_in_team_of = (leader: Pick<Account, 'id'>) =>
  changed_by(leader, 'u.createby = author.username');

const listed = (warning: string, changes: Awaited<ReturnType<typeof changed_numbers>>): string =>
  changes.length === 0
    ? ''
    : [
        warning,
        ...changes.map((one) => `@${one.username}: ${one.mobile_no}, before ${one.before ?? 'none'}`),
      ].join('\n');

/** What the office reads before it writes to members: it may be somebody else who gets that. */
export const doubt_about_readers = async (members: Members): Promise<string> =>
  listed(
    'New mobile number within a month: whoever has it reads what is sent now. First call the one before, and ask whether the new one is right.',
    await changed_in(members),
  );

/** Before it gives a leader his account back. */
export const doubt_about_team = async (leader: Pick<Account, 'id' | 'username'>): Promise<string> =>
  listed(
    `@${leader.username} has changed mobile numbers of others within a month. Ask him whether each was his work: if somebody else had his phone, write the right ones in under “Edit”.`,
    await changed_by(leader, 'u.id <> author.id'),
  );

/** Before it gives anybody his account back: the news go to his number. */
export const doubts_about_owner = async (account: Account): Promise<string[]> => [
  await doubt_about_readers([account]),
  await doubt_about_team(account),
];

/** Before it shuts out a leader who has deceived somebody. */
export const doubt_about_deceiver = async (leader: string, members: Members): Promise<string> =>
  listed(
    `These mobile numbers were changed within a month, and @${leader} may read their codes. They are taken out with the mail address, and nobody signs in there until you have called and written the right ones in.`,
    await changed_in(members),
  );

/**
 * Neither number is sure: the one before may be from the day on which he opened the account. So is the mail address, to
 * which codes go where there is no number.
 */
export async function take_out_numbers(members: Members): Promise<void> {
  for (const { before, ...owner } of await changed_in(members)) {
    await execute('UPDATE loginusers SET mobile_no = NULL, email_id = NULL WHERE id = ?', [owner.id]);
    after_response(async () => {
      for (const mobile_no of [before, owner.mobile_no])
        if (mobile_no)
          await write_to({ ...owner, mobile_no }, 'ACCOUNT_CHANGED', {
            NEWS: 'it has no mobile number now, please call us',
          });
    });
  }
}
