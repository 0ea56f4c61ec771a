/*
 * Lays out the shop's front page: a note, the featured slides, two belts of brands running in
 * opposite directions, a rail for each category and a short explanation. Everything comes from the
 * one `home` answer; nothing is loaded here. Each section fades in as it comes into view, and the
 * category sections carry ids by which the chips above can scroll to them.
 */
import { Store } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import type { Shelf, ShopHome } from '../../../contract/shop.ts';
import { AutoScrollRow } from '../../kit/AutoScrollRow.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { counted } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { useInView } from '../../kit/useInView.ts';
import { shopCategoryLook } from '../looks.ts';
import { BrandMarquee } from './BrandMarquee.tsx';
import { AFTER_TOUCH, FeaturedSlides } from './FeaturedSlides.tsx';
import { StoreCard } from './StoreCard.tsx';

/**
 * Used both for setting the id and for finding it, so the two can't drift apart. "Food & Travel"
 * becomes "shelf-FoodTravel"; names must therefore differ in more than spaces and signs.
 */
export const shelfId = (category: string) => `shelf-${category.replace(/\W/g, '')}`;

/**
 * Each pair is the bold start and the rest of one sentence. The numbers come from the order here.
 */
const STEPS = [
  ['Pick a store', 'from here'],
  ['Buy', 'as usual on the store'],
  ['Cashback', 'comes to your wallet after the store confirms the order (it can take a few weeks)'],
];

export function Shelves({ home, onSeeAll }: { home: ShopHome; onSeeAll: (category: string) => void }) {
  const { note, featured, categories } = home;
  // Fills the second belt with up to two stores from each category that are not featured already,
  // 12 at most. Eight categories with two each would give 16, so the last two categories drop out.
  const others = categories
    .flatMap(({ items }) => items.filter((store) => !featured.some(({ id }) => id === store.id)).slice(0, 2))
    .slice(0, 12);
  // The belts need at least three featured stores, the same limit as in `BrandMarquee`; with
  // fewer, the heading would stand over nothing. The second belt checks its own number and may be
  // missing.
  return (
    <>
      {note && <p className="rounded-field bg-brand-tint px-3.5 py-3 text-dense">{note}</p>}
      {featured.length > 0 && <FeaturedSlides stores={featured} />}
      {featured.length > 2 && (
        <RevealSection aria-label="Top brands">
          <h2 className="font-semibold text-lg">
            Top brands <small className="font-normal text-faint text-sm">tap any brand to shop</small>
          </h2>
          <BrandMarquee stores={featured} />
          <BrandMarquee stores={others} backward />
        </RevealSection>
      )}
      {categories.length === 0 && <EmptyState icon={Store} title="No store is available right now." />}
      {categories.map((shelf, place) => (
        <CategoryShelf key={shelf.name} shelf={shelf} place={place} onSeeAll={() => onSeeAll(shelf.name)} />
      ))}
      <Card title="How it works">
        <ol className="grid gap-3 wide:grid-cols-3">
          {STEPS.map(([step, rest], at) => (
            <li key={step} className="flex gap-3 text-dense text-soft">
              <span className="grid size-6 shrink-0 place-items-center rounded-full bg-brand-tint font-semibold text-brand text-xs">
                {at + 1}
              </span>
              <span>
                <b className="font-semibold text-ink">{step}</b> {rest}
              </span>
            </li>
          ))}
        </ol>
        <p className="mt-3 text-faint text-sm">A cancelled or returned order earns no cashback.</p>
      </Card>
    </>
  );
}

/**
 * `place` is the shelf's position on the page and sets its pace: the first rail moves every 4.2
 * seconds, the third every 5.6. The number under the name is the shelf's own `count`, not the
 * length of `items`.
 */
function CategoryShelf({ shelf, place, onSeeAll }: { shelf: Shelf; place: number; onSeeAll: () => void }) {
  const { name, count, items } = shelf;
  return (
    <RevealSection id={shelfId(name)} aria-label={name}>
      <header className="flex items-center gap-3">
        <IconTile {...shopCategoryLook(name)} size={40} />
        <div className="min-w-0 flex-1">
          <h2 className="font-semibold text-lg">{name}</h2>
          <p className="text-faint text-sm">{counted(count, 'store')}</p>
        </div>
        <Button kind="quiet" size="small" onClick={onSeeAll}>
          See all
        </Button>
      </header>
      {/* Each rail has a pace of its own, so that they never all move at once. */}
      <AutoScrollRow every={4_200 + place * 700} afterTouch={AFTER_TOUCH}>
        {items.map((store) => (
          <StoreCard key={store.id} store={store} className="w-36 wide:w-42" />
        ))}
      </AutoScrollRow>
    </RevealSection>
  );
}

/**
 * Only the opacity changes, so a hidden section keeps its room and scrolling to its id lands
 * right. With reduced motion it is visible from the start. The scroll margin leaves space above
 * the heading after such a jump.
 */
function RevealSection(props: ComponentProps<'section'>) {
  const section = useRef<HTMLElement>(null);
  const seen = useInView(section, 0.08);
  // The props come after the ref and before the class: a ref from the caller would replace the one
  // that is watched, and a class from him would be lost.
  return (
    <section
      ref={section}
      {...props}
      className={`grid scroll-mt-20 grid-cols-1 gap-2 pt-1 transition duration-250 ${seen ? '' : 'motion-safe:opacity-0'}`}
    />
  );
}
