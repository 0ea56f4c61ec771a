import { execute } from '../../database/sql.ts';
import { deployment } from '../../frame/config.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { domain_names, domain_of, has_site } from '../../frame/site.ts';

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
  if (domain === domain_of(deployment().host) || (await has_site(domain)))
    throw new ApiException('Another site has this domain already.', 'DUPLICATE');
}

/** Rows that are found by their site's domain: teams, the offered files and, in an older portal, token orders. */
const BY_DOMAIN = ['loginusers', 'downloads', 'couponreq'];

/** Takes the site's people and things along to its new domain. */
export async function move_to_domain(stored: string, domain: string): Promise<void> {
  if (domain === domain_of(stored)) return;
  await require_free(domain);
  for (const table of BY_DOMAIN)
    await execute(`UPDATE ${table} SET web_url = ? WHERE web_url IN (?, ?)`, [
      domain,
      ...domain_names(stored),
    ]);
}
