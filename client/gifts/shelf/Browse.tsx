/*
 * Lays out the whole catalogue as a series of shelves: popular slides, categories, top brands,
 * best earnings and the full list by letter. All of them are derived from the one list of brands,
 * so a brand can appear on several shelves. Brands lead to their own page through links, while a
 * category is only reported to the parent, which decides what to show next.
 */
import { memo } from 'react';
import type { GiftBrandSummary } from '../../../contract/gifts.ts';
import { AutoScrollRow } from '../../kit/AutoScrollRow.tsx';
import { BrandArt } from '../BrandArt.tsx';
import { byCategory, categoryEmoji, categoryName } from '../words.ts';
import { AllBrands } from './AllBrands.tsx';
import { bestEarnings, topBrands } from './arrange.ts';
import { BrandSlides } from './BrandSlides.tsx';
import { BrandLink, BrandTiles } from './GiftBrandTile.tsx';
import { RevealSection } from './Shelf.tsx';

interface Props {
  brands: readonly GiftBrandSummary[];
  /**
   * Should keep its identity between renders: memo compares the props shallowly, and a new
   * function each time would render the whole catalogue again.
   */
  onCategory: (code: string) => void;
}

/**
 * The common look of the small category and earnings tiles. It sets no width; each use adds its
 * own.
 */
const STOP =
  'grid content-start justify-items-center gap-0.5 rounded-card bg-card px-2 py-3 text-center shadow-card';

/** The catalogue for somebody who has not said what he looks for. */
export const Browse = memo(({ brands, onCategory }: Props) => {
  // Worked out without a memo of their own, since the component renders only when its props
  // change.
  const [top, best] = [topBrands(brands), bestEarnings(brands)];
  // Two shelves need enough brands to be worth a row: the slides appear from two top brands on and
  // take at most six, and the best earnings appear from three on. The tiles of top brands get the
  // full top list, so they repeat the brands in the slides.
  return (
    <>
      {top.length >= 2 && <BrandSlides brands={top.slice(0, 6)} />}
      <RevealSection title="Shop by category">
        <AutoScrollRow every={3_000} afterTouch={9_000}>
          {byCategory(brands, ({ cats }) => cats).map(({ code, brands: members }) => (
            <button key={code} type="button" onClick={() => onCategory(code)} className={`${STOP} min-w-28`}>
              <span aria-hidden className="text-2xl">
                {categoryEmoji(code)}
              </span>
              <span className="max-w-full truncate font-medium text-sm">{categoryName(code)}</span>
              <span className="text-soft text-xs">{members.length}</span>
            </button>
          ))}
        </AutoScrollRow>
      </RevealSection>
      <RevealSection title="Top brands">
        <BrandTiles brands={top} />
      </RevealSection>
      {best.length > 2 && (
        <RevealSection title="Best earnings" note="Highest commission first">
          <AutoScrollRow every={3_400} afterTouch={9_000}>
            {best.map(({ id, title, mark, logo, rate }) => (
              <BrandLink key={id} id={id} className={`${STOP} w-32`}>
                <BrandArt title={title} mark={mark || logo} className="mb-1 size-11 rounded-field" />
                <span className="max-w-full truncate font-medium text-sm">{title}</span>
                <span className="figures font-semibold text-ok text-xl">{rate}%</span>
                <span className="text-soft text-xs">your commission</span>
              </BrandLink>
            ))}
          </AutoScrollRow>
        </RevealSection>
      )}
      <AllBrands brands={brands} />
    </>
  );
});
