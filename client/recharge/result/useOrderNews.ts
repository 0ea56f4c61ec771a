import { useEffect, useRef } from 'react';
import { callApi } from '../../frame/api.ts';
import type { OrderStatus, RechargeResult } from '../answers.ts';

const EVERY_MS = 8_000;
const TIMES = 22;

/** Asks how a waiting order ends, for about three minutes. An empty id asks nothing. */
export function useOrderNews(orderId: string, onEnd: (news: Partial<RechargeResult>) => void) {
  const newest = useRef(onEnd);
  newest.current = onEnd;
  useEffect(() => {
    if (!orderId) return;
    let left = TIMES;
    let ended = false;
    const asking = setInterval(async () => {
      left -= 1;
      if (left === 0) clearInterval(asking);
      const order = await callApi<OrderStatus>('recharge', 'status', {
        order_id: orderId,
        _quiet: true,
      }).catch(() => null);
      const state = order?.status?.toLowerCase();
      if (!order || ended || (state !== 'success' && state !== 'failed')) return;
      stop();
      const { ref_id, remark, codes = [] } = order;
      newest.current({ state, codes, ...(ref_id && { ref_id }), ...(remark && { message: remark }) });
    }, EVERY_MS);
    const stop = () => {
      ended = true;
      clearInterval(asking);
    };
    return stop;
  }, [orderId]);
}
