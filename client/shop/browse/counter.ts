import { createContext, use, useState } from 'react';
import type { Store } from '../../../contract/shop.ts';
import { callApi } from '../../frame/api.ts';
import { withGoOverlay } from '../../frame/overlays.ts';
import { leaveForPaymentPage } from '../../frame/payment-page.ts';
import { messageOf } from '../../kit/loads.ts';

/** A store to send to somebody, perhaps with one of its deals. */
export type Offered = Pick<Store, 'id' | 'name' | 'domain' | 'image' | 'cb_text'> & { deal_id?: string };

/** What can be done with a store, wherever on the screen it stands. */
export const Counter = createContext<{
  /** The id of the store that is being opened, or 0. */
  opening: number;
  open: (store: Store) => void;
  /** Null while the office allows no sharing. */
  sell: ((store: Offered) => void) | null;
}>({ opening: 0, open() {}, sell: null });

/** The same for one store; `sell` is missing where it may not be shared. */
export function useStore(store: Store) {
  const { opening, open, sell } = use(Counter);
  return {
    shop: { onClick: () => open(store), disabled: opening !== 0 },
    isOpening: opening === store.id,
    sell: sell && store.share_ok !== 0 ? () => sell(store) : undefined,
  };
}

/** Leaves for a store through a fresh click. One that takes product links first asks for the page. */
export function useVisit() {
  const [asking, setAsking] = useState<Store | null>(null);
  const [opening, setOpening] = useState(0);
  const [error, setError] = useState('');

  async function go({ id, name }: Store, page = '') {
    const title = `Opening ${name}`;
    setOpening(id);
    setError('');
    try {
      const { url } = await withGoOverlay(title, () =>
        callApi<{ url: string }>('shop', 'go', { id, url: page.trim(), _quiet: true }),
      );
      await leaveForPaymentPage(url, title);
      setAsking(null);
    } catch (failure) {
      setError(messageOf(failure));
    } finally {
      setOpening(0);
    }
  }
  function ask(store: Store | null) {
    setError('');
    setAsking(store);
  }
  const open = (store: Store) => (store.deeplink_ok ? ask(store) : void go(store));
  return { asking, opening, error, go, open, close: () => ask(null) };
}

export type Visit = ReturnType<typeof useVisit>;
