/*
 * Lists, hires, changes and resets employees, whose account is a row of loginusers while their
 * rights, limit, addresses and PIN stand in staff_perms. The three actions that write begin with
 * confirmed, then read and check their input, and only then open the block in which the rows and
 * the log entry are written together. New passwords and PINs are stored as hashes; the plain ones
 * go to the employee's contact and into the answer after the block has ended.
 */
import { characters } from '../../../contract/messages.ts';
import {
  type Employee,
  type SignInDetails,
  type StaffList,
  USUAL_PROC_CAP,
} from '../../../contract/staff.ts';
import { change_contact, contact_taken, new_contact, read_contact } from '../../accounts/contact.ts';
import { set_password } from '../../accounts/credentials.ts';
import { add_account, send_sign_in_details, while_nobody_joins } from '../../accounts/new-account.ts';
import { update_of } from '../../database/insertion.ts';
import { atomic, execute, fetch_all } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param, param_int } from '../../frame/input.ts';
import { read_json } from '../../frame/json.ts';
import { hash_password, new_password, new_pin } from '../../frame/passwords.ts';
import { forgive_pins } from '../../frame/pin.ts';
import { known_rights, staff_pin_set } from '../../frame/staff.ts';
import { STAFF_PERMS } from '../../frame/staff-rights.ts';
import { log_entries } from '../audit.ts';
import { read_terms, store_terms } from './terms.ts';

/** The number could be anybody's, the administrator's too. */
async function named_employee(): Promise<Account> {
  const account = await account_by_id(param_int('id'));
  // The id may belong to a retailer or to nobody. Both get the same answer, and staff_update,
  // staff_reset and staff_log rely on this check to keep away from other accounts.
  if (account?.usertype !== 'staff') throw new ApiException('Employee not found.', 'NOT_FOUND');
  return account;
}

/**
 * The LEFT JOIN keeps an employee who has no row in staff_perms; COALESCE then gives him the usual
 * limit and an empty list of addresses. last_login is null until he has signed in successfully
 * once.
 */
export async function staff_list() {
  const rows = await fetch_all<Omit<Employee, 'perms'> & { perms: string | null }>(
    `SELECT u.id, u.username, owner_name, mobile_no, email_id, status, perms,
       COALESCE(proc_cap, ${USUAL_PROC_CAP}) AS proc_cap, COALESCE(ip_list, '') AS ip_list,
       (SELECT MAX(l.created_at) FROM api_login_log l WHERE l.user_id = u.id AND ok = 1) AS last_login
     FROM loginusers u LEFT JOIN staff_perms p ON p.user_id = u.id WHERE usertype = 'staff' ORDER BY u.id DESC`,
  );
  // perms comes as JSON text, or null without a row. The names go through known_rights again here,
  // so a stored name that the catalogue does not know is not shown as a right.
  const staff = rows.map((row) => ({ ...row, perms: known_rights(read_json(row.perms ?? '')) }));
  return found({ catalog: STAFF_PERMS, staff } satisfies StaffList);
}

export async function staff_create() {
  const admin = await confirmed();
  const owner_name = param('owner_name');
  if (!owner_name || characters(owner_name) > 80) throw bad_input('Enter a name of 80 characters at most.');
  // Contact and terms are checked before anything is hashed or written, so a wrong form costs
  // nothing and leaves nothing.
  const [contact, terms] = [read_contact(), read_terms()];
  const person = { usertype: 'staff', owner_name, ...contact };
  // He has no parent and no papers to show, and his PIN stands with his rights.
  const standing = { status: 'approved', kyc_status: 'Completed', is_otp: '1', t_pin: '' };
  const pin = new_pin();
  // Hashing is slow by design. It is done before add_account, so that the block there has nothing
  // to do but write.
  const pin_hash = await hash_password(pin);
  // The order inside matters: store_terms makes the staff_perms row, and staff_pin_set then has a
  // row for the PIN. If a step throws, the new account goes too. The log entry gets the name and
  // the terms but neither password nor PIN.
  const account = await add_account({ ...person, ...standing }, contact_taken, async ({ id, username }) => {
    await store_terms(id, terms, admin);
    await staff_pin_set(id, pin_hash);
    await admin_log(admin, 'staff_create', username, { name: owner_name, ...terms });
  });
  const { username, password } = account;
  // Stands after add_account, so nobody is sent details of an account that was refused. It is not
  // awaited here, and the administrator has the same details in the answer.
  send_sign_in_details(person, { ...account, pin });
  return out(true, 'Employee created.', { username, password, pin } satisfies SignInDetails);
}

export async function staff_update() {
  const admin = await confirmed();
  const [employee, terms, status] = [await named_employee(), read_terms(), param('status')];
  // An empty status means that none was sent, and the employee keeps the one he has.
  if (!['', 'approved', 'blocked'].includes(status)) throw bad_input('Choose approved or blocked.');
  // With may_end an empty mobile_no is taken as giving the number up, as for somebody who has
  // left.
  const contact = new_contact(employee, { may_end: true });
  // Whether a number is free can change while accounts are being added, so the contact is changed
  // only while that is held off.
  await while_nobody_joins(async () => {
    if (status) await execute(...update_of('loginusers', employee.id, { status }));
    await change_contact(admin, employee, contact);
    await store_terms(employee.id, terms, admin);
    // Spreading an empty status adds no key, so the entry names a status only where one was
    // chosen, and of the terms only those that were sent.
    await admin_log(admin, 'staff_update', employee.username, { ...(status && { status }), ...terms });
  });
  return out(true, 'Saved.');
}

export async function staff_reset() {
  const admin = await confirmed();
  const employee = await named_employee();
  const { id, username, usertype, owner_name, mobile_no, email_id } = employee;
  const details: SignInDetails = { username, password: new_password(), pin: new_pin() };
  // Both hashes are made before the transaction, so that no rows stay locked during the slow work.
  const [password, pin] = [await hash_password(details.password), await hash_password(details.pin)];
  await atomic(async () => {
    await set_password(employee, password);
    // Empty terms alter no right, limit or address, but they make the staff_perms row where it is
    // lacking, and the PIN needs it in the next step.
    await store_terms(id, {}, admin);
    await staff_pin_set(id, pin);
    await forgive_pins(employee);
    await admin_log(admin, 'staff_reset', username);
  });
  // The stored contact may be null, while the message wants strings; after a number was given up
  // there is only an empty one.
  const person = { usertype, owner_name, mobile_no: mobile_no ?? '', email_id: email_id ?? '' };
  send_sign_in_details(person, { id, ...details });
  return out(true, 'Done.', details);
}

/** What he opened, changed and was refused, newest first. */
export const staff_log = async () => found(await log_entries('user_id = ?', [(await named_employee()).id]));
