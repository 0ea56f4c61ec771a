import { useCallback, useEffect, useRef, useState } from 'react';

const COMING_BACK = ['visibilitychange', 'focus', 'online'];

/** One return makes several events, and the first of them asks. */
const ONE_RETURN = 100;

/**
 * Asks how a payment stands: at once, again after each `pause` (null: no more by the clock), and whenever the person
 * comes back to the page. A failed ask is left to the next one. A new `round` begins afresh; null asks nothing.
 */
export function useAskAgain(round: unknown, ask: () => Promise<unknown>, pause: () => number | null) {
  const [asking, setAsking] = useState(false);
  const newest = useRef({ ask, pause });
  newest.current = { ask, pause };
  const running = useRef(0);
  const missed = useRef(false);

  const askNow = useCallback(async () => {
    // On a poor line an answer may never come, and must not hold up the next for ever.
    if (Date.now() - running.current < 20_000) return;
    running.current = Date.now();
    setAsking(true);
    await newest.current.ask().catch(() => {});
    running.current = 0;
    setAsking(false);
  }, []);

  useEffect(() => {
    if (round === null) return;
    let timer: ReturnType<typeof setTimeout>;
    const plan = () => {
      const wait = newest.current.pause();
      if (wait !== null) timer = setTimeout(turn, wait);
    };
    const turn = () => {
      void askNow();
      plan();
    };
    const back = () => {
      if (document.hidden) return;
      missed.current = running.current > 0 && Date.now() - running.current > ONE_RETURN;
      void askNow();
    };
    missed.current = false;
    turn();
    for (const event of COMING_BACK) addEventListener(event, back);
    return () => {
      clearTimeout(timer);
      for (const event of COMING_BACK) removeEventListener(event, back);
    };
  }, [round, askNow]);

  // The question that was on its way when the person came back may be older than his payment.
  useEffect(() => {
    if (asking || round === null || !missed.current) return;
    missed.current = false;
    void askNow();
  }, [asking, round, askNow]);

  return { asking, askNow };
}
