import { MEMBER_TYPES } from '../../contract/account.ts';
import { paise, rupees } from '../../contract/money.ts';
import { change_contact, new_contact } from '../accounts/contact.ts';
import { refuse_to_orphan } from '../accounts/levels.ts';
import { while_nobody_joins } from '../accounts/new-account.ts';
import { update_of } from '../database/insertion.ts';
import { execute, exists } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { acting, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, out } from '../frame/answer.ts';
import { param, raw_param } from '../frame/input.ts';
import { verify_pin } from '../frame/pin.ts';
import { typed_rupees } from '../frame/typed-amount.ts';

export async function user_status() {
  const [admin, account] = [await acting(), await named_account()];
  const status = ['approved', 'pending', 'Rejected'].find((known) => known === param('status'));
  if (!status) throw bad_input('Choose approved, pending or Rejected.');
  if (account.usertype === 'mainadmin') throw bad_input('The administrator cannot be shut out.');
  await execute(...update_of('loginusers', account.id, { status }));
  await admin_log(admin, 'user_status', account.username, { from: account.status, to: status });
  return out(true, `${account.username} is ${status} now.`);
}

const LOWEST_EPAN = paise(70);

const PRICES = ['p_coupon', 'e_coupon', 'p_nsdl', 'p_uti', 'find_pan', 'e_pan_rate'] as const;

function prices(account: Account): Record<string, string> {
  const typed = PRICES.map((name) => {
    const price = paise(
      typed_rupees(param(name, String(account[name] ?? '')) || '0', name.replace('_', ' ')),
    );
    if (name === 'e_pan_rate' && price > 0 && price < LOWEST_EPAN)
      throw bad_input('The e-PAN price is 0 (price of his plan) or at least 70.');
    return [name, rupees(price)];
  });
  return Object.fromEntries(typed);
}

async function account_terms(account: Account) {
  const type = MEMBER_TYPES.find((known) => known === param('usertype', account.usertype));
  const plan = param('plan_name', account.plan_name ?? '');
  if (!type || !MEMBER_TYPES.includes(account.usertype))
    throw bad_input('This user type cannot be set here.');
  if (type === 'wluser' && account.usertype !== type)
    throw bad_input('An owner comes with his site. Create both on the page "White label".');
  if (type !== 'wluser' && (await exists('settings WHERE users = ? AND id <> 1', [account.id])))
    throw bad_input('This user owns a white label, so the user type must stay.');
  if (plan && !(await exists('plans WHERE name = ?', [plan]))) throw bad_input('There is no such plan.');
  return { plan_name: plan, usertype: type, ...prices(account) };
}

/** What a request leaves out stays as it is: a colleague may have changed it while the form stood open. */
export async function user_update() {
  const [admin, account] = [await acting(), await named_account()];
  const contact = new_contact(account, { may_end: true });
  const terms = await account_terms(account);
  // Codes go there, so an open session alone must not change it.
  if (Object.keys(contact).length > 0) await verify_pin(admin, raw_param('t_pin'));
  await while_nobody_joins(async () => {
    await refuse_to_orphan(account, terms.usertype);
    await change_contact(admin, account, contact, terms);
  });
  const changed = Object.entries(terms).filter(([name, value]) => String(account[name] ?? '') !== value);
  if (changed.length > 0) {
    const from = Object.fromEntries(changed.map(([name]) => [name, account[name]]));
    await admin_log(admin, 'user_update', account.username, { from, to: Object.fromEntries(changed) });
  }
  return out(true, 'Saved.');
}
