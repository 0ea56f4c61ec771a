import { MEMBER_TYPES } from '../../contract/account.ts';
import { type Paise, paise } from '../../contract/money.ts';
import { fetch_value } from '../database/sql.ts';
import { type Account, is_admin_like } from '../frame/account.ts';
import { bad_input } from '../frame/errors.ts';
import { own } from '../frame/json.ts';
import { is_level } from './registration/form.ts';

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

/** Whether the leader has a say in how the member signs in. API partners and owners of sites are the office's. */
export const holds_keys = (leader: Account, { usertype }: Pick<Account, 'usertype'>): boolean =>
  leader.usertype === 'mainadmin' || is_level(usertype);
