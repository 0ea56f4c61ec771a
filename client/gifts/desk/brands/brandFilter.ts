/*
 * Holds the filters of the brand list and applies them. A brand is shown only if it passes the
 * category, margin band, segment and search together.
 */
import { type DeskBrand, sold_by_hubble } from '../../../../contract/gift-desk.ts';
import { holdsWords } from '../typing.ts';

export const marginBands = {
  none: 'No margin',
  b1: 'Up to 3%',
  b2: '3 to 5%',
  b3: '5 to 8%',
  b4: '8% and more',
};

/**
 * A lower bound belongs to its band: 2.99 is 'b1', 3 is 'b2' and 8 is 'b4'. A null discount
 * becomes 0 and so 'none'.
 */
export function marginBand({ discount_pct }: DeskBrand): keyof typeof marginBands {
  const percent = Number(discount_pct);
  if (percent <= 0) return 'none';
  return percent < 3 ? 'b1' : percent < 5 ? 'b2' : percent < 8 ? 'b3' : 'b4';
}

export const needsDiscount = (brand: DeskBrand) => marginBand(brand) === 'none' && sold_by_hubble(brand);

/**
 * 'Off' leaves out brands that are not sold, but 'On' does not, so an enabled brand that is not
 * sold is under both 'On' and 'Not sold'. `satisfies` keeps the exact names for the type of
 * `segment`.
 */
export const SEGMENTS = {
  All: () => true,
  On: ({ enabled }) => enabled === 1,
  Off: (brand) => !brand.enabled && sold_by_hubble(brand),
  'Needs discount': needsDiscount,
  'Limited to users': ({ users }) => users > 0,
  'Not sold': (brand) => !sold_by_hubble(brand),
} satisfies Record<string, (brand: DeskBrand) => boolean>;

/**
 * An empty `category` or `band` does not filter.
 */
export type BrandFilter = { search: string; category: string; band: string; segment: keyof typeof SEGMENTS };

export const NO_FILTER: BrandFilter = { search: '', category: '', band: '', segment: 'All' };

export const shownBrands = (brands: readonly DeskBrand[], { search, category, band, segment }: BrandFilter) =>
  brands.filter(
    (brand) =>
      (!category || brand.categories.includes(category)) &&
      (!band || marginBand(brand) === band) &&
      SEGMENTS[segment](brand) &&
      holdsWords(
        [
          brand.title,
          ...brand.categories,
          ...brand.tags,
          brand.denom_type,
          brand.redemption,
          brand.card_type,
        ],
        search,
      ),
  );
