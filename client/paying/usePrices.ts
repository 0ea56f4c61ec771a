import { useCallback, useEffect, useState } from 'react';
import { keptCalls } from '../frame/caches.ts';
import { useAnswer } from '../kit/useAnswer.ts';
import { useLoad } from '../kit/useLoad.ts';

/** How each price on the screen is asked for again. */
const shown = new Set<() => Promise<unknown>>();

function useShown(ask: () => Promise<unknown>) {
  useEffect(() => {
    shown.add(ask);
    return () => void shown.delete(ask);
  }, [ask]);
}

/** The service no longer sells at the price that was confirmed. */
export function askPricesAgain(): Promise<unknown> {
  keptCalls.clear();
  return Promise.all([...shown].map((ask) => ask()));
}

/** `useLoad` for what holds the prices of a sale. */
export function usePrices<T>(...question: Parameters<typeof useLoad<T>>) {
  const prices = useLoad(...question);
  useShown(prices.reload);
  return prices;
}

const TYPING_PAUSE_MS = 350;

/** `useAnswer` for the price of what is being typed or chosen. */
export function useQuote<T>(question: string, ask: () => Promise<T>) {
  const [round, setRound] = useState(0);
  useShown(useCallback(async () => setRound((before) => before + 1), []));
  return useAnswer(question && `${question} ${round}`, ask, TYPING_PAUSE_MS);
}
