import { useEffect, useRef } from 'react';
import type { RechargeResult } from '../../../contract/recharge.ts';
import { callApi } from '../../frame/api.ts';
import type { Paid } from '../../paying/purchase.ts';
import { askBalance } from '../../paying/useBalance.ts';
import type { OrderStatus } from '../answers.ts';

const EVERY_MS = 8_000;
/** Networks and billers are only asked after five minutes, and the page should still learn of it soon. */
const TIMES = 110;
/** A bill may take hours. Later on, every so many turns are enough. */
const LATER_EVERY = 8;

type Sold = Pick<RechargeResult, 'order_id' | 'ref_id' | 'balance'>;

/** Asks how a recharge or bill ends for as long as it is pending. */
export function useOrderNews<Order extends Sold>(
  result: Paid<Order> | undefined,
  onEnd: (ended: Paid<Order>) => void,
  times = TIMES,
) {
  const newest = useRef(onEnd);
  newest.current = onEnd;
  useEffect(() => {
    if (result?.state !== 'pending') return;
    const { order: sold } = result;
    let left = times;
    let ended = false;
    const asking = setInterval(async () => {
      left -= 1;
      if (left < 0 && left % LATER_EVERY !== 0) return;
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
  }, [times, result]);
}
