import { useEffect, useRef, useState } from 'react';
import { messageOf } from './loads.ts';

export type Answer<T> = {
  data: T | undefined;
  error: string;
  /** What `error` tells of. */
  failure: unknown;
  /** From the moment the question is put. */
  busy: boolean;
};

/**
 * Asks whenever the question changes, after `delay` ms without another change. An answer is shown only beside the
 * question that it belongs to: what comes late is dropped, and a new question starts with nothing. An empty question
 * is not asked.
 */
export function useAnswer<T>(question: string, ask: () => Promise<T>, delay = 0): Answer<T> {
  const [known, setKnown] = useState<{ question: string; data?: T; failure?: unknown }>({ question });
  if (known.question !== question) setKnown({ question });

  const newest = useRef(ask);
  newest.current = ask;
  useEffect(() => {
    if (!question) return;
    let wanted = true;
    const tell = (answer: { data: T } | { failure: unknown }) => {
      if (wanted) setKnown({ question, ...answer });
    };
    const put = () =>
      newest.current().then(
        (data) => tell({ data }),
        (failure) => tell({ failure }),
      );
    const waiting = delay > 0 ? setTimeout(put, delay) : void put();
    return () => {
      wanted = false;
      clearTimeout(waiting);
    };
  }, [question, delay]);

  const failed = 'failure' in known;
  const { data, failure } = known;
  const busy = question !== '' && !failed && !('data' in known);
  return { data, error: failed ? messageOf(failure) : '', failure, busy };
}
