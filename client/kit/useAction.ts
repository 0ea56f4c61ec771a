import { useCallback, useRef, useState } from 'react';
import { messageOf } from './loads.ts';

/** Runs what a button does and keeps its outcome. A second tap while it runs does nothing. */
export function useAction() {
  const [state, setState] = useState({ err: '', ok: '', busy: false });
  const running = useRef(false);

  /** A text that the operation returns is shown as its success. What needs no waiting never looks busy. */
  const run = useCallback(async (operation: () => unknown) => {
    if (running.current) return;
    running.current = true;
    try {
      const result = operation();
      if (result instanceof Promise) setState({ err: '', ok: '', busy: true });
      const told = await result;
      setState({ err: '', ok: typeof told === 'string' ? told : '', busy: false });
    } catch (failure) {
      setState({ err: messageOf(failure), ok: '', busy: false });
    } finally {
      running.current = false;
    }
  }, []);

  return { ...state, run };
}
