import { useEffect, useRef } from 'react';
import { useDesk } from '../calls.ts';

/** Something about the opened order. It is read again with the list, whose answer is `news`. */
export function useOrderPart<Part>(action: string, { orderId, news }: { orderId: string; news: unknown }) {
  const part = useDesk<Part>(action, { order_id: orderId });
  const known = useRef(news);
  useEffect(() => {
    if (known.current !== news) void part.reload();
    known.current = news;
  }, [news, part.reload]);
  return part;
}
