/*
 * Reads the accounts below a leader from `loginusers`, as a page of members, as totals per user
 * type, or as the chosen fields of one row. The list and the totals share one condition on
 * `createby`, so both speak of direct users. A list request first settles whose users are meant,
 * then filters and pages them, and takes its balance from the totals, which know nothing of the
 * filters.
 */
import { paise, plus, rupees } from '../../../contract/money.ts';
import { MEMBER_RATES, type TeamMember, type TeamSummary } from '../../../contract/team.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { bad_input } from '../../frame/answer.ts';
import { like, param, param_int, report_page, search_param } from '../../frame/input.ts';
import { photo_url } from '../../frame/photos.ts';
import { team_target } from './target.ts';

/**
 * The names go into the SELECT as they stand and also choose what `member_details` hands out, so a
 * column added here shows up in both answers.
 */
const LISTED = [
  ...`id username owner_name shop_name mobile_no email_id usertype plan_name balance status kyc_status
      date_time`.split(/\s+/),
  ...MEMBER_RATES,
];

/**
 * A column that the row lacks comes out as null, so the answer has the same keys for every member.
 */
export const member_details = (member: Row): Row =>
  Object.fromEntries(
    [...LISTED, 'createby', 'address', 'state', 'pin_code'].map((column) => [column, member[column] ?? null]),
  );

/** The direct users of an account, on whatever site he looks for them. */
export const directly_under = ({ username }: Account): Condition => ['createby = ?', username];

export async function team_summary(leader: Account): Promise<TeamSummary> {
  // The first element is the SQL text, the rest are the values for its question marks.
  const [where, ...values] = directly_under(leader);
  const by_type = await fetch_all<TeamSummary['by_type'][number]>(
    `SELECT usertype, COUNT(*) AS users, SUM(balance) AS balance FROM loginusers WHERE ${where} GROUP BY usertype`,
    values,
  );
  return {
    direct: by_type.reduce((sum, { users }) => sum + users, 0),
    by_type,
    balance: rupees(plus(...by_type.map(({ balance }) => paise(balance)))),
  };
}

async function listed_parent(leader: Account): Promise<Account> {
  const id = param_int('parent_id');
  // This has to come before `team_target`, which answers NOT_FOUND when a leader asks for himself.
  if (id <= 0 || id === leader.id) return leader;
  const parent = await team_target(leader, id);
  if (parent.usertype === 'retailer') throw bad_input('A retailer has no users.');
  return parent;
}

/** One level of the team: the leader's own users, or those of a member. */
export async function team_list(leader: Account) {
  const parent = await listed_parent(leader);
  const [usertype, text] = [param('usertype'), search_param('search_input')];
  const { limit, offset } = report_page();
  const conditions = [directly_under(parent)];
  if (usertype) conditions.push(['usertype = ?', usertype]);
  // CONCAT_WS passes over a NULL column, where CONCAT would make the whole text NULL and lose the
  // row.
  if (text)
    conditions.push(["CONCAT_WS(' ', username, owner_name, shop_name, mobile_no) LIKE ?", like(text)]);
  const [where, ...values] = all_of(conditions);
  const rows = await fetch_all<TeamMember>(
    `SELECT ${LISTED.join()}, (SELECT COUNT(*) FROM loginusers below WHERE below.createby = u.username) AS team_size
     FROM loginusers u WHERE ${where} ORDER BY id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  // One after the other: a photo that is shown for the first time is cut from the KYC's.
  for (const row of rows) row.photo_url = await photo_url(row.id);
  return { rows, downline_balance: (await team_summary(parent)).balance, parent: parent.username };
}
