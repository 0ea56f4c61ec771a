/*
 * Shows the featured stores one at a time in a strip that snaps, moves on by itself and can be
 * swiped. `useTrack` knows the strip's position and scrolls it, `useAdvance` calls for the next
 * slide, and the dots use the same `goTo`. Any touch, wheel or key on the section puts the
 * automatic move off for a while.
 */
import { useRef } from 'react';
import type { Store } from '../../../contract/shop.ts';
import { CLASS } from '../../frame/classes.ts';
import { SlideDots } from '../../kit/SlideDots.tsx';
import { useAdvance } from '../../kit/useAdvance.ts';
import { useInView } from '../../kit/useInView.ts';
import { useTrack } from '../../kit/useTrack.ts';
import { shopNameHue } from '../looks.ts';
import { StoreLogo } from '../StoreLogo.tsx';
import { useStore } from './counter.ts';

/** So long nothing moves under a finger that was there. */
export const AFTER_TOUCH = 9_000;

export function FeaturedSlides({ stores }: { stores: Store[] }) {
  const section = useRef<HTMLElement>(null);
  const { at, track, place, onScroll, goTo } = useTrack();
  // A single slide has nowhere to go, and a strip out of view need not move.
  const moves = useInView(section) && stores.length > 1;
  // The place is asked for at the moment of moving, so a swipe in between counts. After the last
  // slide comes the first: with three slides, (2 + 1) % 3 is 0.
  const rest = useAdvance(() => goTo((place() + 1) % stores.length), 3_800, moves);
  // The listeners sit on the section and not on the strip, so using the dots counts as a touch as
  // well.
  const touched = () => rest(AFTER_TOUCH);
  return (
    <section
      ref={section}
      aria-label="Featured stores"
      onPointerDown={touched}
      onWheel={touched}
      onKeyUp={touched}
    >
      <div
        ref={track}
        onScroll={onScroll}
        className="scroll-quiet flex snap-x snap-mandatory overflow-x-auto rounded-card shadow-card *:w-full *:shrink-0 *:snap-start"
      >
        {stores.map((store, number) => (
          <Slide key={store.id} store={store} badge={number === 0 ? '★ Most loved' : 'Top brand'} />
        ))}
      </div>
      <SlideDots count={stores.length} at={at} onPick={goTo} />
    </section>
  );
}

/**
 * The outline is white because the pills stand on a dark slide.
 */
const PILL = `${CLASS.button} min-h-11 rounded-full px-5 font-semibold text-dense outline-white`;

function Slide({ store, badge }: { store: Store; badge: string }) {
  const { shop, sell } = useStore(store);
  // The same hue as the store's letter tile. Only the hue changes from store to store; the
  // lightness stays at 27% and 20%, dark enough for the white text.
  const hue = shopNameHue(store.name);
  return (
    <div
      style={{ background: `linear-gradient(115deg, hsl(${hue} 65% 27%), hsl(${hue + 35} 65% 20%))` }}
      className="flex items-center gap-3 p-4 text-white wide:px-8 wide:py-5"
    >
      <div className="min-w-0 flex-1">
        <span className="rounded-full bg-black/25 px-2.5 py-1 font-medium text-xs">{badge}</span>
        <h2 className="mt-2 truncate font-semibold text-2xl">{store.name}</h2>
        <p className="text-dense">{store.cb_text || 'Cashback on every order'}</p>
        <div className="mt-3 flex flex-wrap gap-2">
          <button type="button" {...shop} className={`${PILL} bg-white text-black disabled:opacity-60`}>
            Shop now
          </button>
          {sell && (
            <button type="button" onClick={sell} className={`${PILL} border border-white/60`}>
              Sell
            </button>
          )}
        </div>
      </div>
      <StoreLogo store={store} size={84} />
    </div>
  );
}
