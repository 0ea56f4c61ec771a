/*
 * Shows plans or offers as tiles, either one group at a time under tabs or the hits of a search
 * through all groups. One state object holds the open tab, the search text and the groups they
 * belong to, and the visible tiles are worked out from it on each render. A tapped tile goes up
 * through `onPick` as the whole item.
 */
import { useState } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import type { PlanOfferGroup, PlanOfferItem } from './offerFetch.ts';
import { PlanTile } from './PlanTile.tsx';

interface Props {
  groups: readonly PlanOfferGroup[];
  onPick: (item: PlanOfferItem) => void;
  /** Offers to one customer, not plans for everybody. */
  offers?: boolean;
  empty?: string;
}

/**
 * Lower case here and in the query makes the search blind to capitals. A plan with price 199 and
 * validity "28 Days" is found by "199" as well as by "28 days".
 */
const textOf = ({ rs, desc, title, validity }: PlanOfferItem) =>
  `${rs} ${desc} ${title} ${validity}`.toLowerCase();

/** Groups to leaf through, and a search over all of them. */
export function PlanOfferList({ groups, onPick, offers = false, empty = 'Nothing to show.' }: Props) {
  const [view, setView] = useState({ groups, group: 0, search: '' });
  // A tab index from the old groups could point at the wrong group or at none, so new groups reset
  // it during the render, before any tile is drawn. The comparison is by identity: a parent that
  // builds a new array on each render would wipe the member's search and tab each time.
  if (view.groups !== groups) setView({ groups, group: 0, search: '' });
  if (groups.length === 0) return <p className="py-8 text-center text-soft">{empty}</p>;

  const wanted = view.search.trim().toLowerCase();
  // Spaces alone count as no search. Without one, an index that has no group gives an empty list
  // in place of an error.
  const items = wanted
    ? groups.flatMap(({ list }) => list).filter((item) => textOf(item).includes(wanted))
    : (groups[view.group]?.list ?? []);
  return (
    <div className="grid grid-cols-1 gap-2">
      <SearchField
        placeholder="Search by price or benefit"
        value={view.search}
        onChange={(search) => setView({ ...view, search })}
      />
      {!wanted && groups.length > 1 && (
        <Tabs
          chips
          label="Plan groups"
          tabs={groups.map(({ name, list }, at) => ({ value: String(at), label: name, count: list.length }))}
          value={String(view.group)}
          onChange={(group) => setView({ ...view, group: Number(group) })}
        />
      )}
      <PlanTiles items={items} offers={offers} onPick={onPick} />
      {items.length === 0 && <p className="py-8 text-center text-soft">Nothing matches your search.</p>}
    </div>
  );
}

interface TilesProps {
  items: readonly PlanOfferItem[];
  offers?: boolean;
  onPick: (item: PlanOfferItem) => void;
}

/**
 * The items carry no id and two may be equal, so the position serves as key. It also chooses the
 * tile's colour.
 */
export const PlanTiles = ({ items, offers = false, onPick }: TilesProps) => (
  <div className={cx(CLASS.plans, 'grid grid-cols-[repeat(auto-fill,minmax(min(100%,270px),1fr))] gap-2.5')}>
    {items.map((item, position) => (
      <PlanTile key={position} item={item} position={position} offer={offers} onPick={onPick} />
    ))}
  </div>
);
