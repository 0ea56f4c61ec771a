/*
 * Loads the KYC standing as soon as the hook is used and keeps the latest answer. A first failure
 * that says WAIT is asked again on a short timer, and a KYC still being approved is asked again on
 * a slow one. Both timers and the caller share `check`, so an approval reaches `onApproved`
 * whichever of them sees it.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { type AtmKyc, BEING_APPROVED } from '../../../contract/banking.ts';
import { callApi, failedWith } from '../../frame/api.ts';
import { messageOf } from '../../kit/loads.ts';

const NEW_OUTLET = { tries: 8, everyMs: 8_000 };
const APPROVAL_EVERY_MS = 60_000;

/** How the shop's KYC stands at Pay2New. `problem` is why the first answer could not be had. */
export function useKyc(onApproved: () => void) {
  const [kyc, setKyc] = useState<AtmKyc>();
  const [first, setFirst] = useState({ justCreated: false, problem: '' });
  // Holding the newest callback in a ref lets `check` keep one identity, so a new `onApproved`
  // does not restart the timers below.
  const approved = useRef(onApproved);
  approved.current = onApproved;

  const check = useCallback(async () => {
    const answer = await callApi<AtmKyc>('upiatm', 'kyc_status', { _quiet: true });
    setKyc(answer);
    if (answer.approved) approved.current();
    return answer;
  }, []);

  // An outlet that was made a moment ago is not known to the KYC yet.
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    let left = false;
    const ask = (tries: number): unknown =>
      check().catch((failure) => {
        if (left) return;
        // `tries` runs from 8 down to 0: nine asks with eight waits between them, then the failure
        // becomes `problem`.
        const justCreated = failedWith(failure, 'WAIT') && tries > 0;
        setFirst({ justCreated, problem: justCreated ? '' : messageOf(failure) });
        if (justCreated) timer = setTimeout(ask, NEW_OUTLET.everyMs, tries - 1);
      });
    ask(NEW_OUTLET.tries);
    return () => {
      left = true;
      clearTimeout(timer);
    };
  }, [check]);

  const beingApproved = kyc?.status === BEING_APPROVED;
  useEffect(() => {
    if (!beingApproved) return;
    const timer = setInterval(() => check().catch(() => {}), APPROVAL_EVERY_MS);
    return () => clearInterval(timer);
  }, [beingApproved, check]);

  return { kyc, beingApproved, check, ...first };
}
