import { NOTHING, paise } from '../../../contract/money.ts';
import { LEVEL_PREFIXES, type Texts, type WhiteLabel } from '../../../contract/sites.ts';
import { whom_to_call } from '../../accounts/leader-numbers.ts';
import { at_new_address, sign_in_anew, where_to_sign_in } from '../../accounts/left-behind.ts';
import { while_nobody_joins } from '../../accounts/new-account.ts';
import { LARGEST_LOGO } from '../../accounts/site-card.ts';
import { change_status } from '../../accounts/standing.ts';
import { execute, exists, fetch_all, fetch_one, fetch_value } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { deployment } from '../../frame/config.ts';
import { ask_first } from '../../frame/doubt.ts';
import { param_file, param_int } from '../../frame/input.ts';
import { data_address, read_picture, too_large_to_open } from '../../frame/picture-bytes.ts';
import { domain_names, domain_of, master, type Site, site_by_id } from '../../frame/site.ts';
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

const COUPON_PRICES = LEVEL_PREFIXES.flatMap((level) => [`${level}_pcoupon`, `${level}_ecoupon`]);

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
  const sites = await fetch_all<WhiteLabel>(
    `SELECT s.id AS site_id, COALESCE(webname, '') AS webname, weburl, LOWER(s.status) AS site_status, owner_name,
       username, mobile_no, email_id, balance, ${MEMBERS} AS users, plan_name, u.status AS user_status
     FROM settings s LEFT JOIN loginusers u ON u.id = s.users WHERE s.id <> 1 ORDER BY s.id DESC`,
  );
  return found(sites, { multi: deployment().multi });
}

export async function wl_get() {
  const values = await read_columns((await named_site()).id, Object.keys(COLUMNS));
  return found({ values: { ...values, status: values.status?.toLowerCase() } });
}

async function new_address({ weburl, status }: Site, values: Texts): Promise<string | undefined> {
  if (status.toLowerCase() !== 'active') return undefined;
  if (values.status === 'inactive') return String((await master()).weburl);
  return values.weburl === domain_of(weburl) ? undefined : values.weburl;
}

/** Also while the site is off: its people go there once it is on again. */
async function doubt_about_domain({ weburl, users }: Site, domain?: string): Promise<string> {
  const owner = domain && domain !== domain_of(weburl) && (await account_by_id(users));
  return owner ? `Whoever has ${domain} reads the passwords typed there.\n${await whom_to_call(owner)}` : '';
}

/** Whoever has the domain afterwards reads what browsers keep for it, and what is typed there. */
async function lead_people_away(site: Site, values: Texts): Promise<void> {
  const { weburl, users } = site;
  const [address, doubt] = [await new_address(site, values), await doubt_about_domain(site, values.weburl)];
  if (!address) return ask_first(doubt);
  // The owner of a site signs in there alone, and nowhere while it is off.
  const people = await fetch_all<Pick<Account, 'id'>>(
    'SELECT id FROM loginusers WHERE web_url IN (?, ?) OR id = ?',
    [...domain_names(weburl), values.status === 'inactive' ? 0 : users],
  );
  ask_first(
    people.length > 0
      ? `${people.length} ${people.length === 1 ? 'person signs' : 'people sign'} in at ${weburl}. All are signed out, and read by text: “${where_to_sign_in(address)}”.`
      : '',
    doubt,
  );
  await sign_in_anew(people, at_new_address(address));
}

export async function wl_save() {
  const values = checked_map('values', COLUMNS);
  // A text of ours leads people to the new address, and they type their passwords there.
  const admin = await (values.weburl ? confirmed() : acting());
  await while_nobody_joins(async () => {
    const site = await named_site();
    const { id, weburl } = site;
    if (Object.keys(values).length === 0) return;
    await lead_people_away(site, values);
    if (values.weburl) await move_to_domain(weburl, values.weburl);
    await write_columns(id, values);
    await admin_log(admin, 'wl_save', weburl, values);
  });
  return out(true, 'Saved.');
}

export async function wl_logo() {
  const [{ id, weburl }, file] = [await named_site(), param_file('weblogo')];
  const picture = file && (await read_picture(file.bytes));
  if (!picture) throw bad_input('The logo must be a PNG or JPEG picture.');
  const weblogo = data_address(picture);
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
    if (owner?.usertype === 'wluser' && !(await exists('settings WHERE users = ?', [users])))
      await change_status(owner, 'blocked');
    await admin_log(admin, 'wl_delete', weburl, { owner: owner?.username });
  });
  return out(true, 'Deleted.');
}
