/*
 * Shows the rate rules with the plans, categories and brands they can apply to, and saves, clears
 * or copies them. Each of the three changes first turns the request into known places and a list
 * of rules, then hands both to save, which stores them through gc_save and logs them. Clearing and
 * copying start from the rules now stored at a place.
 */
import type { RatesState } from '../../../contract/gift-desk.ts';
import type { Place } from '../../../contract/gift-rules.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { action, param, param_list, param_rows } from '../../frame/input.ts';
import { brands_where } from '../catalogue/brands.ts';
import { hbl_logo_url } from '../catalogue/pictures.ts';
import { gc_load_rules } from '../rules/prices.ts';
import { type Entry, gc_save, known_place, plan_names } from '../rules/saving.ts';

export async function gc_rates() {
  const brands = await brands_where('TRUE');
  // The Set makes a brand that names a category twice count once, so the length of a group is its
  // number of brands.
  const categories = Map.groupBy(
    brands.flatMap(({ cats }) => [...new Set(cats)]),
    (name) => name,
  );
  const state: RatesState = {
    plans: await plan_names(),
    categories: [...categories.keys()].sort().map((name) => ({ name, brands: categories.get(name)!.length })),
    brands: brands.map(({ id, title, enabled, discount_pct, cats, thumb_file }) => {
      return { id, title, enabled, discount_pct, cats, logo: hbl_logo_url(thumb_file) };
    }),
    rules: [...(await gc_load_rules()).values()],
  };
  return found(state);
}

async function save(places: Place[], rules: Entry[]) {
  const force = param('force') === '1';
  const count = await gc_save(places, rules, force);
  // A place without a key is logged by its scope.
  const where = places.map(({ scope, skey }) => skey || scope).join(', ');
  // Three requests end here, so the name in the log is taken from the request and not written out.
  await admin_log(await acting(), action(), where, { rules, force });
  return out(true, 'Saved.', { count });
}

const rules_at = ({ scope, skey }: Place) =>
  fetch_all<Entry>('SELECT plan, rtype, val FROM hubble_rates WHERE scope = ? AND skey = ?', [scope, skey]);

export async function gc_rate_save() {
  const place = await known_place(param('scope'), param('skey'));
  const rules = param_rows('rules').map((row) => ({
    plan: row.get('plan') ?? '',
    rtype: row.get('rtype') ?? '',
    val: (row.get('val') ?? '').trim(),
  }));
  return save([place], rules);
}

/**
 * Clearing sends the stored rules back with empty values, so it takes the same path through
 * gc_save as a typed change.
 */
export async function gc_rate_clear() {
  const place = await known_place(param('scope'), param('skey'));
  return save(
    [place],
    (await rules_at(place)).map((rule) => ({ ...rule, val: '' })),
  );
}

export async function gc_rate_copy() {
  const [from, plans] = [await known_place(param('from_scope'), param('from_key')), await plan_names()];
  // Rules of plans that plan_names no longer gives are left behind. If that leaves none, the copy
  // is refused.
  const rules = (await rules_at(from)).filter(({ plan }) => plans.includes(plan));
  if (rules.length === 0) throw bad_input('This place has no rules to copy.');
  const [scope, keys] = [param('to_scope'), new Set(param_list('to_keys'))];
  // The general place can't be a target; copying goes to named brands or categories only.
  if (scope === 'all' || keys.size === 0) throw bad_input('Choose the brands or categories to copy to.');
  const places: Place[] = [];
  // All places are looked up before save is called, so an error at the third key stops the copy
  // before the first two are written.
  for (const key of keys) places.push(await known_place(scope, key));
  return save(places, rules);
}
