import { useEffect, useRef, useState } from 'react';
import { messageOf } from '../kit/loads.ts';

export type Answer<T> = {
  data: T | undefined;
  error: string;
  /** From the moment the question is put. */
  busy: boolean;
};

/**
 * Asks whenever the question changes, after `delay` ms without another change. An answer is shown only beside the
 * question that it belongs to: what comes late is dropped, and a new question starts with nothing. An empty question
 * is not asked.
 */
export function useAnswer<T>(question: string, ask: () => Promise<T>, delay = 0): Answer<T> {
  const [known, setKnown] = useState<{ question: string; data?: T; error?: string }>({ question });
  if (known.question !== question) setKnown({ question });

  const newest = useRef(ask);
  newest.current = ask;
  useEffect(() => {
    if (!question) return;
    let wanted = true;
    const tell = (answer: { data: T } | { error: string }) => {
      if (wanted) setKnown({ question, ...answer });
    };
    const put = () =>
      newest.current().then(
        (data) => tell({ data }),
        (failure) => tell({ error: messageOf(failure) }),
      );
    const waiting = delay > 0 ? setTimeout(put, delay) : void put();
    return () => {
      wanted = false;
      clearTimeout(waiting);
    };
  }, [question, delay]);

  const answered = 'data' in known || 'error' in known;
  return { data: known.data, error: known.error ?? '', busy: question !== '' && !answered };
}
