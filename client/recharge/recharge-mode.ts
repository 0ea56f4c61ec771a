import { useCallback, useEffect, useReducer } from 'react';
import { useAuth } from '../frame/session.tsx';
import { localStore } from '../frame/storage.ts';

/** Auto asks for everything by itself; in Classic the member taps for offers and plans. */
export type RechargeMode = 'auto' | 'classic';

const CHANGED = 'kv-recharge-mode';

/** How this member likes the recharge page, one choice for each kind. It stays on the phone. */
export function useRechargeMode(kind: 'mobile' | 'dth') {
  const key = `kv_mode2_${kind}_${useAuth().user?.username ?? ''}`;
  const [, readAgain] = useReducer((times: number) => times + 1, 0);
  useEffect(() => {
    window.addEventListener(CHANGED, readAgain);
    return () => window.removeEventListener(CHANGED, readAgain);
  }, []);
  const set = useCallback(
    (mode: RechargeMode) => {
      localStore.set(key, mode);
      window.dispatchEvent(new Event(CHANGED));
    },
    [key],
  );
  const mode: RechargeMode = localStore.get(key) === 'classic' ? 'classic' : 'auto';
  return [mode, set] as const;
}
