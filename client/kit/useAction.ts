import { useCallback, useRef, useState } from 'react';
import { messageOf } from './loads.ts';

/** Runs what a button does and keeps its outcome. A second tap while it runs does nothing. */
export function useAction() {
  const [state, setState] = useState({ err: '', ok: '', busy: false });
  const running = useRef(false);

  /** A text that the operation returns is shown as its success. */
  const run = useCallback(async (operation: () => unknown) => {
    if (running.current) return;
    running.current = true;
    setState({ err: '', ok: '', busy: true });
    try {
      const told = await operation();
      setState({ err: '', ok: typeof told === 'string' ? told : '', busy: false });
    } catch (failure) {
      setState({ err: messageOf(failure), ok: '', busy: false });
    } finally {
      running.current = false;
    }
  }, []);

  return { ...state, run };
}
