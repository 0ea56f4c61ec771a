// A leader may write another mobile number into the accounts that he leads, and their codes go there. Once he has deceived
// somebody, or leads them no more, a SIM card of his own must not open them.

import { among } from '../database/conditions.ts';
import { execute, fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { write_to } from '../messaging/templates.ts';

const OFFICE = "('mainadmin', 'staff')";

type Members = Array<Pick<Account, 'id'>>;

const is_new_number = (log: string) =>
  `${log}.action = 'team_contact' AND NOT JSON_VALUE(${log}.data, '$.from.mobile') <=> JSON_VALUE(${log}.data, '$.to.mobile')`;

/**
 * Whose number was changed within a month, and the one before. He may have done it as their leader, from the list of one of
 * them who leads others, or from the account itself, on the phone on which he once set it up. Whoever lost his codes by an
 * earlier change has called us by now, and what the office has written since is right.
 */
async function changed_by(leader: string, members: Members) {
  const ids = members.map(({ id }) => id);
  const [is_member, ...member] = among('u.id', ids);
  const [is_author, ...author] = among('author.id', ids);
  const changes = await fetch_all<Account & { before: string | null }>(
    `SELECT u.*, JSON_VALUE(l.data, '$.from.mobile') AS \`before\`
     FROM loginusers author JOIN api_admin_log l ON l.user_id = author.id AND ${is_new_number('l')}
     JOIN loginusers u ON u.username = l.detail
     WHERE (author.username = ? OR ${is_author}) AND l.created_at > NOW() - INTERVAL 1 MONTH AND ${is_member}
       AND u.mobile_no <> '' AND author.usertype NOT IN ${OFFICE}
       AND NOT EXISTS (
         SELECT 1 FROM api_admin_log later JOIN loginusers office ON office.id = later.user_id
         WHERE later.detail = l.detail AND later.id > l.id AND ${is_new_number('later')}
           AND office.usertype IN ${OFFICE})
     ORDER BY l.id DESC`,
    [leader, ...author, ...member],
  );
  // The first of several changes, for whoever had that number may be the owner.
  return [...new Map(changes.map((change) => [change.id, change])).values()];
}

const line_of = ({ username, mobile_no, before }: Awaited<ReturnType<typeof changed_by>>[number]): string =>
  `@${username}: ${mobile_no}, before ${before ?? 'none'}`;

/** What the office reads before it gives an account back to its owner: the news go to that number. */
export async function doubt_about_number(account: Account): Promise<string> {
  const [changed] = await changed_by(account.createby, [account]);
  return changed
    ? `This mobile number was changed within a month, and whoever has it reads what is sent now. Call the owner first, and look whether it is his.\n${line_of(changed)}`
    : '';
}

/** What the office reads before it steps between a leader and those whom he leads. */
export async function doubt_about_numbers(leader: string, members: Members): Promise<string> {
  const changed = await changed_by(leader, members);
  if (changed.length === 0) return '';
  const warning = `These mobile numbers were changed within a month, and @${leader} may read their codes. They are taken out with the mail address, and nobody signs in there until you have called and written the right ones in.`;
  return [warning, ...changed.map(line_of)].join('\n');
}

/**
 * Neither number is sure: the one before may be from the day on which he opened the account. So is the mail address, to which
 * codes go where there is no number.
 */
export async function take_out_numbers(leader: string, members: Members): Promise<void> {
  for (const { before, ...owner } of await changed_by(leader, members)) {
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
