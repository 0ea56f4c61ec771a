/*
 * Checks changes to the pricing rules and stores them. gc_save first applies the changes to a copy
 * of the rules in memory, then looks for brands on which that copy would lose money, and writes to
 * the table only after both steps pass. The trial picks rules with the same gc_pick and rule_key
 * as a real quote, so it sees the rule that a buyer would get. Places are expected to have gone
 * through known_place first, as gc_save does not check them itself.
 */
import {
  EVERYWHERE,
  GC_TYPES,
  gc_earning,
  LOSING_RULES,
  type Place,
  pool_of,
  type RuleType,
  type SavedRule,
} from '../../../contract/gift-rules.ts';
import { type Paise, paise } from '../../../contract/money.ts';
import { atomic, execute, fetch_all } from '../../database/sql.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { own } from '../../frame/json.ts';
import { with_commas } from '../../frame/text.ts';
import { type Brand, brands_where, gc_brand } from '../catalogue/brands.ts';
import { gc_load_rules, gc_pick, type Rules, rule_key } from './prices.ts';

/** An empty value removes the plan's rule. */
export type Entry = Record<'plan' | 'rtype' | 'val', string>;

export const plan_names = async (): Promise<string[]> =>
  (await fetch_all<{ name: string }>('SELECT name FROM plans ORDER BY name')).map(({ name }) => name);

/**
 * A category is checked by its form alone. A brand has to exist, and its stored id replaces the
 * key that was given.
 */
export async function known_place(scope: string, skey: string): Promise<Place> {
  if (scope === 'all') return EVERYWHERE;
  if (scope === 'cat') {
    if (!/^[\w &-]{1,60}$/.test(skey)) throw bad_input('Category not found.');
    return { scope, skey };
  }
  if (scope !== 'brand') throw bad_input('Unknown place.');
  const brand = await gc_brand(skey);
  if (!brand) throw bad_input('Brand not found.');
  return { scope, skey: brand.id };
}

function checked(place: Place, { plan, rtype, val }: Entry): SavedRule {
  // Only the table's own keys count, so a word like "constructor", which every plain object
  // inherits, is not taken for a rule type.
  const type = own(GC_TYPES as Record<string, { unit: string }>, rtype);
  // Up to two decimals and no sign: 1.234 fails here, while 100.01 passes and is then too big for
  // a percentage.
  if (!type || !/^\d{1,5}(\.\d\d?)?$/.test(val)) throw bad_input(`Check the value of plan ${plan}.`);
  if (Number(val) > (type.unit === '%' ? 100 : 10_000))
    throw bad_input(`The value of plan ${plan} is too big.`);
  return { ...place, plan, rtype: rtype as RuleType, val };
}

const rs = (amount: Paise, decimals = 2) => `Rs.${with_commas(amount / 100, decimals)}`;

/**
 * Tries the smallest card, one of Rs.1,000 and the biggest, and stops at the first that loses, so
 * a brand and plan give one line at most. An earning equal to the pool is no loss.
 */
function loss(rules: Rules, brand: Brand, plan: string): string[] {
  const rule = gc_pick(rules, plan, brand);
  // A flat rule is worst on the smallest card.
  for (const amount of [Math.max(1, brand.min), 1000, Math.max(1, brand.max)].map(paise)) {
    const [earning, pool] = [
      gc_earning(rule, amount, brand.discount_pct),
      pool_of(amount, brand.discount_pct),
    ];
    if (earning > pool)
      return [
        `${brand.title} / ${plan}: earns ${rs(earning)} on ${rs(amount, 0)} but Hubble gives only ${rs(pool)}`,
      ];
  }
  return [];
}

/** The brands of these places on which a plan alone would earn more than Hubble gives. */
async function gc_problems(rules: Rules, places: Place[], plans: string[]): Promise<string[]> {
  // Brands that are switched off or have no known discount are left out of the trial.
  const brands = await brands_where('enabled = 1 AND discount_pct IS NOT NULL', [], 100_000);
  // Keys are compared without case, as rule_key does; otherwise a rule could apply to a brand that
  // the trial passed over.
  const holds = (brand: Brand, { scope, skey }: Place) =>
    scope === 'all' ||
    (scope === 'brand' ? [brand.id] : brand.cats).some((key) => key.toLowerCase() === skey.toLowerCase());
  return brands
    .filter((brand) => places.some((place) => holds(brand, place)))
    .flatMap((brand) => plans.flatMap((plan) => loss(rules, brand, plan)));
}

const NAMED = 6;

/** Gives every one of the places these rules, all or nothing. Tells how many it wrote or removed. */
export async function gc_save(places: Place[], entries: Entry[], force: boolean): Promise<number> {
  // The rules are loaded afresh for each call, so changing this map touches nobody else, and an
  // error thrown before the writing leaves the table as it was.
  const [plans, rules] = [await plan_names(), await gc_load_rules()];
  const changes = places.flatMap((place) =>
    entries.map((entry) => {
      const key = rule_key(place, entry.plan);
      // The rule of a plan that is gone can still be removed.
      const removed = entry.val === '' && rules.delete(key);
      // An empty value for an existing plan that has no rule here passes too, and still counts in
      // the number returned.
      if (!removed && !plans.includes(entry.plan)) throw bad_input(`Plan not found: ${entry.plan}`);
      if (entry.val !== '') rules.set(key, checked(place, entry));
      return { ...place, ...entry };
    }),
  );

  // Every plan is tried, not only those in the entries, so a loss that was already there on these
  // brands also warns. Removing a rule is tried as well, since a wider rule may then take its
  // place. Force skips this trial but not the checks above.
  const problems = force ? [] : await gc_problems(rules, places, plans);
  if (problems.length > 0) {
    // Eight problems give six by name and "and 2 more".
    const more = problems.length > NAMED ? [`and ${problems.length - NAMED} more`] : [];
    throw new ApiException(`${LOSING_RULES}: ${[...problems.slice(0, NAMED), ...more].join('; ')}.`, 'WARN');
  }
  // One transaction for the whole set, so a failure halfway leaves no place with only part of its
  // rules.
  await atomic(async () => {
    for (const { scope, skey, plan, rtype, val } of changes)
      await (val === ''
        ? execute('DELETE FROM hubble_rates WHERE scope = ? AND skey = ? AND plan = ?', [scope, skey, plan])
        : execute(
            'REPLACE INTO hubble_rates (scope, skey, plan, rtype, val, updated_at) VALUES (?, ?, ?, ?, ?, NOW())',
            [scope, skey, plan, rtype, val],
          ));
  });
  return changes.length;
}
