import { useCallback, useEffect, useState } from 'react';
import { useAuth } from '../frame/session.tsx';
import { localStore } from '../frame/storage.ts';

// Whether a tab finds operator and plans by itself. Kept on the device for each person who uses it.

export type RechargeMode = 'auto' | 'classic';

const CHANGED = 'kv-recharge-mode';

const keyOf = (kind: 'mobile' | 'dth', username: string) => `kv_mode2_${kind}_${username}`;

const read = (key: string): RechargeMode => (localStore.get(key) === 'classic' ? 'classic' : 'auto');

export function useRechargeMode(kind: 'mobile' | 'dth'): [RechargeMode, (mode: RechargeMode) => void] {
  const { user } = useAuth();
  const key = keyOf(kind, user?.username ?? '');
  const [known, setKnown] = useState(() => ({ key, mode: read(key) }));
  if (known.key !== key) setKnown({ key, mode: read(key) });

  useEffect(() => {
    const refresh = () => setKnown({ key, mode: read(key) });
    window.addEventListener(CHANGED, refresh);
    return () => window.removeEventListener(CHANGED, refresh);
  }, [key]);

  const choose = useCallback(
    (mode: RechargeMode) => {
      const kept = localStore.set(key, mode);
      window.dispatchEvent(new Event(CHANGED));
      // Without storage the choice holds at least for this screen.
      if (!kept) setKnown({ key, mode });
    },
    [key],
  );
  return [known.mode, choose];
}
