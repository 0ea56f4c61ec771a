import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { upline_chain } from '../../money/upline.ts';

/** How many steps below its leader a team reaches. */
const DEPTH = 6;

export const forbidden = (words: string): ApiException => new ApiException(words, 'FORBIDDEN', 403);

export function need_team(member: Account): Account {
  if (member.usertype === 'retailer') throw forbidden('Not allowed for retailer accounts.');
  return member;
}

/** To the administrator everybody is a direct user, but for his employees, who are in nobody's team. */
export const is_direct_user = (leader: Account, { createby, usertype }: Account): boolean =>
  usertype !== 'staff' &&
  (leader.usertype === 'mainadmin' || createby.toLowerCase() === leader.username.toLowerCase());

/** The account of this number, when it is the leader's to see or, with `direct_only`, to change. */
export async function team_target(leader: Account, id: number, direct_only = false): Promise<Account> {
  const target = await account_by_id(id);
  if (!target || target.id === leader.id) throw new ApiException('User not found.', 'NOT_FOUND', 404);
  if (is_direct_user(leader, target)) return target;
  if (direct_only) throw forbidden('You can change only the users you created yourself.');
  const above = await upline_chain(target, DEPTH);
  if (!above.some((parent) => parent.id === leader.id)) throw forbidden('This user is not in your team.');
  return target;
}
