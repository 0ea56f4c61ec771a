// The office's own columns of a store: its switch, share, text and place. What changes money or words takes the PIN.

import type { Condition } from '../../database/conditions.ts';
import { execute, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { param, param_float, param_int, param_list } from '../../frame/input.ts';
import { cut } from '../../frame/text.ts';
import { offered } from '../stores.ts';
import { searched } from './stores.ts';

/** Which stores, and how the log names them. */
type Scope = { stores: Condition; words: string };

/**
 * Joins the list `ids` with the single `id` and drops whatever is not 1 to 10 digits. From ids 7
 * and x and id 12 comes `c.id IN (?,?)` with the values 7 and 12.
 */
function listed(): Scope {
  const ids = [...param_list('ids'), param('id')].filter((id) => /^\d{1,10}$/.test(id)).map(Number);
  // With no id left the condition is FALSE, so nothing changes; leaving the condition out would
  // hit every store.
  return {
    stores: [ids.length ? `c.id IN (${ids.map(() => '?')})` : 'FALSE', ...ids],
    words: `Shop ${ids.join(', ')}`,
  };
}

/**
 * Turns the request into a condition and the words for the log. Whoever adds a kind must keep the
 * refusal for the rest, as a scope that is not understood must not widen to all stores.
 */
function scope(): Scope {
  const [kind, category] = [param('scope'), param('category')];
  if (kind === 'ids') return listed();
  if (kind === 'category' && category)
    return { stores: ['c.category = ?', category], words: `Category ${category}` };
  // The kind 'category' without a category ends here too.
  if (kind !== 'filter') throw bad_input('Choose the shops to change.');
  const filters = [param('q'), category, param('src')].filter(Boolean);
  // Without any filter this means all shops, and the log says so.
  return { stores: searched(), words: filters.length ? `Search ${filters.join(', ')}` : 'All shops' };
}

/** Null is the default share. */
function share_typed(): number | null {
  if (['', 'default'].includes(param('user_pct'))) return null;
  // The fallback of -1 lies outside the range, so the check below refuses a missing number as
  // well.
  const pct = param_float('user_pct', -1);
  if (pct < 0 || pct > 100) throw bad_input('The share must be a number from 0 to 100.');
  return pct;
}

function order_typed(): number {
  // Takes at most nine digits with an optional minus. An empty field passes as well.
  if (!/^(-?\d{1,9})?$/.test(param('sort'))) throw bad_input('The order must be a whole number.');
  return param_int('sort');
}

const text_typed = () => cut(param('cb_text'), 80);

/**
 * Every change of a store's columns ends here: it builds the update, runs it, logs it and tells
 * how many stores it changed.
 */
async function change(
  admin: Account,
  action: string,
  { stores: [where, ...values], words }: Scope,
  set: Row,
) {
  // The names come from the keys that the callers write out, never from the request. Put into the
  // statement, the array joins itself with commas.
  const columns = Object.keys(set).map((column) => `c.${column} = ?`);
  if (columns.length === 0) throw bad_input('Nothing to change.');
  // Only switching on is held to usable stores; switching off and all other changes reach the
  // unusable ones too.
  const only_usable = set.active === 1;
  // The values must follow the placeholders: first those of SET, then those of the condition.
  const changed = await execute(
    `UPDATE cl_campaigns c SET ${columns} WHERE (${where}) AND ${only_usable ? offered('c.') : 'TRUE'}`,
    [...Object.values(set), ...values],
  );
  await admin_log(admin, action, words, { ...set, changed });
  const why_not = only_usable && changed === 0 ? ' Only usable shops can be switched on.' : '';
  return out(true, `${changed} ${changed === 1 ? 'shop' : 'shops'} changed.${why_not}`, { changed });
}

/**
 * '1' gives 1 and anything else 0, so callers first check that the field was sent.
 */
const switch_of = (name: string) => Number(param(name) === '1');

/**
 * One kind of change a call: `active` wins over `share`, and both need only acting(). Otherwise
 * all three other columns are written together, so an empty user_pct sets the share back to null.
 */
export async function shop_campaign_set() {
  const action = 'shop_campaign_set';
  if (param('active')) return change(await acting(), action, listed(), { active: switch_of('active') });
  if (param('share')) return change(await acting(), action, listed(), { share_ok: switch_of('share') });
  const admin = await confirmed();
  return change(admin, action, listed(), {
    user_pct: share_typed(),
    cb_text: text_typed(),
    sort: order_typed(),
  });
}

export async function shop_bulk() {
  // When `active` is sent, the other fields of the same request are ignored.
  if (param('active')) return change(await acting(), 'shop_bulk', scope(), { active: switch_of('active') });
  // Only fields that were filled in are written. '0' is a filled string, so a share of 0 is saved.
  // An empty text is a valid value that clears the old one, so the text needs its own flag,
  // set_text.
  return change(await confirmed(), 'shop_bulk', scope(), {
    ...(param('user_pct') && { user_pct: share_typed() }),
    ...(param('sort') && { sort: order_typed() }),
    ...(param('set_text') === '1' && { cb_text: text_typed() }),
  });
}
