import { useState } from 'react';
import type { GiftOrderLine, GiftQuote } from '../../../contract/gifts.ts';
import { callApi } from '../../frame/api.ts';
import { randomHex } from '../../kit/randomHex.ts';
import { useQuote } from '../../paying/usePrices.ts';

/** The cards that are about to be bought, and their price. The same cards keep the same request id, so that they are bought once. */
export function useBasket(brand_id: string) {
  const [{ lines, req_id }, setBasket] = useState({ lines: [] as GiftOrderLine[], req_id: '' });
  const price = useQuote(lines.length > 0 ? req_id : '', () =>
    callApi<GiftQuote>('gift', 'quote', { brand_id, lines, _quiet: true }),
  );
  function add(denomination: number, more = 1) {
    const quantity = (lines.find((line) => line.denomination === denomination)?.quantity ?? 0) + more;
    const changed = [
      ...lines.filter((line) => line.denomination !== denomination),
      { denomination, quantity },
    ];
    setBasket({
      lines: changed
        .filter((line) => line.quantity > 0)
        .sort((one, other) => one.denomination - other.denomination),
      req_id: randomHex(16),
    });
  }
  return {
    order: { brand_id, lines, req_id },
    lines,
    cards: lines.reduce((sum, { quantity }) => sum + quantity, 0),
    face: lines.reduce((sum, { denomination, quantity }) => sum + denomination * quantity, 0),
    quote: price.data,
    error: price.error,
    add,
    /** The purchase has failed for good: the next tap is another one. */
    renew: () => setBasket((basket) => ({ ...basket, req_id: randomHex(16) })),
  };
}

export type Basket = ReturnType<typeof useBasket>;
