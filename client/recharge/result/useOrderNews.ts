import { useEffect, useRef } from 'react';
import { callApi } from '../../frame/api.ts';
import { askBalance } from '../../paying/useBalance.ts';
import type { OrderStatus, Recharged } from '../answers.ts';
import type { Kind } from '../kinds.ts';

const EVERY_MS = 8_000;
/** A code comes within three minutes. Networks are only asked after five, and the page should still learn of it. */
const TIMES: Record<Kind, number> = { MOBILE: 110, DTH: 110, GOOGLEPLAY: 22 };

/** Asks how a result ends for as long as it is pending. */
export function useOrderNews(kind: Kind, result: Recharged | undefined, onEnd: (ended: Recharged) => void) {
  const newest = useRef(onEnd);
  newest.current = onEnd;
  useEffect(() => {
    if (result?.state !== 'pending') return;
    const { order: sold } = result;
    let left = TIMES[kind];
    let ended = false;
    const asking = setInterval(async () => {
      left -= 1;
      if (left === 0) clearInterval(asking);
      const order = await callApi<OrderStatus>('recharge', 'status', {
        order_id: sold.order_id,
        _quiet: true,
      }).catch(() => null);
      const state = order?.status?.toLowerCase();
      if (!order || ended || (state !== 'success' && state !== 'failed')) return;
      stop();
      // A refund has changed it since.
      const wallet = await askBalance().catch(() => null);
      newest.current({
        state,
        message: order.remark || '',
        returned: state === 'failed',
        order: {
          ...sold,
          ...(order.ref_id && { ref_id: order.ref_id }),
          codes: order.codes ?? [],
          balance: wallet?.balance ?? sold.balance,
        },
      });
    }, EVERY_MS);
    const stop = () => {
      ended = true;
      clearInterval(asking);
    };
    return stop;
  }, [kind, result]);
}
