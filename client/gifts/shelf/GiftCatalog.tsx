/*
 * Lets a customer find a gift card by browsing, by category or by typing. The chosen category
 * lives in the address and the typed text in local state; together they decide between the full
 * catalogue and a list of matches. Choosing a category clears the text, but text typed afterwards
 * searches within that category. Loading, failure and an empty catalogue each have their own
 * display.
 */
import { useCallback, useDeferredValue, useMemo, useState } from 'react';
import type { GiftBrandSummary } from '../../../contract/gifts.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { ErrorState } from '../../kit/ErrorState.tsx';
import { counted } from '../../kit/format.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { useAddress } from '../../kit/useAddress.ts';
import { byCategory, categoryEmoji, categoryName } from '../words.ts';
import { bestEarnings, filterBrands, searchKey } from './arrange.ts';
import { Browse } from './Browse.tsx';
import { BrandTiles, TILES } from './GiftBrandTile.tsx';
import { Shelf } from './Shelf.tsx';
import { useGiftBrands } from './useGiftBrands.ts';

/**
 * No category chosen, which together with an empty search shows the full catalogue.
 */
const USUAL = { cat: '' };
/**
 * Both the number of tiles shown first and the number that each press of "Show more" adds.
 */
const STEP = 48;

const named = (code: string) => `${categoryEmoji(code)} ${categoryName(code)}`;

export function GiftCatalog() {
  const { list, err, reload } = useGiftBrands();
  const [{ cat }, changeAddress] = useAddress(USUAL);
  const [typed, setTyped] = useState('');
  // The field shows each letter at once, while the filtering may lag behind it, so a long list
  // does not hold up typing.
  const key = searchKey(useDeferredValue(typed));
  // Until the list arrives an empty one stands in, which gives no categories and no best brand.
  const categories = useMemo(() => byCategory(list ?? [], ({ cats }) => cats), [list]);
  // Only the first brand is taken, for the badge with the top rate. With no such brand it is
  // undefined and the badge is left out.
  const [best] = useMemo(() => bestEarnings(list ?? []), [list]);
  // Kept stable for the memoized catalogue, which would otherwise render again with every typed
  // letter. An empty code means all categories.
  const choose = useCallback(
    (code: string) => {
      changeAddress({ cat: code }, { aside: true });
      // Old search text would otherwise narrow the category that has just been chosen.
      setTyped('');
      scrollTo({ top: 0, behavior: scrollBehavior() });
    },
    [changeAddress],
  );
  // Used for the full row of categories and for those that match the search, so a chip behaves the
  // same in both places.
  const chips = (some: typeof categories) =>
    some.map(({ code, brands }) => (
      <Chip key={code} selected={code === cat} count={brands.length} onClick={() => choose(code)}>
        {named(code)}
      </Chip>
    ));
  // Categories are suggested only while none is chosen and from two characters on, as a single
  // letter would match too many. The comparison is with the category's code, not with the name on
  // its chip.
  const hits = categories.filter(({ code }) => !cat && key.length >= 2 && searchKey(code).includes(key));

  // The list of matches is keyed by category and search key, so each new search mounts it anew and
  // starts again with the first 48 tiles. An error does not hide a list that is already there, and
  // the loading blocks show only while there is neither.
  return (
    <div className="grid grid-cols-1 gap-4">
      <Card aria-label="Gift cards" className="grid grid-cols-1 gap-2.5">
        <p className="text-soft">Buy at your plan rate and earn on every card.</p>
        <SearchField placeholder="Search brand or category" value={typed} onChange={setTyped} />
        <p className="flex min-h-6 flex-wrap gap-1.5">
          {list && <Badge tone="brand">{counted(list.length, 'brand')}</Badge>}
          {best && <Badge tone="ok">{best.rate}% top earning</Badge>}
          <Badge>Instant delivery</Badge>
        </p>
      </Card>
      {cat && (
        <Chips label="Categories">
          <Chip selected={false} onClick={() => choose('')}>
            All
          </Chip>
          {chips(categories)}
        </Chips>
      )}
      {hits.length > 0 && (
        <Shelf title="Categories">
          <Chips label="Categories">{chips(hits)}</Chips>
        </Shelf>
      )}
      {err && <ErrorState msg={err} onRetry={reload} />}
      {!list && !err && <CatalogSkeleton />}
      {list?.length === 0 && <EmptyState icon="🎁" title="No gift card is on sale right now." />}
      {list?.length ? (
        cat || key ? (
          <Found
            key={`${cat} ${key}`}
            brands={filterBrands(list, cat, key)}
            category={cat}
            onAll={() => choose('')}
          />
        ) : (
          <Browse brands={list} onCategory={choose} />
        )
      ) : null}
    </div>
  );
}

const CatalogSkeleton = () => (
  <div role="status" aria-label="Loading" className={TILES}>
    {[1, 2, 3, 4, 5, 6].map((block) => (
      <Skeleton key={block} className="h-40" />
    ))}
  </div>
);

/**
 * Shows matches that the parent has already filtered. When there are none, the way back to all
 * brands is offered only if a category is chosen; for a plain search the hint to try a shorter
 * name has to do.
 */
function Found({
  brands,
  category,
  onAll,
}: {
  brands: GiftBrandSummary[];
  category: string;
  onAll: () => void;
}) {
  // With 110 matches, 48 are shown and 62 are left; after one press it is 96 and 14. The next
  // press raises the limit to 144, slice stops at 110, and the button goes away.
  const [shown, setShown] = useState(STEP);
  return (
    <Shelf title={category ? named(category) : 'Search results'} note={counted(brands.length, 'gift card')}>
      <BrandTiles brands={brands.slice(0, shown)} />
      {brands.length === 0 && (
        <EmptyState
          icon="🔎"
          title="No gift card found."
          text="Try a shorter name or pick a category."
          action={
            category && (
              <Button kind="plain" onClick={onAll}>
                Show all
              </Button>
            )
          }
        />
      )}
      {brands.length > shown && (
        <Button kind="plain" className="mx-auto" onClick={() => setShown(shown + STEP)}>
          Show more ({brands.length - shown} left)
        </Button>
      )}
    </Shelf>
  );
}
