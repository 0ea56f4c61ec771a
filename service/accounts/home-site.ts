import { among } from '../database/conditions.ts';
import { execute, fetch_all, fetch_value } from '../database/sql.ts';
import { type Account, account_by_id, account_by_username } from '../frame/account.ts';
import { deployment } from '../frame/config.ts';
import { domain_of } from '../frame/site.ts';
import { while_nobody_joins } from './new-account.ts';

/** Where an account's users are at home: an owner's on his site, anybody else's where he is himself. */
async function home_of_team({ id, usertype, web_url }: Account): Promise<string> {
  const own = usertype === 'wluser' && deployment().multi;
  return (
    (own && (await fetch_value('SELECT weburl FROM settings WHERE users = ? AND id <> 1', [id]))) || web_url
  );
}

/** `domain_of` in SQL. */
const domain_in = (column: string) => `TRIM(LEADING 'www.' FROM LOWER(${column}))`;

/**
 * An account and all below it, without the owners of sites. Such an owner also has whom the office has taken in on his site:
 * they sign in at his address.
 */
const whole_team = (id: number) =>
  fetch_all<Pick<Account, 'id' | 'username'>>(
    `WITH RECURSIVE team AS (
       SELECT id, username FROM loginusers WHERE id = ?
       UNION
       SELECT u.id, u.username FROM settings s JOIN loginusers u ON ${domain_in('u.web_url')} = ${domain_in('s.weburl')}
       WHERE s.users = ? AND s.id <> 1 AND u.usertype <> 'wluser'
       UNION
       SELECT u.id, u.username FROM team JOIN loginusers u ON u.createby = team.username
       WHERE u.usertype <> 'wluser')
     SELECT id, username FROM team`,
    [id, id],
  );

/**
 * Takes an account and its team to the site of its parent: the owner of any other site could read their orders. Gives
 * the new site's address, if it is another. Only while nobody joins, for that is when sites move.
 */
export async function join_site_of_parent(id: number): Promise<string | undefined> {
  const account = await account_by_id(id);
  const parent = account && (await account_by_username(account.createby));
  const home = parent && domain_of(await home_of_team(parent));
  // The owner of a site is a member of the main one.
  if (!home || account.usertype === 'wluser' || home === domain_of(account.web_url)) return undefined;
  const names = (await whole_team(id)).map(({ username }) => username);
  for (const [table, column] of Object.entries({ loginusers: 'username', couponreq: 'user' })) {
    const [where, ...values] = among(column, names);
    await execute(`UPDATE ${table} SET web_url = ? WHERE ${where}`, [home, ...values]);
  }
  return home;
}

/** An older portal leaves a new shop on the site where its distributor happened to open it. */
export async function bring_shops_home(): Promise<void> {
  const astray = await fetch_all<Account>(
    `SELECT u.id FROM loginusers u JOIN loginusers parent ON parent.username = u.createby
     WHERE parent.usertype IN ('distributor', 'supdistributor') AND u.usertype <> 'wluser'
       AND ${domain_in('u.web_url')} <> ${domain_in('parent.web_url')}`,
  );
  for (const { id } of astray) await while_nobody_joins(() => join_site_of_parent(id));
}
