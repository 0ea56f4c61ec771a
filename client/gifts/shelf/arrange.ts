// The orders in which the catalogue shows its brands.

import type { GiftBrandSummary as Brand } from '../../../contract/gifts.ts';

/**
 * Both sides of a comparison must pass through here: "Book My Show" and "BOOK_MY_SHOW" both become
 * "bookmyshow".
 */
export const searchKey = (text: string) => text.toLowerCase().replace(/[^a-z0-9]/g, '');

export function filterBrands(brands: readonly Brand[], category: string, query: string) {
  // An empty key is part of any text, so a blank query leaves only the category to decide.
  const key = searchKey(query);
  return brands.filter(
    ({ title, cats }) =>
      (!category || cats.includes(category)) &&
      [title, ...cats].some((text) => searchKey(text).includes(key)),
  );
}

const TOP_BRAND_KEYS =
  `swiggy zomato myntra amazon flipkart bookmyshow pvr dominos ajio nykaa makemytrip blinkit
  googleplay bigbasket uber`.split(/\s+/);

/**
 * A flat amount has no percentage to compare, so it counts as 0.4: below a 1% commission, above
 * the -1 of whatever is no commission.
 */
const earningScore = ({ effect, mode, rate }: Brand) =>
  effect !== 'commission' ? -1 : mode === 'flat' ? 0.4 : rate;

const byEarning = (brands: readonly Brand[]) =>
  [...brands].sort((one, other) => earningScore(other) - earningScore(one));

/** The well-known ones first, then those that earn most. */
export function topBrands(brands: readonly Brand[]) {
  const keys = brands.map(({ title }) => searchKey(title));
  // A name without a brand gives index -1, hence undefined, and flatMap drops the empty array put
  // in its place.
  const known = TOP_BRAND_KEYS.flatMap((key) => brands[keys.indexOf(key)] ?? []);
  return [...new Set([...known, ...byEarning(brands)])].slice(0, 8);
}

export const bestEarnings = (brands: readonly Brand[]) =>
  byEarning(brands.filter((brand) => brand.mode === 'percent' && earningScore(brand) > 0)).slice(0, 10);

const { compare } = new Intl.Collator('en', { sensitivity: 'base' });

/** "#" holds the titles that begin with no letter, and comes first. */
export function byLetter(brands: readonly Brand[]) {
  const groups = new Map([...'#ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => [letter, [] as Brand[]]));
  // Sorting a copy first spares the caller's array and leaves each group in order.
  for (const brand of [...brands].sort((one, other) => compare(one.title, other.title)))
    (groups.get(brand.title.charAt(0).toUpperCase()) ?? groups.get('#')!).push(brand);
  return [...groups].filter(([, members]) => members.length > 0);
}
