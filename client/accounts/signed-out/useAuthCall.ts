import { useRef, useState } from 'react';
import { authProblem, type Problem } from './auth-problem.ts';

/** The calls of a signed-out screen: one at a time, and a failure becomes the card that explains it. */
export function useAuthCall() {
  const [busy, setBusy] = useState(false);
  const [problem, setProblem] = useState<Problem | null>(null);
  const running = useRef(false);

  async function run(
    work: () => Promise<unknown>,
    explain: (failure: unknown) => Problem | null = (failure) => authProblem(failure),
  ) {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    setProblem(null);
    try {
      await work();
    } catch (failure) {
      setProblem(explain(failure));
    } finally {
      running.current = false;
      setBusy(false);
    }
  }

  return { busy, problem, setProblem, run };
}
