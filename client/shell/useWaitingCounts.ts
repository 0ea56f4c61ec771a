import { useEffect, useState } from 'react';
import type { WaitingCounts } from '../../contract/console.ts';
import { usePermission } from '../frame/session.tsx';
import { everyWhileVisible } from '../inbox/whileVisible.ts';
import { callAdmin } from './callAdmin.ts';

const ASK_EVERY = 90_000;

const RECOUNT = 'kavro:recount';

/** For a page on which something has just stopped waiting. */
export const recountWaiting = () => window.dispatchEvent(new Event(RECOUNT));

/** What waits for the administration, kept up to date. A failed call leaves the last counts. */
export function useWaitingCounts(): WaitingCounts {
  const [counts, setCounts] = useState<WaitingCounts>({});
  // The service writes every refusal into its log, so who may not see the counts doesn't ask.
  const allowed = usePermission()('overview');
  useEffect(() => {
    if (!allowed) return;
    let gone = false;
    const ask = async () => {
      try {
        const asked = { only: 'waiting', _quiet: true };
        const { waiting } = await callAdmin<{ waiting?: WaitingCounts }>('dashboard', asked);
        if (!gone) setCounts(waiting ?? {});
      } catch {}
    };
    if (!document.hidden) void ask();
    const stop = everyWhileVisible(ASK_EVERY, ask);
    window.addEventListener(RECOUNT, ask);
    return () => {
      gone = true;
      window.removeEventListener(RECOUNT, ask);
      stop();
    };
  }, [allowed]);
  return counts;
}
