import { useCallback, useEffect, useRef, useState } from 'react';

const stepNow = () => Number(history.state?.step ?? 0);
/** The router numbers its own entries, and ours keep the number of the page that they are on. */
const pageNow = () => `${history.state?.idx} ${location.hash}`;

/**
 * The steps of a long form, each an entry of the browser's history: Back leads through them however fast it is pressed.
 * They share one address, and the router hears nothing of them. `onMove` runs at every change of the step.
 */
export function useHistorySteps(onMove: () => void) {
  const [step, setStep] = useState(0);
  const moved = useRef(onMove);
  moved.current = onMove;
  const show = useCallback((next: number) => {
    setStep(next);
    moved.current();
  }, []);

  useEffect(() => {
    // Left by a form that is gone: the page was loaded anew, or somebody comes back to it from another.
    if (stepNow() > 0) history.go(-stepNow());
    const page = pageNow();
    const follow = (event: PopStateEvent) => {
      if (pageNow() !== page) return;
      event.stopImmediatePropagation();
      show(stepNow());
    };
    addEventListener('popstate', follow, { capture: true });
    return () => removeEventListener('popstate', follow, { capture: true });
  }, [show]);

  function goTo(next: number) {
    // Going by 0 would load the page anew.
    if (next === step) return;
    if (next < step) return history.go(next - step);
    history.pushState({ ...history.state, step: next }, '');
    show(next);
  }
  return [step, goTo] as const;
}
