// A leader may write another mobile number into the accounts that he leads, and their codes go there. A SIM card of his own
// must not open them once he has deceived somebody, nor one of whoever had his phone.

import { among, type Condition } from '../database/conditions.ts';
import { execute, fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { write_to } from '../messaging/templates.ts';

/** What our log knows of each mobile number that was written in place of another one. */
export const NUMBER_CHANGES = `(SELECT id, user_id AS author, detail AS username, created_at,
    JSON_VALUE(data, '$.from.mobile') AS old, JSON_VALUE(data, '$.to.mobile') AS number
  FROM api_admin_log WHERE action = 'team_contact'
    AND NOT JSON_VALUE(data, '$.from.mobile') <=> JSON_VALUE(data, '$.to.mobile')) AS changes`;

const LATELY = 'changes.created_at > NOW() - INTERVAL 1 MONTH';

/** Who had this number until somebody changed it, within a month. */
export const HAD_NUMBER = `username IN (SELECT changes.username FROM ${NUMBER_CHANGES} WHERE old = ? AND ${LATELY})`;

type Members = Array<Pick<Account, 'id'>>;

/** A mobile number that somebody has written into a member's account. */
type Change = Account & {
  leader: number | null;
  author: number;
  author_name: string;
  by_office: number;
  old: string | null;
};

/** Whose number may be somebody else's. */
type Doubtful = {
  member: Change;
  /** The numbers before it, newest first: each may be the owner's. */
  before: string[];
  authors: number[];
};

/**
 * What is doubtful of an account's changes, newest first. Whoever lost his codes by an earlier one has called us by now, and
 * what the office has written since is right.
 */
function since_office(changes: Change[]): Doubtful[] {
  const right = changes.findIndex(({ by_office }) => by_office);
  const since = right < 0 ? changes : changes.slice(0, right);
  return since.slice(0, 1).map((member) => ({
    member,
    before: [...new Set(since.flatMap(({ old }) => (old && old !== member.mobile_no ? old : [])))],
    authors: since.map(({ author }) => author),
  }));
}

async function changed_numbers([is_meant, ...values]: Condition): Promise<Doubtful[]> {
  const changes = await fetch_all<Change>(
    `SELECT u.id, u.username, u.owner_name, u.mobile_no, u.email_id, u.balance, leader.id AS leader, author.id AS author,
       author.username AS author_name, author.usertype IN ('mainadmin', 'staff') AS by_office, old
     FROM loginusers u LEFT JOIN loginusers leader ON leader.username = u.createby
     JOIN ${NUMBER_CHANGES} ON changes.username = u.username JOIN loginusers author ON author.id = changes.author
     WHERE ${is_meant} AND u.mobile_no <> '' AND ${LATELY} ORDER BY changes.id DESC`,
    values,
  );
  return [...Map.groupBy(changes, ({ id }) => id).values()].flatMap(since_office);
}

/**
 * Their leader may have done it as such, from the list of one of them who leads others, or from the account itself, on the
 * phone on which he once set it up.
 */
function changed_in(members: Members): Promise<Doubtful[]> {
  const ids = members.map(({ id }) => id);
  return changed_numbers(among('u.id', ids));
}

/** By these leaders, or whoever had their phones. The numbers of those who have left them are not theirs to read. */
export async function changed_by_leaders(leaders: number[]): Promise<Doubtful[]> {
  const changed = await changed_numbers(among('leader.id', leaders));
  return changed.filter(({ member, authors }) => authors.some((author) => author === member.leader));
}

/** The oldest is most likely the owner's. Whoever writes many buries neither that one nor what stands beside it. */
function in_words({ before }: Doubtful): string {
  const others = before.length - 4;
  const named = others > 0 ? [...before.slice(0, 3), `${others} more`, before.at(-1)] : before;
  return named.join(', before that ') || 'none';
}

/** Those of them whose number is doubtful, with the ones before. */
export const numbers_before = async (members: Members): Promise<Map<number | null, string>> =>
  new Map((await changed_in(members)).map((one) => [one.member.id, in_words(one)]));

const listed = (warning: string, changed: Doubtful[]): string =>
  [
    ...(changed.length > 0 ? [warning] : []),
    ...changed.map((one) => {
      const { username, mobile_no, author_name } = one.member;
      const author = author_name === username ? 'in its own profile' : `by @${author_name}`;
      return `@${username}: ${mobile_no}, before ${in_words(one)}. Written ${author}.`;
    }),
  ].join('\n');

/**
 * Whoever calls first would get an account that has no number. Those that it had are known for as long as the log is, with
 * whoever has written them; the newest may be why it has none.
 */
async function doubt_about_missing(members: Members): Promise<string> {
  const [is_meant, ...values] = among(
    'u.id',
    members.map(({ id }) => id),
  );
  const changes = await fetch_all<{ username: string; number: string; old: string; author: string }>(
    `SELECT u.username, number, old, author.username AS author
     FROM loginusers u LEFT JOIN ${NUMBER_CHANGES} ON changes.username = u.username
     LEFT JOIN loginusers author ON author.id = changes.author
     WHERE ${is_meant} AND COALESCE(u.mobile_no, '') = '' ORDER BY changes.id DESC`,
    values,
  );
  if (changes.length === 0) return '';
  const accounts = [...Map.groupBy(changes, ({ username }) => username)].map(([username, its]) => {
    const numbers = new Map<string, string>();
    for (const { number, old, author } of its) {
      if (number) numbers.set(number, ` (written by @${author})`);
      if (old && !numbers.has(old)) numbers.set(old, '');
    }
    return `@${username}: ${[...numbers].map((one) => one.join('')).join(', before that ') || 'none known'}.`;
  });
  return [
    'No mobile number: whoever asks first would get the account. Call those that it had, and compare the caller’s papers with those under “KYC”.',
    ...accounts,
  ].join('\n');
}

/** What the office reads before it writes to members: it may be somebody else who gets that. */
export const doubt_about_readers = async (members: Members): Promise<string> =>
  [
    listed(
      'New mobile number. Call it and each one before it first. If two people say that the account is theirs, compare their papers with those under “KYC” before you change anything.',
      await changed_in(members),
    ),
    await doubt_about_missing(members),
  ]
    .filter(Boolean)
    .join('\n');

/** Before it gives a leader his account back. */
export async function doubt_about_team({ id, username }: Pick<Account, 'id' | 'username'>): Promise<string> {
  const his = `SELECT changes.username FROM ${NUMBER_CHANGES} WHERE author = ?`;
  const changed = await changed_numbers([`u.id <> ? AND u.username IN (${his})`, id, id]);
  return listed(
    `@${username} has changed mobile numbers of others within a month. Ask him whether he did each of these himself. If somebody else had his phone, correct them under “Edit”.`,
    changed.filter(({ authors }) => authors.includes(id)),
  );
}

/** Before it shuts out a leader who has deceived somebody. */
export const doubt_about_deceiver = async (leader: string, members: Members): Promise<string> =>
  listed(
    `@${leader} may read the codes of these new mobile numbers. They are taken out with the mail address: nobody signs in there until you have called the owner and written the right number in.`,
    await changed_in(members),
  );

/**
 * None of them is sure: the first may be from the day on which he opened the account. So is the mail address, to which codes
 * go where there is no number.
 */
export async function take_out_numbers(members: Members): Promise<void> {
  for (const { member, before } of await changed_in(members)) {
    await execute('UPDATE loginusers SET mobile_no = NULL, email_id = NULL WHERE id = ?', [member.id]);
    after_response(async () => {
      for (const mobile_no of [member.mobile_no, ...before])
        await write_to({ ...member, mobile_no }, 'ACCOUNT_CHANGED', {
          NEWS: 'it has no mobile number now, please call us',
        });
    });
  }
}
