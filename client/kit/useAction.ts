import { useCallback, useRef, useState } from 'react';
import { failedWith } from '../frame/api.ts';
import { messageOf } from './loads.ts';

const isTooLate = (failure: unknown) => failedWith(failure, 'CHANGED', 'NO_CHANGE', 'NOT_PENDING');

const AT_REST = { err: '', ok: '', busy: false, late: false };

/** Runs what a button does and keeps its outcome. A second tap while it runs does nothing. */
export function useAction() {
  const [state, setState] = useState(AT_REST);
  const running = useRef(false);

  /** A text that the operation returns is shown as its success. What needs no waiting never looks busy. */
  const run = useCallback(async (operation: () => unknown) => {
    if (running.current) return;
    running.current = true;
    try {
      const result = operation();
      if (result instanceof Promise) setState({ ...AT_REST, busy: true });
      const told = await result;
      setState({ ...AT_REST, ok: typeof told === 'string' ? told : '' });
    } catch (failure) {
      setState({ ...AT_REST, err: messageOf(failure), late: isTooLate(failure) });
    } finally {
      running.current = false;
    }
  }, []);

  /** `late`: somebody else has decided it, and another try would end the same. */
  return { ...state, run };
}
