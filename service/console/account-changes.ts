/*
 * Lets an administrator change another account's status, or its contact, type, plan and prices.
 * Both actions first find who acts and whom it concerns, refuse bad input before writing, and log
 * old and new values. An update gathers only real differences, so fields that were not touched
 * neither overwrite newer values nor fill the log.
 */
import { MEMBER_TYPES } from '../../contract/account.ts';
import { paise, rupees } from '../../contract/money.ts';
import { change_contact, new_contact } from '../accounts/contact.ts';
import { refuse_to_orphan } from '../accounts/levels.ts';
import { while_nobody_joins } from '../accounts/new-account.ts';
import { update_of } from '../database/insertion.ts';
import { execute, exists, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { acting, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { bad_input, out } from '../frame/answer.ts';
import { param, raw_param, was_sent } from '../frame/input.ts';
import { verify_pin } from '../frame/pin.ts';
import { typed_rupees } from '../frame/typed-amount.ts';

export async function user_status() {
  const [admin, account] = [await acting(), await named_account()];
  // Takes the word from the list only on an exact match, so 'rejected' in lower case is refused.
  const status = ['approved', 'pending', 'Rejected'].find((known) => known === param('status'));
  if (!status) throw bad_input('Choose approved, pending or Rejected.');
  if (account.usertype === 'mainadmin') throw bad_input('The administrator cannot be shut out.');
  await execute(...update_of('loginusers', account.id, { status }));
  await admin_log(admin, 'user_status', account.username, { from: account.status, to: status });
  return out(true, `${account.username} is ${status} now.`);
}

const PRICES = ['p_coupon', 'e_coupon', 'p_nsdl', 'p_uti', 'find_pan', 'e_pan_rate'] as const;
const LOWEST_EPAN = paise(70);

/**
 * An empty field means 0. Going through paise gives the price one written form, which `new_terms`
 * needs to compare it as text.
 */
const typed_price = (name: string): string =>
  rupees(paise(typed_rupees(param(name) || '0', name.replace('_', ' '))));

/** The owner of a site comes and goes with that. */
async function refuse_site(account: Account, usertype: string): Promise<void> {
  if (usertype === 'wluser')
    throw bad_input('An owner comes with his site. Create both on the page "White label".');
  if (await exists('settings WHERE users = ? AND id <> 1', [account.id]))
    throw bad_input('This user owns a white label, so the user type must stay.');
}

/** Type, plan and prices where the form changes them. The rest stays: a colleague may have changed it meanwhile. */
async function new_terms(account: Account): Promise<Row & Partial<Pick<Account, 'usertype'>>> {
  // A form without the field keeps the present type. The line below also checks that present type,
  // so an account outside `MEMBER_TYPES` cannot be edited here at all.
  const usertype = MEMBER_TYPES.find((known) => known === param('usertype', account.usertype));
  if (!usertype || !MEMBER_TYPES.includes(account.usertype))
    throw bad_input('This user type cannot be set here.');
  if (usertype !== account.usertype) await refuse_site(account, usertype);
  const plan_name = param('plan_name', account.plan_name ?? '');
  // Only a newly chosen plan must exist; an account whose plan is gone can still be saved with it.
  if (plan_name && plan_name !== account.plan_name && !(await exists('plans WHERE name = ?', [plan_name])))
    throw bad_input('There is no such plan.');
  const prices = Object.fromEntries(PRICES.filter(was_sent).map((name) => [name, typed_price(name)]));
  // A price that was not sent counts as 0 here and passes; 69.99 is refused, 70 is not.
  const epan = paise(prices.e_pan_rate ?? 0);
  if (epan > 0 && epan < LOWEST_EPAN)
    throw bad_input('The e-PAN price is 0 (price of his plan) or at least 70.');
  const before: Row = account;
  const typed = Object.entries({ usertype, plan_name, ...prices });
  // Null and an empty text count as equal: an account without a plan and an empty plan field give
  // no change.
  return Object.fromEntries(typed.filter(([name, value]) => value !== String(before[name] ?? '')));
}

export async function user_update() {
  const [admin, account] = [await acting(), await named_account()];
  const [contact, terms] = [new_contact(account, { may_end: true }), await new_terms(account)];
  // Codes and passwords go there, so an open session alone must not change it.
  if (Object.keys(contact).length > 0) await verify_pin(admin, raw_param('t_pin'));
  // The check and the writing share one turn, for a member who joins below this account in between
  // would make the check's answer outdated.
  await while_nobody_joins(async () => {
    await refuse_to_orphan(account, terms.usertype ?? account.usertype);
    await change_contact(admin, account, contact, terms);
  });
  if (Object.keys(terms).length > 0) {
    const before: Row = account;
    // `account` was read before the change, so it still holds the old values for the log.
    const from = Object.fromEntries(Object.keys(terms).map((name) => [name, before[name]]));
    await admin_log(admin, 'user_update', account.username, { from, to: terms });
  }
  return out(true, 'Saved.');
}
