/*
 * Turns the codes and rates of the gift catalogue into what people read: names, rate labels and an
 * emoji for a category. The functions keep no state. Category and redemption codes arrive in
 * capitals with underscores, and a code without an entry falls back to an empty text or a plain
 * gift instead of failing.
 */
import type { GiftEffect } from '../../contract/gifts.ts';
import { formatMoney } from '../kit/format.ts';

const spaced = (code: string) => code.toLowerCase().replaceAll('_', ' ');

/** For buyers: "Home furnishing". */
export const categoryName = (code = '') => spaced(code).replace(/^./, (first) => first.toUpperCase());

/** For the console: "Home Furnishing". */
export const nice = (code: string) => spaced(code).replace(/(^|\s)\S/g, (first) => first.toUpperCase());

const REDEMPTIONS: Record<string, string> = {
  ONLINE: 'Online only',
  OFFLINE: 'In store only',
  ONLINE_AND_OFFLINE: 'Online and in store',
};

export const redemptionText = (code: string) => REDEMPTIONS[code] ?? '';

/**
 * A flat rate is an amount of money; any other mode is written as a percentage, so 2 becomes "2%".
 */
export const rateText = ({ mode, rate }: GiftEffect) => (mode === 'flat' ? formatMoney(rate) : `${rate}%`);

/** "Earn 2%", "Charge ₹5.00", or nothing. */
export const rateLabel = (of: GiftEffect) =>
  of.effect === 'none' || !of.rate ? '' : `${of.effect === 'commission' ? 'Earn' : 'Charge'} ${rateText(of)}`;

/**
 * The first match wins, so the order counts: "FASHION_ACCESSORIES" gets the dress, not the
 * handbag. The patterns are lower case because the code is lowered before the test.
 */
const EMOJI: ReadonlyArray<readonly [RegExp, string]> = [
  [/fashion|apparel|cloth/, '👗'],
  [/food|restaurant|dining/, '🍔'],
  [/jewel/, '💍'],
  [/access/, '👜'],
  [/luxur/, '💎'],
  [/beauty|cosmetic/, '💄'],
  [/travel|flight/, '✈\uFE0F'],
  [/entertain|movie/, '🎬'],
  [/electron/, '📱'],
  [/footwear|shoe/, '👟'],
  [/grocery/, '🛒'],
  [/hotel/, '🏨'],
  [/gaming|game/, '🎮'],
  [/pharm|health/, '💊'],
  [/home|furnish/, '🛋\uFE0F'],
  [/fitness|sport/, '🏋\uFE0F'],
  [/kid|baby/, '🧸'],
  [/watch/, '⌚'],
  [/shopping|retail/, '🛍\uFE0F'],
  [/ott|stream/, '📺'],
  [/software/, '💻'],
];

export const categoryEmoji = (code: string) =>
  EMOJI.find(([words]) => words.test(code.toLowerCase()))?.[1] ?? '🎁';

/** The categories with their brands, the largest first. */
export function byCategory<Brand>(brands: readonly Brand[], codesOf: (brand: Brand) => readonly string[]) {
  const groups = new Map<string, Brand[]>();
  // A brand joins the group of each of its codes, and the Set keeps a repeated code from adding it
  // twice.
  for (const brand of brands)
    for (const code of new Set(codesOf(brand))) {
      if (!groups.has(code)) groups.set(code, []);
      groups.get(code)!.push(brand);
    }
  return [...groups]
    .map(([code, members]) => ({ code, brands: members }))
    .sort((one, other) => other.brands.length - one.brands.length || one.code.localeCompare(other.code));
}
