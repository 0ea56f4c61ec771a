import { exists, fetch_one, fetch_value, type Row } from '../database/sql.ts';
import { MAY_ENTER } from './account.ts';
import { ApiException } from './errors.ts';
import { read_record } from './json.ts';
import { header, per_request, request } from './request.ts';

/** A row of `settings`: one site. The logo and the JSON columns are read where they are needed. */
export type Site = {
  id: number;
  weburl: string;
  status: string;
  /** The account number of the site's owner. */
  users: number;
  webname: string | null;
  webtag: string | null;
  webemail: string | null;
  webmob1: string | null;
  webmob2: string | null;
  timings: string | null;
  address1: string | null;
  address2: string | null;
  address3: string | null;
  webnote: string | null;
  socket: string;
} & Row;

const SITE_COLUMNS = `id, weburl, status, users, webname, webtag, webemail, webmob1, webmob2, timings,
  address1, address2, address3, webnote, socket, retailer, distributor, supperdistributor, apiuser,
  refer_rate, nsdl_rt, nsdl_ad, nsdl_md, insurance_charge, pancard_charge, psanew_vle_id_charge,
  payout_charge, r_pcoupon, r_ecoupon, r_p_nsdl, r_p_uti, r_find_pan, d_pcoupon, d_ecoupon, d_p_nsdl,
  d_p_uti, d_find_pan, sd_pcoupon, sd_ecoupon, sd_p_nsdl, sd_p_uti, sd_find_pan`;

/** "shop.in", also where somebody has written "www.Shop.in". */
export const domain_of = (host: string): string => host.replace(/^www\./i, '').toLowerCase();

/** The two ways in which an older portal may have stored a domain. */
export const domain_names = (host: string): [string, string] => [domain_of(host), `www.${domain_of(host)}`];

const asked_host = () => header('host').replace(/:\d+$/, '');

/** The name under which this request is served, without a leading "www.". */
export const server_host = (): string => domain_of(request().deployment.host || asked_host());

/** The settings of the requesting domain. */
export const site = (): Promise<Site> =>
  per_request('site', async () => {
    const row = await fetch_one<Site>(
      `SELECT ${SITE_COLUMNS} FROM settings WHERE weburl IN (?, ?) ORDER BY id LIMIT 1`,
      domain_names(server_host()),
    );
    if (!row) throw new ApiException('This domain is not configured.', 'CONFIG', 500);
    return row;
  });

/** Whether a site has this domain, be it switched on or off. */
export const has_site = (domain: string): Promise<boolean> =>
  exists('settings WHERE weburl IN (?, ?)', domain_names(domain));

export const site_by_id = (id: number): Promise<Site | undefined> =>
  fetch_one<Site>(`SELECT ${SITE_COLUMNS} FROM settings WHERE id = ?`, [id]);

/**
 * The site to which an account belongs. None where it is gone or switched off, or the office has shut its owner out, who
 * would go on taking money; the main site always stands.
 */
export const site_of = ({ web_url }: { web_url: string }): Promise<Site | undefined> =>
  fetch_one<Site>(
    `SELECT ${SITE_COLUMNS} FROM settings WHERE weburl IN (?, ?) AND (id = 1 OR status = 'active' AND EXISTS (
       SELECT 1 FROM loginusers owner WHERE owner.id = users AND owner.${MAY_ENTER}))
     ORDER BY id LIMIT 1`,
    domain_names(web_url),
  );

/**
 * The site whose fees a member pays and whose bank accounts he pays into: his own, at whatever address he signed in, or
 * the main one where his counts as gone. The owner of a site acts on that one only.
 */
export const home_site = async (member: { usertype: string; web_url: string }): Promise<Site> => {
  const may_be_away = request().deployment.multi && member.usertype !== 'wluser';
  return (may_be_away && ((await site_of(member)) ?? (await site_by_id(1)))) || site();
};

/** The main site's settings, which also hold for the whole platform. */
export const master = (): Promise<Site | Record<string, never>> =>
  per_request('master', async () => (await site_by_id(1)) ?? {});

/** Payment gateways and main switches. Whoever changes the column must refuse when it cannot be read. */
export const gateway = (): Promise<Record<string, unknown>> =>
  per_request('gateway', async () => {
    const stored = await fetch_value('SELECT gateway_api FROM settings WHERE id = 1');
    return read_record(String(stored ?? ''));
  });

/** All sites are reached in the same way, but for the domain. */
export function address_of_site(domain: string): URL {
  const address = new URL(request().deployment.public_base || `https://${domain}`);
  address.hostname = domain;
  return address;
}

/** A request on an active white-label domain is served as that site. */
export async function switch_site(): Promise<void> {
  const here = request();
  const { multi, host: main_host } = here.deployment;
  const host = domain_of(asked_host());
  if (!multi || host === main_host.toLowerCase() || !(await is_white_label(host))) return;
  const { origin } = address_of_site(host);
  here.deployment = { ...here.deployment, host, public_base: `${origin}/portal_api`, app_url: origin };
}

const is_white_label = async (host: string): Promise<boolean> =>
  /^[a-z0-9.-]{4,100}$/.test(host) &&
  (await exists("settings WHERE weburl = ? AND status = 'active' AND id <> 1", [host]));

const no_slash = (address: string) => address.replace(/\/$/, '');

export const api_public_base = (): string =>
  no_slash(request().deployment.public_base || `https://${server_host()}/portal_api`);

export const app_url = (): string =>
  no_slash(request().deployment.app_url || api_public_base().replace(/\/[^/]*$/, ''));

/** Where gateways and providers send the customer back. */
export const return_url = (to: string, extra: Record<string, string> = {}): string =>
  `${api_public_base()}/pay_return.php?${new URLSearchParams({ to, ...extra })}`;
