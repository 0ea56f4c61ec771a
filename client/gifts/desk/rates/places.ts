// What holds where, by the rules that are saved.

import type { RatesState } from '../../../../contract/gift-desk.ts';
import {
  EVERYWHERE,
  GC_TYPES,
  type GiftRule,
  type Place,
  places_of,
  type SavedRule,
} from '../../../../contract/gift-rules.ts';
import { nice } from '../../words.ts';

export const samePlace = (one: Place, other: Place) => one.scope === other.scope && one.skey === other.skey;

export const rulesAt = ({ rules }: RatesState, place: Place) =>
  rules.filter((rule) => samePlace(rule, place));

const brandAt = ({ brands }: RatesState, { scope, skey }: Place) =>
  scope === 'brand' ? brands.find(({ id }) => id === skey) : undefined;

export function placeName(state: RatesState, place: Place): string {
  if (place.scope === 'all') return 'All gift cards';
  return place.scope === 'cat' ? nice(place.skey) : (brandAt(state, place)?.title ?? place.skey);
}

/** All gift cards first, then the brands, then the categories: the order in which the rules come. */
export const placesWithRules = ({ rules }: RatesState): Place[] =>
  rules
    .filter((rule, at) => at === 0 || !samePlace(rule, rules[at - 1]!))
    .map(({ scope, skey }) => ({ scope, skey }));

/** The rule that a plan follows here for as long as it has none of this place. */
export function inheritedRule(state: RatesState, place: Place, plan: string): SavedRule | undefined {
  const brand = brandAt(state, place);
  const above = (brand ? places_of(brand) : [EVERYWHERE]).filter((other) => !samePlace(other, place));
  return above.flatMap((other) => rulesAt(state, other)).find((rule) => rule.plan === plan);
}

export function ruleText({ rtype, val }: GiftRule): string {
  const { label, unit } = GC_TYPES[rtype];
  return `${label} ${Number(val)}${unit === '%' ? unit : ` ${unit}`}`;
}

/** The discount that a sample order of this place begins with. */
export function usualDiscount({ brands }: RatesState, { scope, skey }: Place): string {
  const discounts = brands
    .filter(({ id, cats }) => scope === 'all' || (scope === 'brand' ? id === skey : cats.includes(skey)))
    .map(({ discount_pct }) => Number(discount_pct))
    .filter((percent) => percent > 0);
  const sum = discounts.reduce((total, percent) => total + percent, 0);
  return discounts.length > 0 ? String(Math.round((sum / discounts.length) * 100) / 100) : '5';
}

/** A brand's rules fit those that share a category with it; a category's, any other. */
export function copyTargets(state: RatesState, place: Place): Array<{ key: string; name: string }> {
  const brand = brandAt(state, place);
  if (!brand)
    return state.categories
      .filter(({ name }) => name !== place.skey)
      .map(({ name }) => ({ key: name, name: nice(name) }));
  return state.brands
    .filter(({ id, cats }) => id !== brand.id && cats.some((code) => brand.cats.includes(code)))
    .slice(0, 60)
    .map(({ id, title }) => ({ key: id, name: title }));
}
