// A leader may write another mobile number into the accounts that he leads, and their codes go there. A SIM card of his own
// must not open them once he has deceived somebody, nor one of whoever had his phone.

import { among, type Condition } from '../database/conditions.ts';
import { execute, fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { write_to } from '../messaging/templates.ts';

type Members = Array<Pick<Account, 'id'>>;

const CHANGED_BY = "SELECT detail FROM api_admin_log WHERE user_id = ? AND action = 'team_contact'";

type Change = Account & { before: string | null; author: number; by_office: number };

/**
 * Whose mobile number was changed within a month, and the one before. Whoever lost his codes by an earlier change has called
 * us by now, and what the office has written since is right. With `by`, only what that account has changed.
 */
async function changed_numbers([is_meant, ...values]: Condition, by = 0): Promise<Change[]> {
  const changes = await fetch_all<Change>(
    `SELECT u.id, u.username, u.owner_name, u.mobile_no, u.email_id, u.balance, author.id AS author,
       author.usertype IN ('mainadmin', 'staff') AS by_office, JSON_VALUE(data, '$.from.mobile') AS \`before\`
     FROM loginusers u JOIN api_admin_log l ON l.detail = u.username JOIN loginusers author ON author.id = l.user_id
     WHERE ${is_meant} AND u.mobile_no <> '' AND action = 'team_contact' AND l.created_at > NOW() - INTERVAL 1 MONTH
       AND NOT JSON_VALUE(data, '$.from.mobile') <=> JSON_VALUE(data, '$.to.mobile')
     ORDER BY l.id DESC`,
    values,
  );
  const [found, put_right] = [new Map<number, Change>(), new Set<number>()];
  // The first of several changes, for whoever had that number may be the owner.
  for (const change of changes)
    if (change.by_office) put_right.add(change.id);
    else if (!put_right.has(change.id) && (!by || change.author === by)) found.set(change.id, change);
  return [...found.values()];
}

/**
 * Their leader may have done it as such, from the list of one of them who leads others, or from the account itself, on the
 * phone on which he once set it up.
 */
function changed_in(members: Members) {
  const ids = members.map(({ id }) => id);
  return changed_numbers(among('u.id', ids));
}

/** By the leader, or whoever had his phone. The numbers of those who have left him are not his to read. */
export const changed_in_team_of = ({ id, username }: Pick<Account, 'id' | 'username'>) =>
  changed_numbers(['u.createby = ?', username], id);

/** Whoever has a shop's former SIM card may have written that one back, as its leader does who puts a number right. */
const before_it = ({ before, mobile_no }: Change): string =>
  before === mobile_no ? 'changed and changed back' : `before ${before ?? 'none'}`;

const listed = (warning: string, changes: Change[]): string =>
  changes.length === 0
    ? ''
    : [warning, ...changes.map((one) => `@${one.username}: ${one.mobile_no}, ${before_it(one)}`)].join('\n');

/** What the office reads before it writes to members: it may be somebody else who gets that. */
export const doubt_about_readers = async (members: Members): Promise<string> =>
  listed(
    'New mobile number within a month: whoever has it reads what is sent now. First call the one before, and ask whether the new one is right.',
    await changed_in(members),
  );

/** Before it gives a leader his account back. */
export const doubt_about_team = async ({ id, username }: Pick<Account, 'id' | 'username'>): Promise<string> =>
  listed(
    `@${username} has changed mobile numbers of others within a month. Ask him whether each was his work: if somebody else had his phone, write the right ones in under “Edit”.`,
    await changed_numbers([`u.id <> ? AND u.username IN (${CHANGED_BY})`, id, id], id),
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
      for (const mobile_no of new Set([before, owner.mobile_no]))
        if (mobile_no)
          await write_to({ ...owner, mobile_no }, 'ACCOUNT_CHANGED', {
            NEWS: 'it has no mobile number now, please call us',
          });
    });
  }
}
