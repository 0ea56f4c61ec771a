/*
 * Switches between the shelves of the front page and a list of found stores. The text and category
 * live here, while the service group comes from the address through the parent. Together they make
 * `wanted`; when all of it is empty the shelves show, otherwise `FoundStores` does. Each change of
 * `wanted` starts a fresh list and is told to the parent.
 */
import { Store } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { SERVICE_GROUPS, type ShopHome } from '../../../contract/shop.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import type { useLoad } from '../../kit/useLoad.ts';
import { shopCategoryLook } from '../looks.ts';
import { FoundStores } from './FoundStores.tsx';
import { Shelves, shelfId } from './Shelves.tsx';

interface Props {
  home: ReturnType<typeof useLoad<ShopHome>>;
  /** The service group that the home page's slide led to. */
  svc: string;
  /**
   * The group belongs to the parent, so leaving it has to be asked for there.
   */
  onAllStores: () => void;
  /** The search, the category or the group has changed. */
  onOtherList: () => void;
}

/**
 * A group that is not in the table, as from a mistyped address, gets the general title.
 */
const groupTitle = (svc: string) =>
  Object.entries(SERVICE_GROUPS).find(([key]) => key === svc)?.[1].title ?? 'Stores';

/** The shelves to stroll along, or a plain list of what was asked for. */
export function Stores({ home, svc, onAllStores, onOtherList }: Props) {
  const [text, setText] = useState('');
  const [category, setCategory] = useState('');
  // A service group shuts out text and category, whose controls are hidden meanwhile. The text is
  // trimmed, so blanks alone do not count as a search.
  const wanted = svc ? { q: '', category: '', svc } : { q: text.trim(), category, svc };
  const listing = Object.values(wanted).some(Boolean);
  // `wanted` is a new object on every render, but its text stays equal while the search is the
  // same. It serves as the key of the list and as the effect's trigger, so a space typed at the
  // end restarts neither.
  const list = JSON.stringify(wanted);
  // Calls the newest `onOtherList` without making it a reason to run: a parent that passes a new
  // function each time does not set it off. The effect also runs once on mounting.
  const tellOfList = useEffectEvent(onOtherList);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change of the list that is told
  useEffect(() => tellOfList(), [list]);
  const categories = home.data?.categories ?? [];

  function showAll() {
    setText('');
    setCategory('');
    if (svc) onAllStores();
  }
  // A chip filters when a list is showing and keeps the typed text, so both narrow the search.
  // Over the shelves it just scrolls to the category, and does nothing if that shelf is not on the
  // page.
  function pick(name: string) {
    if (listing) setCategory(name);
    else document.getElementById(shelfId(name))?.scrollIntoView({ behavior: scrollBehavior() });
  }
  // The button may be far down the page, and the list that replaces the shelves starts at the top.
  function seeAll(name: string) {
    setCategory(name);
    window.scrollTo({ top: 0, behavior: scrollBehavior() });
  }

  return (
    <>
      {!svc && (
        <SearchField
          value={text}
          onChange={setText}
          placeholder="Search a store: Flipkart, Amazon, Myntra..."
        />
      )}
      {!svc && categories.length > 0 && (
        <Chips many label="Categories">
          <Chip selected={!category} onClick={showAll}>
            All
          </Chip>
          {categories.map(({ name }) => {
            // On the selected chip the colour is left out, so the icon takes that of the chip's
            // text.
            const { icon: Icon, color } = shopCategoryLook(name);
            return (
              <Chip key={name} selected={name === category} onClick={() => pick(name)}>
                <Icon aria-hidden className="size-4" color={name === category ? undefined : color} />
                {name}
              </Chip>
            );
          })}
        </Chips>
      )}
      {listing ? (
        <>
          <header className="flex min-h-9 items-center justify-between gap-3">
            <h2 className="font-semibold text-lg">{svc ? groupTitle(svc) : category || 'Results'}</h2>
            {(svc || category) && (
              <Button kind="quiet" size="small" onClick={svc ? showAll : () => setCategory('')}>
                {svc ? 'All stores' : 'Show all categories'}
              </Button>
            )}
          </header>
          <FoundStores key={list} wanted={wanted} />
        </>
      ) : home.data ? (
        <Shelves home={home.data} onSeeAll={seeAll} />
      ) : home.loading ? (
        <LoadingBlock />
      ) : (
        <EmptyState
          icon={Store}
          title="No store is available right now."
          text={home.error}
          action={
            <Button kind="plain" onClick={home.reload}>
              Try again
            </Button>
          }
        />
      )}
    </>
  );
}
