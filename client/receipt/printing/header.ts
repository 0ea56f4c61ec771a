/*
 * Builds the header of a printed receipt from the site's details and the signed-in user, either of
 * which may be null. Each value is cleaned to plain text, and an empty string then means that the
 * detail is absent.
 */
import type { SessionUser } from '../../../contract/account.ts';
import type { AppInfo } from '../../frame/brand.ts';
import { PRODUCT } from '../../frame/product.ts';
import type { PrintHeader } from './layout.ts';

/** The operator types his details in an editor that leaves markup and placeholders behind. */
function cleaned(value: unknown): string {
  const text = String(value ?? '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  // Only a whole value of `-` or `null` counts as empty; `A-1` stays.
  return /^(-|null)$/i.test(text) ? '' : text;
}

export function printHeader(site: Partial<AppInfo> | null, user: Partial<SessionUser> | null): PrintHeader {
  // Cleaning comes before removing duplicates, so `111` and ` 111 ` give one phone.
  const phones = [cleaned(site?.web_mob1), cleaned(site?.web_mob2)].filter(Boolean);
  return {
    company: cleaned(site?.site_name) || PRODUCT,
    phones: [...new Set(phones)],
    email: cleaned(site?.web_email),
    website: cleaned(site?.site_url).replace(/^https?:\/\//, ''),
    timings: cleaned(site?.timings),
    shop: cleaned(user?.shop_name),
    owner: cleaned(user?.owner_name),
    shopMobile: cleaned(user?.mobile_no),
  };
}
