import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { PromoApplied } from '../../contract/promo.ts';
import { callApi } from '../frame/api.ts';
import { messageOf } from '../kit/loads.ts';

export interface PromoOrder {
  service: string;
  amount: number;
  method?: string;
  operator?: string;
  number?: string;
}

export type Promo = ReturnType<typeof usePromo>;

const PAUSE = 500;

/** The code that is applied to an order, checked again when the order changes. Leaving clears nothing: a pending order may still earn it. */
export function usePromo({ service, amount, method = '', operator = '', number = '' }: PromoOrder) {
  const order = { service, amount, method, operator, number };
  const described = JSON.stringify(order);
  const [claim, setClaim] = useState<PromoApplied & { described: string }>();
  const [error, setError] = useState('');
  const [busy, setBusy] = useState(false);
  const newest = useRef(0);

  /** Tells whether the code is applied now. */
  async function apply(code: string): Promise<boolean> {
    const mine = ++newest.current;
    setBusy(true);
    setError('');
    const answer = await callApi<PromoApplied>('promo', 'check', { code, ...order, _quiet: true }).catch(
      messageOf,
    );
    if (mine !== newest.current) return false;
    const refused = typeof answer === 'string';
    setBusy(false);
    setClaim(refused ? undefined : { ...answer, described });
    if (refused) setError(answer);
    return !refused;
  }

  function remove() {
    newest.current++;
    setClaim(undefined);
    setError('');
    setBusy(false);
    callApi('promo', 'clear', { service, _quiet: true }).catch(() => {});
  }

  const stale = claim !== undefined && claim.described !== described;
  const checkAgain = useEffectEvent(() => claim && apply(claim.code));
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the order begins the pause anew
  useEffect(() => {
    if (!stale || !(amount > 0)) return;
    const timer = setTimeout(checkAgain, PAUSE);
    return () => clearTimeout(timer);
  }, [stale, described]);

  return { service, amount, claim, stale, error, busy, apply, remove, forgetError: () => setError('') };
}
