// Whatever puts something on sale asks for the PIN; taking it off does not.

import { SELLER_TYPES } from '../../../contract/account.ts';
import type { CatalogueSettings } from '../../../contract/biller-desk.ts';
import { maybe_paise, paise, rupees } from '../../../contract/money.ts';
import { execute, fetch_one } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_int, param_list, raw_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { mkb_settings_store } from '../catalogue/settings.ts';
import { named_biller } from './lists.ts';
import { is_rate } from './other-imports.ts';
import { set_billers } from './stored.ts';

/**
 * The set text goes into the SQL as it stands, so it must stay fixed here and never come from
 * input. The done text ends the answer, as in "3 billers switched ON."
 */
const BULK = {
  on: { set: 'active = 1', done: 'switched ON' },
  off: { set: 'active = 0', done: 'switched OFF' },
  reviewed: { set: 'needs_review = 0', done: 'marked reviewed' },
};

/** Null for an empty box. */
function amount(key: string, label: string): string | null {
  if (!param(key)) return null;
  // Compared in paise, with zero and the top amount both allowed.
  const value = maybe_paise(param(key));
  if (value === null || value < 0 || value > paise(1_000_000_000))
    throw bad_input(`${label}: write an amount in rupees.`);
  return rupees(value);
}

/**
 * Gives the text as typed, not a number, and null for an empty box.
 */
function rate(key: string, label: string): string | null {
  if (param(key) && !is_rate(param(key))) throw bad_input(`${label}: write a number.`);
  return param(key) || null;
}

/**
 * The none argument is both the default and the accepted word for no rate: an empty string for
 * comm_type, "none" for cust_type.
 */
function rate_type(key: string, none: string): string {
  const type = param(key) || none;
  if (![none, 'percent', 'flat'].includes(type)) throw bad_input('Choose percent or a rate per bill.');
  return type;
}

/**
 * The keys are column names that mkb_update puts into its SQL, so each must exist in mkb_billers.
 * A field that is not sent is written as empty, null or off, so the form has to send the whole set
 * and not just what changed.
 */
function own_columns() {
  const columns = {
    label: cut(param('label'), 160),
    min_amt: amount('min_amt', 'Min amount'),
    max_amt: amount('max_amt', 'Max amount'),
    comm_type: rate_type('comm_type', ''),
    comm_rate: rate('comm_rate', 'Rate'),
    cust_type: rate_type('cust_type', 'none'),
    cust_rate: rate('cust_rate', 'Extra rate') ?? '0',
    link_operator: cut(param('link_operator'), 40),
    note: cut(param('note'), 255),
    active: Number(param('active') === '1'),
  };
  // An empty max becomes 0 and switches the check off: min 100 with no max passes, min 100 with
  // max 50 is refused.
  if (Number(columns.max_amt) > 0 && Number(columns.min_amt) > Number(columns.max_amt))
    throw bad_input('The min amount is above the max amount.');
  return columns;
}

/**
 * An empty box gives null, which Number turns into 0, so both limits must be filled in.
 */
function limit(key: string, label: string): number {
  const value = Number(amount(key, label));
  if (value <= 0) throw bad_input(`${label}: write an amount in rupees.`);
  return value;
}

export const change_actions: Actions = {
  async mkb_update() {
    const biller = await named_biller();
    // Spreading false adds nothing, so needs_review is touched only when clear_review is sent.
    const changes = { ...own_columns(), ...(param('clear_review') === '1' && { needs_review: 0 }) };
    // The PIN is needed only when an inactive biller becomes active; editing one that is already
    // on does not ask for it.
    const admin = await (changes.active && !biller.active ? confirmed() : acting());
    // Keys and values of the same object come in the same order, which keeps each placeholder with
    // its value.
    const set = Object.keys(changes).map((column) => `${column} = ?`);
    await set_billers('id', [biller.id], `${set.join()}, updated_at = NOW()`, Object.values(changes));
    await admin_log(admin, 'mkb_update', `${biller.op_id} ${biller.name}`, changes);
    return out(true, 'Saved.');
  },

  async mkb_bulk() {
    const [op, category] = [param('op'), raw_param('category')];
    const ids = param_list('ids').map(Number).filter(Number.isSafeInteger);
    const change = own(BULK, op);
    if (!change) throw bad_input('Choose on, off or reviewed.');
    if (ids.length === 0 && !category) throw bad_input('Select billers or a category.');
    const admin = await (op === 'on' ? confirmed() : acting());
    // When both are sent, the ids win and the category is ignored.
    const changed = await (ids.length > 0
      ? set_billers('id', ids, change.set)
      : execute(`UPDATE mkb_billers SET ${change.set} WHERE category = ?`, [category]));
    const done = `${changed} ${changed === 1 ? 'biller' : 'billers'} ${change.done}.`;
    // The log keeps at most 200 ids, while the sentence in done holds the full count.
    await admin_log(admin, 'mkb_bulk', done, ids.length > 0 ? { ids: ids.slice(0, 200) } : { category });
    return out(true, done);
  },

  async mkb_category_save() {
    const [name, active] = [raw_param('name'), Number(param('active') === '1')];
    const category = await fetch_one<{ active: number; label: string; sort: number }>(
      'SELECT active, label, sort FROM mkb_categories WHERE name = ?',
      [name],
    );
    if (!category) throw new ApiException('Category not found.', 'NOT_FOUND', 404);
    const admin = await (active && !category.active ? confirmed() : acting());
    // A label that is not sent keeps its stored value, but a missing active switches the category
    // off.
    const label = cut(param('label', category.label), 80);
    // Held between -99,999 and 99,999, so 250,000 is stored as 99,999.
    const sort = Math.min(Math.max(param_int('sort', category.sort), -99_999), 99_999);
    await execute('UPDATE mkb_categories SET active = ?, label = ?, sort = ? WHERE name = ?', [
      active,
      label,
      sort,
      name,
    ]);
    await admin_log(admin, 'mkb_category_save', name, { active, label, sort });
    return out(true, 'Saved.');
  },

  async mkb_settings_save() {
    // Every save of the settings needs the PIN, switching off included.
    const admin = await confirmed();
    // Roles are filtered from the keys of SELLER_TYPES, so unknown ones drop out, repeats collapse
    // and the order stays the same.
    const settings: CatalogueSettings = {
      on: param('on') === '1',
      order_max: limit('order_max', 'Biggest single bill'),
      day_max: limit('day_max', 'Biggest total per day'),
      roles: Object.keys(SELLER_TYPES).filter((role) => param_list('roles').includes(role)),
      note: cut(param('note'), 200),
      agent_id: cut(param('agent_id'), 80),
    };
    await mkb_settings_store(settings);
    await admin_log(admin, 'mkb_settings_save', settings.on ? 'on' : 'off', settings);
    return out(true, 'Saved.');
  },
};
