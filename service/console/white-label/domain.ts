import { among } from '../../database/conditions.ts';
import { execute, fetch_all, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { deployment } from '../../frame/config.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { has_site, without_www } from '../../frame/site.ts';

/** "https://WWW.Shop.in/app" as requests are compared with it: "shop.in". */
export function typed_domain(typed: string): string {
  const domain = typed
    .trim()
    .toLowerCase()
    .replace(/^([a-z]+:\/\/)?(www\.)*/, '')
    .replace(/(:\d+)?([/?#].*)?$/s, '');
  if (domain.length < 4 || domain.length > 100 || !/^[a-z0-9-]+(\.[a-z0-9-]+)*$/.test(domain))
    throw bad_input('Enter a domain such as pay.example.in: 4 to 100 letters, digits, dots and hyphens.');
  return domain;
}

/** The answer holds only while nobody joins, for that is when sites are made and moved. */
export async function require_free(domain: string): Promise<void> {
  if (domain === without_www(deployment().host).toLowerCase() || (await has_site(domain)))
    throw new ApiException('Another site has this domain already.', 'DUPLICATE');
}

/** Rows that are found by their site's domain: teams, the offered files and, in an older portal, token orders. */
const BY_DOMAIN = ['loginusers', 'downloads', 'couponreq'];

/** Takes the site's people and things along to its new domain. */
export async function move_to_domain(stored: string, domain: string): Promise<void> {
  const old = without_www(stored).toLowerCase();
  if (domain === old) return;
  await require_free(domain);
  for (const table of BY_DOMAIN)
    await execute(`UPDATE ${table} SET web_url = ? WHERE web_url IN (?, ?)`, [domain, old, `www.${old}`]);
}

/** Where an account's users are at home: an owner's on his site, anybody else's where he is himself. */
async function home_of_team({ id, usertype, web_url }: Account): Promise<string> {
  const own = usertype === 'wluser' && deployment().multi;
  return (
    (own && (await fetch_value('SELECT weburl FROM settings WHERE users = ? AND id <> 1', [id]))) || web_url
  );
}

/** Takes an account and its team to the site of its new parent, in whose list it would be missing otherwise. */
export async function join_site_of(parent: Account, { username, usertype, web_url }: Account): Promise<void> {
  const home = await home_of_team(parent);
  // The owner of a site is a member of the main one.
  if (usertype === 'wluser' || !home || home === web_url) return;
  const team = await fetch_all<Account>(
    `WITH RECURSIVE team AS (
       SELECT username FROM loginusers WHERE username = ?
       UNION
       SELECT u.username FROM team JOIN loginusers u ON u.createby = team.username
       WHERE u.web_url = ? AND u.usertype <> 'wluser')
     SELECT username FROM team`,
    [username, web_url],
  );
  const names = team.map((member) => member.username);
  for (const [table, column] of Object.entries({ loginusers: 'username', couponreq: 'user' })) {
    const [where, ...values] = among(column, names);
    await execute(`UPDATE ${table} SET web_url = ? WHERE ${where}`, [home, ...values]);
  }
}
