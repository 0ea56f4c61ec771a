// The app's side of bank accounts: what it asks for, and what it is answered.

import { money, rupees } from '../../../contract/money.ts';
import { is_mobile, is_pan, is_pin_code } from '../../../contract/numbers.ts';
import { is_name, name_in } from '../../../contract/text.ts';
import type { Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, bad_input, out } from '../../frame/answer.ts';
import { company_reason } from '../../frame/company-words.ts';
import { param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { is_email } from '../../messaging/mail.ts';
import { attach_balances } from '../../money/balances.ts';
import { own_rows } from '../history.ts';
import type { BankAgent } from './agents.ts';
import type { Applied } from './apply.ts';
import { imb_mask_pan } from './imb.ts';
import { type AccountRequest, type Customer, full_name, REQUEST_ROWS, short_name } from './requests.ts';
import { imb_settings } from './settings.ts';

/**
 * Spelling is evened out before the checks: the PAN goes to upper case, so the lock and the
 * duplicate query in `pay_once` see one form of it. What is returned has passed every check below.
 */
export function asked_customer(): Customer {
  const { account_types } = imb_settings();
  // Without a type the first configured one is taken. If none is configured the value is
  // undefined, and the `hasOwn` test below refuses it.
  const customer = {
    account_type: param('account_type') || Object.keys(account_types)[0]!,
    first_name: name_in(param('first_name')),
    middle_name: name_in(param('middle_name')),
    last_name: name_in(param('last_name')),
    email: param('email').toLowerCase(),
    phone: param('phone'),
    pancard: param('pancard').toUpperCase(),
    pincode: param('pincode'),
  };
  const { account_type, first_name, middle_name, last_name, email, phone, pancard, pincode } = customer;
  const names = [first_name, middle_name, last_name];
  // The 180 counts UTF-8 bytes of the three names together, the 120 counts characters of each. A
  // name of 70 letters at three bytes each makes 210 bytes and is refused, though it is shorter
  // than 120.
  const fits = Buffer.byteLength(names.join('')) <= 180 && names.every(({ length }) => length <= 120);
  const named = first_name && last_name && fits && is_name(full_name(customer));
  // `Object.hasOwn` keeps inherited names such as "constructor" from passing as an account type.
  // The middle name may be empty, the first and last may not.
  if (!named || !Object.hasOwn(account_types, account_type))
    throw bad_input('Please check the name and the account type.');
  if (
    !is_mobile(phone) ||
    email.length > 160 ||
    !is_email(email) ||
    !is_pan(pancard) ||
    !is_pin_code(pincode)
  )
    throw bad_input('Please check the mobile number, email, PAN and pin code.');
  return customer;
}

/**
 * Whatever is neither success nor failed is told as still being confirmed. A refund is mentioned
 * only where a fee above zero was taken.
 */
export function agent_answer({ status: state, agent_id, remark, fee }: BankAgent): Answer {
  if (state === 'success')
    return out(true, 'You are now a bank agent. You can open accounts.', { state, agent_id });
  if (state === 'failed') return out(false, company_reason(remark), { state, refunded: Number(fee) > 0 });
  const note = 'The fee is on hold until it is confirmed.';
  return out(true, 'Your onboarding is being confirmed. It will show here in a short while.', {
    state,
    note,
  });
}

/**
 * The presence of `failure` tells the two forms of `Applied` apart. An empty `redirect` is no
 * failure: the order was opened while IMB was being asked.
 */
export function request_answer(applied: Applied): Answer {
  const { order_id, balance } = applied.order;
  if ('failure' in applied)
    return out(false, `Account request failed. ${company_reason(applied.failure)}`, {
      order_id,
      refunded: true,
    });
  return out(true, 'Account request created', {
    order_id,
    redirect: applied.redirect,
    balance: rupees(balance),
  });
}

/**
 * Columns that go out under their own names. Splitting on any whitespace lets the list run over
 * two lines.
 */
const TEXTS = `order_id date_time account_type phone email pincode status account_no ifsc cif bank_name branch
  request_id old_balance new_balance`.split(/\s+/);

/**
 * A null or absent column becomes empty text, while a zero stays a zero.
 */
const texts_of = (row: Row) => Object.fromEntries(TEXTS.map((column) => [column, row[column] ?? '']));

/**
 * The settings default serves callers with a single row. A type that has since left the settings
 * is shown by its stored key, and the PAN goes out masked.
 */
export const bank_row_out = (row: AccountRequest, { account_types } = imb_settings()) => ({
  id: Number(row.id),
  ...texts_of(row),
  remark: company_reason(String(row.remark ?? '')),
  name: short_name(row),
  account_type_name: own(account_types, row.account_type) ?? row.account_type,
  pancard: imb_mask_pan(row.pancard),
  amount: money(row.price),
});

export async function request_history(member: Account) {
  const searched = ['order_id', 'first_name', 'last_name', 'phone', 'account_no', 'request_id'];
  const rows = await own_rows<AccountRequest>(member, REQUEST_ROWS, 'date_time', searched);
  const settings = imb_settings();
  // The arrow function matters: given straight to `map`, `bank_row_out` would get the row's index
  // in place of the settings. Passing them also means they are read once for the whole list.
  const told = rows.map((row) => bank_row_out(row, settings));
  return attach_balances(told, member.username, 'order_id', {
    opening: 'old_balance',
    closing: 'new_balance',
  });
}
