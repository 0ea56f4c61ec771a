import { MEMBER_TYPES } from '../../contract/account.ts';
import { type Paise, paise, rupees, short_rupees } from '../../contract/money.ts';
import { HIGHEST_NSDL_RATE } from '../../contract/team.ts';
import { fetch_all, fetch_value } from '../database/sql.ts';
import { type Account, account_by_id, account_by_username, is_admin_like } from '../frame/account.ts';
import { bad_input } from '../frame/errors.ts';
import { own } from '../frame/json.ts';
import { home_site } from '../frame/site.ts';
import { after_leader, sign_in_anew } from './left-behind.ts';
import { default_rates, is_level, LEVELS } from './registration/form.ts';

/**
 * Nobody could fund or reach the users of somebody who leads no more. Ask while nobody joins. Who has users from
 * earlier days may stay what he is.
 */
export async function refuse_to_orphan(
  { id, username }: Account,
  usertype: Account['usertype'],
): Promise<void> {
  const now = await fetch_value<Account['usertype']>('SELECT usertype FROM loginusers WHERE id = ?', [id]);
  if (usertype === now || is_admin_like({ usertype })) return;
  const users = Number(await fetch_value('SELECT COUNT(*) FROM loginusers WHERE createby = ?', [username]));
  if (users > 0)
    throw bad_input(
      `${users} ${users === 1 ? 'user stands' : 'users stand'} under @${username}, and this user type cannot lead. Move them to another parent first.`,
    );
}

const rank = (usertype: string) => Object.keys(LEVELS).indexOf(usertype);

/**
 * Who leads must pay less for an NSDL PAN than his users will, so a promotion brings his rate down to the standard of
 * his new level: never below his own leader's, and never up.
 */
export async function promoted_rate({ id }: Account, usertype: string): Promise<{ p_nsdl?: string }> {
  const member = await account_by_id(id);
  if (!member || !is_level(usertype) || rank(usertype) <= rank(member.usertype)) return {};
  const leader = await account_by_username(member.createby);
  const [now, floor] = [paise(member.p_nsdl ?? 0), paise(leader?.p_nsdl ?? 0)];
  const standard = default_rates(await home_site(member), usertype).p_nsdl;
  const rate = Math.min(now, Math.max(standard > 0 ? paise(standard) : now, floor)) as Paise;
  if (rate >= paise(HIGHEST_NSDL_RATE)) {
    const whose =
      floor >= rate ? `@${leader?.username}’s own NSDL rate` : 'The standard NSDL rate of that level';
    throw bad_input(
      `${whose} is ${short_rupees(rate)}, so @${member.username} could create nobody. Lower it first.`,
    );
  }
  return rate < now ? { p_nsdl: rupees(rate) } : {};
}

/**
 * The least that somebody's users pay for an NSDL PAN; nothing where they sell none. Those below a user without a price
 * count in his place, as they do for a margin.
 */
export const lowest_rate_below = async ({ username }: Pick<Account, 'username'>): Promise<Paise> =>
  paise(
    (await fetch_value(
      `WITH RECURSIVE below AS (
         SELECT username, p_nsdl FROM loginusers WHERE createby = ?
         UNION SELECT u.username, u.p_nsdl FROM below b JOIN loginusers u ON u.createby = b.username AND b.p_nsdl = 0)
       SELECT MIN(p_nsdl) FROM below WHERE p_nsdl > 0`,
      [username],
    )) ?? 0,
  );

/**
 * An NSDL margin is counted from the price of the account just below. Where a leader pays more than that one, each sale
 * would bring those above him more than it holds.
 */
export const doubt_about_price = (leader: Pick<Account, 'username'>, price: Paise, below: Paise): string =>
  below > 0 && below < price
    ? `An NSDL PAN would cost @${leader.username} Rs.${short_rupees(price)}, and users of his Rs.${short_rupees(below)}. ` +
      'We would pay the difference to those above him, on each application. Change one of the two prices first.'
    : '';

/** The owner of a site comes with that. */
const EVERY_TYPE = MEMBER_TYPES.filter((type) => type !== 'wluser');

const CREATES: Record<string, string[]> = {
  distributor: ['retailer'],
  supdistributor: ['retailer', 'distributor'],
  wluser: EVERY_TYPE,
  mainadmin: EVERY_TYPE,
};

/** Whom a leader opens accounts for. */
export const creatable_types = ({ usertype }: Account): string[] => own(CREATES, usertype) ?? [];

/**
 * Whether the leader has a say in how the member signs in. API partners and owners of sites are the office's, and so is
 * whoever was promoted to a level for which the leader could not open an account.
 */
export const holds_keys = (leader: Account, { usertype }: Pick<Account, 'usertype'>): boolean =>
  leader.usertype === 'mainadmin' || (is_level(usertype) && creatable_types(leader).includes(usertype));

/**
 * After somebody's type has changed: a leader who has no say any more in an account may have set it up, and be in it. He
 * may be the one above, or this one himself.
 */
export async function end_lost_keys(before: Account, usertype: Account['usertype']): Promise<void> {
  const now = { ...before, usertype };
  const news = `@${before.username} has a new type, please sign in again`;
  const leader = await account_by_username(before.createby);
  if (leader && holds_keys(leader, before) && !holds_keys(leader, now))
    await sign_in_anew(
      [before],
      after_leader(leader.username, 'your account has a new type, please sign in again'),
    );
  const led = await fetch_all<Account>('SELECT id, usertype FROM loginusers WHERE createby = ?', [
    before.username,
  ]);
  const lost = led.filter((one) => holds_keys(before, one) && !holds_keys(now, one));
  await sign_in_anew(lost, after_leader(before.username, news));
}
