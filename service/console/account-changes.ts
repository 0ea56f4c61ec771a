import type { UserType } from '../../contract/account.ts';
import { type Paise, paise, rupees, short_rupees } from '../../contract/money.ts';
import { change_contact, is_new_contact, read_new_contact } from '../accounts/contact.ts';
import { change_status } from '../accounts/credentials.ts';
import { join_site_of_parent } from '../accounts/home-site.ts';
import { promoted_rate, refuse_to_orphan } from '../accounts/levels.ts';
import { while_nobody_joins } from '../accounts/new-account.ts';
import { tell_owner } from '../accounts/owner-news.ts';
import { end_all_trust } from '../accounts/sign-in/sessions.ts';
import { execute, exists } from '../database/sql.ts';
import { type Account, account_by_username, is_admin_like } from '../frame/account.ts';
import { acting, confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, out, saying } from '../frame/answer.ts';
import { ask_first } from '../frame/doubt.ts';
import { param, raw_param } from '../frame/input.ts';
import { verify_pin } from '../frame/pin.ts';
import { typed_rupees } from '../frame/typed-amount.ts';
import { ask_about_leaps } from '../money/leaps.ts';
import { upline_chain } from '../money/upline.ts';

export async function user_status() {
  const [admin, account] = [await acting(), await named_account()];
  const status = ['approved', 'pending', 'Rejected'].find((known) => known === param('status'));
  if (!status) throw bad_input('Choose approved, pending or Rejected.');
  if (account.usertype === 'mainadmin') throw bad_input('The administrator cannot be shut out.');
  await change_status(account, status);
  await admin_log(admin, 'user_status', account.username, { from: account.status, to: status });
  return out(true, `${account.username} is ${status} now.`);
}

const TYPES: readonly UserType[] = ['retailer', 'distributor', 'supdistributor', 'apipartner', 'wluser'];
const LOWEST_EPAN = paise(70);

/** An account's own prices that count. Its other columns are an older portal's, and stay. */
function prices() {
  const typed = (name: string, what: string) => paise(typed_rupees(param(name) || '0', what));
  const [nsdl, epan] = [typed('p_nsdl', 'The NSDL PAN price'), typed('e_pan_rate', 'The e-PAN price')];
  if (epan > 0 && epan < LOWEST_EPAN)
    throw bad_input('The e-PAN price is 0 (price of his plan) or at least 70.');
  return { p_nsdl: rupees(nsdl), e_pan_rate: rupees(epan) };
}

export async function user_update() {
  const [admin, account] = [await acting(), await named_account()];
  const contact = read_new_contact(account, { may_end: true });
  const type = TYPES.find((known) => known === param('usertype'));
  const plan = param('plan_name');
  if (!type || !TYPES.includes(account.usertype)) throw bad_input('This user type cannot be set here.');
  if (type === 'wluser' && account.usertype !== type)
    throw bad_input('An owner comes with his site. Create both on the page "White label".');
  if (type !== 'wluser' && (await exists('settings WHERE users = ? AND id <> 1', [account.id])))
    throw bad_input('This user owns a white label, so the user type must stay.');
  if (plan && !(await exists('plans WHERE name = ?', [plan]))) throw bad_input('There is no such plan.');
  const terms = { plan_name: plan, usertype: type, ...prices() };
  const own_prices = [
    { name: 'NSDL PAN price', before: Number(account.p_nsdl), after: Number(terms.p_nsdl) },
    { name: 'e-PAN price', before: Number(account.e_pan_rate), after: Number(terms.e_pan_rate) },
  ];
  // 0 is no slip: it ends the sale of NSDL PANs, and leaves the e-PAN at the plan's price.
  ask_about_leaps(own_prices.filter(({ after }) => after > 0));
  const moves = is_new_contact(account, contact);
  // Passwords go there, so an open session alone must not change it.
  if (moves) await verify_pin(admin, raw_param('t_pin'));
  await while_nobody_joins(async () => {
    await refuse_to_orphan(account, type);
    // A rate that the office has typed itself stays.
    if (paise(terms.p_nsdl) === paise(account.p_nsdl ?? 0))
      Object.assign(terms, await promoted_rate(account, type));
    await change_contact(admin, account, contact, terms);
  });
  const changed = Object.entries({ mobile_no: contact.mobile, email_id: contact.email, ...terms }).filter(
    ([name, value]) => String(account[name] ?? '') !== value,
  );
  await admin_log(admin, 'user_update', account.username, Object.fromEntries(changed));
  return out(true, 'Saved.');
}

/**
 * Most leaders have set up their shops, often on a device of their own, and would go on selling from them. The office has
 * set up nobody's.
 */
async function leave_former_leader(account: Account, leader: Account): Promise<void> {
  const now = `your account is now under ${leader.username}`;
  const by_office = (await account_by_username(account.createby))?.usertype === 'mainadmin';
  if (by_office || !account.createby) return tell_owner(account, now);
  await end_all_trust(account);
  const advice = `@${account.createby} may know your password and PIN. Choose new ones in your profile.`;
  tell_owner(account, `${now}, please sign in again`, { advice, link: '/user/profile' });
}

/**
 * An NSDL margin is counted from the price of the account just below. Under a leader who pays more than his new user,
 * each sale would bring those above him more than it holds.
 */
function ask_about_price(account: Account, leader: Account): void {
  const [his, leaders] = [account, leader].map(({ p_nsdl }) => paise(p_nsdl ?? 0)) as [Paise, Paise];
  if (his > 0 && his < leaders)
    ask_first(
      `@${account.username} pays Rs.${short_rupees(his)} for an NSDL PAN, and @${leader.username} Rs.${short_rupees(leaders)}. ` +
        `We would pay the difference to those above @${leader.username}, on each application. Change one of the two prices first.`,
    );
}

/** Two moves at once could tie the chain into a ring, so they take turns. */
export async function user_move() {
  const admin = await confirmed();
  const account = await named_account();
  if (account.usertype === 'staff') throw bad_input('An employee stands in nobody’s team.');
  const parent = await while_nobody_joins(async () => {
    const above = await account_by_username(param('parent'));
    if (!above || !is_admin_like(above))
      throw bad_input(
        'The new parent must be a distributor, super distributor, white-label owner or the administrator.',
      );
    const chain = await upline_chain(above, 50);
    if (account.usertype === 'mainadmin' || chain.some(({ id }) => id === account.id))
      throw bad_input('An account cannot stand under itself or its own team.');
    ask_about_price(account, above);
    await execute('UPDATE loginusers SET createby = ? WHERE id = ?', [above.username, account.id]);
    await join_site_of_parent(account.id);
    if (above.username !== account.createby) await leave_former_leader(account, above);
    return above.username;
  });
  await admin_log(admin, 'user_move', account.username, { from: account.createby, to: parent });
  return saying(`@${account.username} now stands under @${parent}.`);
}
