/*
 * Draws brands as wide slides in a row that moves by itself every 4.2 seconds and is told to wait
 * 9 seconds after a touch. The order is taken as it comes.
 */
import type { GiftBrandSummary } from '../../../contract/gifts.ts';
import { AutoScrollRow } from '../../kit/AutoScrollRow.tsx';
import { BrandArt } from '../BrandArt.tsx';
import { categoryName, rateLabel } from '../words.ts';
import { BrandLink } from './GiftBrandTile.tsx';

/**
 * The first brand alone is called the most popular, so callers must pass the list sorted. The line
 * below the name takes the first text it finds: the rate, else the name of the first category,
 * else "Gift card".
 */
export const BrandSlides = ({ brands }: { brands: readonly GiftBrandSummary[] }) => (
  <AutoScrollRow every={4_200} afterTouch={9_000}>
    {brands.map((brand, place) => (
      <BrandLink
        key={brand.id}
        id={brand.id}
        className="flex w-76 items-center gap-3 rounded-card bg-card p-3 shadow-card"
      >
        <span className="grid min-w-0 flex-1 gap-0.5 pl-1">
          <span className="font-semibold text-wait text-xs">
            {place === 0 ? '★ Most popular' : 'Popular'}
          </span>
          <span className="truncate font-semibold text-xl">{brand.title}</span>
          <span className="text-sm text-soft">
            {rateLabel(brand)
              ? `${rateLabel(brand)} on every card`
              : categoryName(brand.cats[0]) || 'Gift card'}
          </span>
          <span className="font-semibold text-brand text-dense">Buy now</span>
        </span>
        <BrandArt title={brand.title} logo={brand.logo} className="h-20 w-28 rounded-field" />
      </BrandLink>
    ))}
  </AutoScrollRow>
);
