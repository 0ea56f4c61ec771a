/*
 * Lists all brands under their first letters, with a sticky row of letters to jump by. To keep the
 * first paint short it renders five letter groups, then adds the rest shortly after in a
 * transition. The jump row is built from all the groups from the start, and it reaches a group
 * through the id of its section.
 */
import { startTransition, useEffect, useMemo, useState } from 'react';
import type { GiftBrandSummary } from '../../../contract/gifts.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Chips, chipLook } from '../../kit/Chips.tsx';
import { counted } from '../../kit/format.ts';
import { BrandArt } from '../BrandArt.tsx';
import { categoryName } from '../words.ts';
import { byLetter } from './arrange.ts';
import { BrandLink, RateBadge } from './GiftBrandTile.tsx';
import { Shelf } from './Shelf.tsx';

/**
 * Counts letter groups, not brands, so the size of the first paint depends on how many brands
 * these letters have.
 */
const FIRST_LETTERS = 5;

/** Hundreds of rows: most come a moment after the page, and none is laid out before it nears the screen. */
export function AllBrands({ brands }: { brands: readonly GiftBrandSummary[] }) {
  // Grouping is repeated only when another list arrives, not for the render that adds the
  // remaining letters.
  const groups = useMemo(() => byLetter(brands), [brands]);
  // Once true it stays true; the slice below then gets undefined as its end and returns every
  // group.
  const [whole, setWhole] = useState(false);
  useEffect(() => {
    // The transition marks the large render as not urgent, so React can let a tap or typing go
    // first. The timer is cleared when the component leaves before the 350 ms are over.
    const timer = setTimeout(() => startTransition(() => setWhole(true)), 350);
    return () => clearTimeout(timer);
  }, []);
  // The id has to match the one set on the section. A letter whose section is not rendered yet
  // finds no element, and the optional call then does nothing.
  const goTo = (letter: string) =>
    document.getElementById(`brands-${letter}`)?.scrollIntoView({ behavior: scrollBehavior() });
  return (
    <Shelf title="All gift cards A–Z" note={counted(brands.length, 'brand')}>
      <div className="sticky top-0 z-10 bg-page">
        <Chips label="First letters">
          {groups.map(([letter]) => (
            <button key={letter} type="button" onClick={() => goTo(letter)} className={chipLook(false)}>
              {letter}
            </button>
          ))}
        </Chips>
      </div>
      {groups.slice(0, whole ? undefined : FIRST_LETTERS).map(([letter, members]) => (
        <section key={letter} id={`brands-${letter}`} className="scroll-mt-14">
          <h3 className="px-1 pb-1 font-semibold text-dense text-soft">{letter}</h3>
          <div className="grid grid-cols-1 overflow-clip rounded-card bg-card shadow-card wide:grid-cols-2">
            {members.map((brand) => (
              <BrandLink
                key={brand.id}
                id={brand.id}
                className="flex h-16 items-center gap-3 px-4 -outline-offset-2 [content-visibility:auto] hover:bg-sunk"
              >
                <BrandArt
                  title={brand.title}
                  mark={brand.mark || brand.logo}
                  className="size-10 rounded-field"
                />
                <span className="min-w-0 flex-1">
                  <span className="block truncate font-medium">{brand.title}</span>
                  <span className="block truncate text-sm text-soft">{categoryName(brand.cats[0])}</span>
                </span>
                <RateBadge of={brand} />
              </BrandLink>
            ))}
          </div>
        </section>
      ))}
    </Shelf>
  );
}
