/*
 * Draws a row of store buttons twice, side by side, and lets a CSS animation move both, so that
 * the second copy fills the gap behind the first. The belt halts under a pointer, while something
 * in it has the focus, and when it is out of view. With reduced motion the copy is hidden and the
 * frame scrolls by hand.
 */
import { useRef } from 'react';
import type { Store } from '../../../contract/shop.ts';
import { cx } from '../../kit/cx.ts';
import { useInView } from '../../kit/useInView.ts';
import { StoreLogo } from '../StoreLogo.tsx';
import { useStore } from './counter.ts';

/**
 * The time grows with the row, which keeps the pace about even: 12 stores take 60 seconds for a
 * round.
 */
const SECONDS_FOR_EACH = 5;

/** An endless belt of stores. Who wants less motion gets a row that he moves himself. */
export function BrandMarquee({ stores, backward }: { stores: Store[]; backward?: boolean }) {
  const frame = useRef<HTMLDivElement>(null);
  const inView = useInView(frame);
  // Too few stores would leave a belt of gaps. The hooks have to stay above this return.
  if (stores.length < 3) return null;
  return (
    <div
      ref={frame}
      className="belt-fade -mx-4 overflow-hidden motion-reduce:overflow-x-auto motion-reduce:px-4"
    >
      <div
        style={{ animationDuration: `${stores.length * SECONDS_FOR_EACH}s` }}
        className={cx(
          'flex w-max min-w-[200%] py-1 motion-safe:animate-belt motion-reduce:min-w-0',
          'hover:[animation-play-state:paused]! focus-within:[animation-play-state:paused]!',
          backward && '[animation-direction:reverse]!',
          !inView && '[animation-play-state:paused]!',
        )}
      >
        {[false, true].map((copy) => (
          <div
            key={String(copy)}
            aria-hidden={copy || undefined}
            className={cx('flex flex-1 justify-around', copy && 'motion-reduce:hidden')}
          >
            {stores.map((store) => (
              <Brand key={store.id} store={store} copy={copy} />
            ))}
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * A component of its own because `useStore` is a hook and is needed for each store. Buttons in the
 * copy can be tapped but are skipped by the Tab key, or everyone would pass each store twice.
 */
function Brand({ store, copy }: { store: Store; copy: boolean }) {
  return (
    <button
      type="button"
      tabIndex={copy ? -1 : undefined}
      {...useStore(store).shop}
      className="mr-2 flex min-h-11 shrink-0 items-center gap-2 whitespace-nowrap rounded-full bg-card pr-4 pl-2.5 font-medium text-dense shadow-card"
    >
      <StoreLogo store={store} size={28} />
      {store.name}
    </button>
  );
}
