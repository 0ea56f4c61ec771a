/*
 * Draws one store as a card with its logo, cashback and buttons, for the rails as well as the
 * search results. The caller's class sets the width where the card stands in a rail. What the
 * buttons do comes from `useStore`, so the card keeps no state.
 */
import type { Store } from '../../../contract/shop.ts';
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { StoreLogo } from '../StoreLogo.tsx';
import { useStore } from './counter.ts';

export function StoreCard({ store, className }: { store: Store; className?: string }) {
  // Where `sell` is missing, its button is left out and Shop takes the full width.
  const { shop, isOpening, sell } = useStore(store);
  // `deeplink_ok` is a number, so it is compared with 1: a bare 0 would be printed on the card.
  // While the store opens, the word Shop stays for screen readers only, beside the button's busy
  // sign.
  return (
    <article
      aria-label={store.name}
      className={cx('flex flex-col gap-2 rounded-card bg-card p-3 shadow-card', className)}
    >
      <div className="flex items-start justify-between gap-1">
        <StoreLogo store={store} />
        {store.deeplink_ok === 1 && <span className="text-right text-faint text-xs">Product link</span>}
      </div>
      <div>
        <h3 className="truncate font-semibold">{store.name}</h3>
        <p className="truncate text-faint text-xs">{store.domain}</p>
      </div>
      <p
        className={cx(
          'self-start rounded-small px-2 py-1 font-semibold text-xs',
          store.cb_text ? 'bg-brand-tint text-brand' : 'bg-sunk text-soft',
        )}
      >
        {store.cb_text || 'Cashback'}
      </p>
      <div className="mt-auto flex gap-1.5 pt-1 *:flex-1 *:px-1">
        <Button kind="plain" size="small" busy={isOpening} {...shop}>
          {isOpening ? <span className="sr-only">Shop</span> : <span className="text-brand">Shop</span>}
        </Button>
        {sell && (
          <Button kind="plain" size="small" onClick={sell}>
            Sell
          </Button>
        )}
      </div>
    </article>
  );
}
