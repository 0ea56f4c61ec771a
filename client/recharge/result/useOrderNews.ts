import { useEffect, useRef } from 'react';
import { callApi } from '../../frame/api.ts';
import type { OrderStatus, RechargeResult } from '../answers.ts';
import type { Kind } from '../kinds.ts';

const EVERY_MS = 8_000;
/** A code comes within three minutes. Networks are only asked after five, and the page should still learn of it. */
const TIMES: Record<Kind, number> = { MOBILE: 110, DTH: 110, GOOGLEPLAY: 22 };

/** Asks how a waiting order ends. An empty id asks nothing. */
export function useOrderNews(kind: Kind, orderId: string, onEnd: (news: Partial<RechargeResult>) => void) {
  const newest = useRef(onEnd);
  newest.current = onEnd;
  useEffect(() => {
    if (!orderId) return;
    let left = TIMES[kind];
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
      const news: Partial<RechargeResult> = { state, codes: order.codes ?? [] };
      if (order.ref_id) news.ref_id = order.ref_id;
      if (order.remark) news.message = order.remark;
      newest.current(news);
    }, EVERY_MS);
    const stop = () => {
      ended = true;
      clearInterval(asking);
    };
    return stop;
  }, [kind, orderId]);
}
