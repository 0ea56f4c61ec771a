/*
 * Holds the link, badge and tile from which the shelves build their brands. The link is the base:
 * it leads to the brand's page and starts fetching that brand before the click is complete.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { GiftBrandSummary, GiftEffect } from '../../../contract/gifts.ts';
import { Badge } from '../../kit/Badge.tsx';
import { BrandArt } from '../BrandArt.tsx';
import { categoryName, rateLabel } from '../words.ts';
import { prefetchBrand } from './useGiftBrands.ts';

export function BrandLink({
  id,
  className,
  children,
}: {
  id: string;
  className: string;
  children: ReactNode;
}) {
  // Hovering gives a mouse the earliest start, and pressing gives touch one too. A mouse user who
  // hovers and then clicks sets it off twice.
  const ahead = () => prefetchBrand(id);
  return (
    <Link to={`/user/giftcards/${id}`} onPointerDown={ahead} onMouseEnter={ahead} className={className}>
      {children}
    </Link>
  );
}

/**
 * Without a rate label there is no badge at all. A commission gets the "ok" tone, any other effect
 * the "wait" tone.
 */
export const RateBadge = ({ of }: { of: GiftEffect }) =>
  rateLabel(of) && <Badge tone={of.effect === 'commission' ? 'ok' : 'wait'}>{rateLabel(of)}</Badge>;

/**
 * Shared with the loading blocks of the catalogue, so these stand in the same grid as the tiles
 * that replace them.
 */
export const TILES = 'grid grid-cols-2 gap-3 wide:grid-cols-4';

const GiftBrandTile = ({ brand }: { brand: GiftBrandSummary }) => (
  <BrandLink
    id={brand.id}
    className="relative block overflow-hidden rounded-card bg-card shadow-card transition hover:shadow-lift"
  >
    <BrandArt {...brand} className="aspect-[8/5] w-full" />
    <span className="block px-3 py-2">
      <span className="block truncate font-semibold">{brand.title}</span>
      <span className="block truncate text-sm text-soft">{categoryName(brand.cats[0]) || 'Gift card'}</span>
    </span>
    <span className="absolute top-1.5 right-1.5 flex">
      <RateBadge of={brand} />
    </span>
  </BrandLink>
);

export const BrandTiles = ({ brands }: { brands: readonly GiftBrandSummary[] }) => (
  <div className={TILES}>
    {brands.map((brand) => (
      <GiftBrandTile key={brand.id} brand={brand} />
    ))}
  </div>
);
