import { useRef } from 'react';
import type { ApiAnswer } from '../../contract/answer.ts';
import { failedWith } from '../frame/api.ts';
import { type Paid, sendPurchase } from './purchase.ts';
import { useAskAgain } from './useAskAgain.ts';

/** Asks for the order of a payment that was made so long ago: answered as the payment, or with `NOT_FOUND`. */
export type LookUp = (seconds_ago: number) => Promise<ApiAnswer>;

/** A payment whose answer never came, with the milliseconds since it was sent and since it was given up. */
export type Lost = { sincePaid: () => number; sinceLost: () => number; lookUp: LookUp };

const EVERY_MS = 4_000;
/** The question may travel so much longer than the payment did. After more, it has looked for later orders alone. */
const TRAVEL_MS = 10_000;
/** A payment that is still on its way to the service has become an order by then. */
const SURE_MS = 30_000;

/** One clock stands still while a phone sleeps, and the other may be set back when it finds its network again. */
export function stopwatch(): () => number {
  const [at, ticks] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - at, performance.now() - ticks);
}

async function find<Order>(lost: Lost): Promise<Paid<Order> | 'unknown' | 'none'> {
  const isSure = lost.sinceLost() > SURE_MS;
  const sinceAsked = stopwatch();
  const ago = Math.ceil((lost.sincePaid() + TRAVEL_MS) / 1000);
  try {
    return await sendPurchase<Order>(() => lost.lookUp(ago), { confirmed_debit: 0 });
  } catch (failure) {
    if (!failedWith(failure, 'NOT_FOUND')) throw failure;
    return isSure && sinceAsked() < TRAVEL_MS ? 'none' : 'unknown';
  }
}

/** Looks for its order until that is found, or there surely is none. */
export function useLost<Order>(lost: Lost | undefined, onEnd: (end: Paid<Order> | 'none') => void) {
  const newest = useRef({ lost, onEnd });
  newest.current = { lost, onEnd };
  async function ask() {
    if (!lost) return;
    const end = await find<Order>(lost);
    // The person may have gone on meanwhile.
    if (end !== 'unknown' && newest.current.lost === lost) newest.current.onEnd(end);
  }
  useAskAgain(lost ?? null, ask, () => EVERY_MS);
}
