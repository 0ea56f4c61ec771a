/*
 * Holds the working state of the brands desk: the filter, the chosen view, the ticks, the unsaved
 * edits and how many cards are drawn. The filter narrows the brands once, and the margin view, the
 * bulk actions and the cards all work on that result. Cards report their edits and clicks upward,
 * so a category clicked on a card or a brand picked in the margin view changes the same filter as
 * the chips do.
 */
import { useState } from 'react';
import type { DeskBrand } from '../../../../contract/gift-desk.ts';
import { Button } from '../../../kit/Button.tsx';
import { EmptyState } from '../../../kit/EmptyState.tsx';
import { Tabs } from '../../../kit/Tabs.tsx';
import { useUnsaved } from '../../../kit/useUnsaved.ts';
import type { Deeds } from '../../../office/useDeeds.tsx';
import { useTicks } from '../../../office/useTicks.ts';
import { BrandFilters } from './BrandFilters.tsx';
import { BulkBar } from './BulkBar.tsx';
import { type BrandFilter, NO_FILTER, shownBrands } from './brandFilter.ts';
import type { Access } from './GiftAccessSheet.tsx';
import { type BrandEdit, differs, GiftBrandCard } from './GiftBrandCard.tsx';
import { MarginView } from './MarginView.tsx';

/**
 * Cards are drawn in steps, 24, then 48, then 72, to keep a long list quick to render.
 */
const STEP = 24;

const VIEWS = [
  { value: 'list', label: 'Brands' },
  { value: 'margin', label: 'Margin by category' },
] as const;

interface Props {
  brands: DeskBrand[];
  deeds: Deeds;
  onAccess: (access: Access) => void;
  onSaved: () => Promise<unknown>;
}

export function BrandList({ brands, deeds, onAccess, onSaved }: Props) {
  const [filter, setFilter] = useState(NO_FILTER);
  const [view, setView] = useState<'list' | 'margin'>('list');
  const [drawn, setDrawn] = useState(STEP);
  // Kept here by brand id and not in the cards, because a card is unmounted when the filter hides
  // it or the view changes, and its edit would be lost.
  const [edits, setEdits] = useState<Record<string, BrandEdit | undefined>>({});
  const ticks = useTicks();
  // Looks at all brands, so an edit on a card now out of sight still counts as unsaved.
  useUnsaved(brands.some((brand) => differs(brand, edits[brand.id])));
  const shown = shownBrands(brands, filter);
  // Goes back to the first 24 cards, since a count grown under the old filter means nothing for
  // the new one.
  const narrow = (changes: Partial<BrandFilter>) => {
    setFilter({ ...filter, ...changes });
    setDrawn(STEP);
  };
  // The list has to be opened as well, or the search would only narrow the margin view.
  const pick = (search: string) => {
    narrow({ search });
    setView('list');
  };
  return (
    <>
      <BrandFilters brands={brands} filter={filter} onChange={narrow} />
      <Tabs label="View" tabs={VIEWS} value={view} onChange={setView} />
      {view === 'margin' ? (
        <MarginView brands={shown} onPick={pick} />
      ) : (
        <>
          <BulkBar shown={shown} category={filter.category} ticks={ticks} deeds={deeds} />
          {shown.length === 0 && (
            <EmptyState
              title="No brand here."
              text={brands.length === 0 && 'Save the production keys and press Read brands.'}
            />
          )}
          <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,320px),1fr))] items-start gap-3">
            {shown.slice(0, drawn).map((brand) => (
              <GiftBrandCard
                key={brand.id}
                brand={brand}
                edit={edits[brand.id]}
                onEdit={(edit) => setEdits((before) => ({ ...before, [brand.id]: edit }))}
                ticks={ticks}
                onCategory={(category) => narrow({ category })}
                onAccess={() => onAccess({ scope: brand.id, title: `${brand.title}: who can buy` })}
                onSaved={onSaved}
              />
            ))}
          </div>
          {shown.length > drawn && (
            <Button kind="plain" className="mx-auto" onClick={() => setDrawn(drawn + STEP)}>
              Show more ({shown.length - drawn} left)
            </Button>
          )}
        </>
      )}
    </>
  );
}
