/*
 * Lists, reads, saves and deletes the white-label sites, which are the rows of `settings` other
 * than id 1. All but the list find their row through `named_site`, which refuses a request before
 * anything is written. `COLUMNS` decides both what `wl_get` reads and what `wl_save` takes. Saving
 * and deleting look up the site, check it and change it inside one `while_nobody_joins` callback,
 * and each change ends in the admin log under the site's domain.
 */
import { NOTHING, paise } from '../../../contract/money.ts';
import { LEVEL_PREFIXES, type WhiteLabel } from '../../../contract/sites.ts';
import { while_nobody_joins } from '../../accounts/new-account.ts';
import { LARGEST_LOGO } from '../../accounts/site-card.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, exists, fetch_all, fetch_one, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { deployment } from '../../frame/config.ts';
import { param_file, param_int } from '../../frame/input.ts';
import { data_address, read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import { type Site, site_by_id } from '../../frame/site.ts';
import { has_pending_order } from '../reports/sales.ts';
import {
  amount,
  checked_map,
  DETAILS,
  each_as,
  one_of,
  read_columns,
  text_of,
  write_columns,
} from '../settings/site-columns.ts';
import { move_to_domain, typed_domain } from './domain.ts';

/**
 * Two columns for each prefix: a prefix `x` gives `x_pcoupon` and `x_ecoupon`.
 */
const COUPON_PRICES = LEVEL_PREFIXES.flatMap((level) => [`${level}_pcoupon`, `${level}_ecoupon`]);

/**
 * A column added here can be read and written at once. `DETAILS` comes first, so an entry below
 * replaces one of the same name there.
 */
const COLUMNS = {
  ...DETAILS,
  weburl: typed_domain,
  status: one_of(['active', 'inactive']),
  ...each_as(amount, [
    'nsdl_rt',
    ...COUPON_PRICES,
    'refer_rate',
    'retailer',
    'distributor',
    'supperdistributor',
  ]),
  ...each_as(text_of(60), ['r_plan_name', 'd_plan_name', 'sd_plan_name']),
};

/** Of the site `s`. */
const MEMBERS = `(SELECT COUNT(*) FROM loginusers m
  WHERE m.web_url IN (s.weburl, CONCAT('www.', s.weburl)) AND m.id <> s.users)`;

/** Never the main site: switched off, moved or deleted, it would close the platform. */
async function named_site(): Promise<Site> {
  const site = await site_by_id(param_int('site_id'));
  if (!site || site.id === 1) throw new ApiException('White label not found.', 'NOT_FOUND');
  return site;
}

/** Without `multi` the sites are kept, but their domains show the main site. */
export async function wl_list() {
  // The LEFT JOIN keeps a site whose owner's account is gone, with NULL in the account's columns.
  // `MEMBERS` needs the alias `s`, and leaves the owner out of the count.
  const sites = await fetch_all<WhiteLabel>(
    `SELECT s.id AS site_id, COALESCE(webname, '') AS webname, weburl, LOWER(s.status) AS site_status, owner_name,
       username, mobile_no, email_id, balance, ${MEMBERS} AS users, plan_name, u.status AS user_status
     FROM settings s LEFT JOIN loginusers u ON u.id = s.users WHERE s.id <> 1 ORDER BY s.id DESC`,
  );
  return found(sites, { multi: deployment().multi });
}

export async function wl_get() {
  const values = await read_columns((await named_site()).id, Object.keys(COLUMNS));
  // A stored "Active" goes out as `active`, the spelling that `COLUMNS` lists.
  return found({ values: { ...values, status: values.status?.toLowerCase() } });
}

export async function wl_save() {
  const [admin, values] = [await acting(), checked_map('values', COLUMNS)];
  await while_nobody_joins(async () => {
    const { id, weburl } = await named_site();
    // With nothing to change, an unknown site is still refused, but nothing is written or logged.
    if (Object.keys(values).length === 0) return;
    if (values.weburl) await move_to_domain(weburl, values.weburl);
    await write_columns(id, values);
    // `weburl` is the domain from before the save; a new one stands among `values`.
    await admin_log(admin, 'wl_save', weburl, values);
  });
  return out(true, 'Saved.');
}

export async function wl_logo() {
  const [{ id, weburl }, file] = [await named_site(), param_file('weblogo')];
  const picture = file && (await read_picture(file.bytes));
  // A missing file and one that gives no picture end in the same refusal.
  if (!picture) throw bad_input('The logo must be a PNG or JPEG picture.');
  const weblogo = data_address(picture);
  // The length is that of the data address, the text that is stored, not of the uploaded bytes.
  if (weblogo.length >= LARGEST_LOGO || too_large_to_open(picture))
    throw bad_input('The logo is too large. Choose a smaller picture, of 430 KB at most.');
  await write_columns(id, { weblogo });
  await admin_log(await acting(), 'wl_logo', weburl);
  return out(true, 'Logo updated.');
}

/** The owner's account stays for the ledger's sake, blocked. */
export async function wl_delete() {
  const admin = await confirmed();
  await while_nobody_joins(async () => {
    const { id, weburl, users } = await named_site();
    if (await fetch_value(`SELECT ${MEMBERS} FROM settings s WHERE id = ?`, [id]))
      throw bad_input('This white label still has users. Switch it off instead.');
    // The lock keeps the balance from changing between the check and the deletion. Without an
    // owner's row, the checks on wallet, orders and payments are skipped.
    const owner = await fetch_one<Account>(
      'SELECT id, username, usertype, status, balance FROM loginusers WHERE id = ? FOR UPDATE',
      [users],
    );
    if (owner && paise(owner.balance) !== NOTHING) throw bad_input('The owner’s wallet still holds money.');
    const payment = "paymentreq WHERE user = ? AND status = 'process'";
    if (owner && ((await exists(payment, [owner.username])) || (await has_pending_order(owner))))
      throw bad_input('The owner still has a pending order or payment.');
    await execute('DELETE FROM settings WHERE id = ?', [id]);
    await execute('DELETE FROM downloads WHERE web_url = ?', [weburl]);
    // This must follow the DELETE, or the site itself would still be found and no owner ever
    // blocked. An owner of two sites stays open after the first deletion and is blocked after the
    // second.
    if (owner?.usertype === 'wluser' && !(await exists('settings WHERE users = ?', [users])))
      await execute(...update_of('loginusers', users, { status: 'blocked' }));
    await admin_log(admin, 'wl_delete', weburl, { owner: owner?.username });
  });
  return out(true, 'Deleted.');
}
