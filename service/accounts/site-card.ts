import { decodeHTML } from 'entities';
import { address_line } from '../../contract/places.ts';
import { fetch_all, fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { banners_public } from '../frame/banners.ts';
import { app_url, home_site, type Site, site } from '../frame/site.ts';
import { without_markup } from '../frame/text.ts';

/** The notice as people read it: line breaks kept, markup gone. */
export const plain_notice = (html: string): string =>
  decodeHTML(without_markup(html.replace(/<br\s*\/?\s*>|<\/(p|li|div|h[1-6])\s*>/gi, '\n')))
    .replaceAll('\u00a0', ' ')
    .trim();

/** The logo is large, so only those who show it read it. */
export const site_logo = async ({ id }: Pick<Site, 'id'>): Promise<string> =>
  (await fetch_value<string | null>('SELECT weblogo FROM settings WHERE id = ?', [id])) ?? '';

/** Who is billed, and by whom. */
export async function invoice_parties(owner: Account) {
  const here = await site();
  return {
    user: {
      name: owner.owner_name,
      shop: owner.shop_name,
      address: address_line([String(owner.address ?? ''), String(owner.pin_code ?? '')], ' - '),
      mobile: owner.mobile_no ?? '',
    },
    site: {
      name: here.webname || 'Kavro',
      logo: await site_logo(here),
      email: here.webemail ?? '',
      mobile: here.webmob1 ?? '',
    },
  };
}

/** The bank accounts that a member pays into: a white-label owner his parent's, others those of their site's owner. */
async function accounts_to_pay(member: Account) {
  const [payee, value] =
    member.usertype === 'wluser'
      ? ['?', member.createby]
      : ['(SELECT username FROM loginusers WHERE id = ?)', (await home_site(member)).users];
  return fetch_all(
    `SELECT bank_name, ac_name, ac_no, bank_ifsc FROM banklist WHERE user = ${payee} ORDER BY id DESC`,
    [value],
  );
}

/** How to reach the site's people and where to send money. */
export async function app_info(member: Account) {
  const here = await site();
  const [accounts, web_logo] = await Promise.all([accounts_to_pay(member), site_logo(here)]);
  return {
    web_name: member.owner_name,
    site_name: here.webname ?? '',
    web_logo,
    site_url: app_url(),
    web_note: plain_notice(here.webnote ?? ''),
    web_email: here.webemail ?? '',
    web_mob1: here.webmob1 ?? '',
    web_mob2: here.webmob2 ?? '',
    address1: here.address1 ?? '',
    address2: here.address2 ?? '',
    address3: here.address3 ?? '',
    timings: here.timings ?? '',
    accounts,
    banners: banners_public(),
  };
}

/** In characters of its data address. */
export const LARGEST_LOGO = 600_000;

/** What a visitor sees before he signs in; only a white-label site brings its own logo. */
export async function public_info() {
  const here = await site();
  const wl = here.id !== 1;
  const logo = wl ? await site_logo(here) : '';
  return {
    wl,
    name: here.webname ?? '',
    title: here.webtag ?? '',
    noted: plain_notice(here.webnote ?? '') !== '',
    logo: logo.startsWith('data:image/') && Buffer.byteLength(logo) < LARGEST_LOGO ? logo : '',
  };
}
