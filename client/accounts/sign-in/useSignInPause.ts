import { useState } from 'react';
import { useNowClock } from '../../kit/clock.ts';

const FAILURES_ALLOWED = 5;
const PAUSE = 60_000;

/** After five failures in a row nobody can try again for a minute. */
export function useSignInPause() {
  const [failures, setFailures] = useState(0);
  const [until, setUntil] = useState(0);
  const now = useNowClock(until > 0);
  if (until > 0 && now >= until) setUntil(0);

  return {
    /** What is left of it, in milliseconds. */
    left: Math.max(0, until - now),
    isOn: () => Date.now() < until,
    /** Gives how many more failures there may be. */
    countFailure(): number {
      const allowed = FAILURES_ALLOWED - failures - 1;
      setFailures(allowed > 0 ? failures + 1 : 0);
      if (allowed === 0) setUntil(Date.now() + PAUSE);
      return allowed;
    },
    forgetFailures: () => setFailures(0),
  };
}
