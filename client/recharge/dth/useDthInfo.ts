/*
 * Holds two lookups about one DTH customer, info and heavy, which run side by side in one state.
 * Each start clears its own part, and the answer or the error fills it later. A counter per lookup
 * discards answers that a newer call or a reset has overtaken.
 */
import { useMemo, useRef, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { messageOf } from '../../kit/loads.ts';

/** Fields that the company leaves empty are missing. */
export type DthInfo = Partial<Record<string, string>>;
export type DthRefresh = { customer_name?: string; status?: string; desc?: string };

interface State {
  info: DthInfo | null;
  infoErr: string;
  infoBusy: boolean;
  heavy: DthRefresh | null;
  heavyErr: string;
  heavyBusy: boolean;
}

/**
 * Also a marker: asked compares by identity, so reset must put back this very object.
 */
const NOTHING: State = {
  info: null,
  infoErr: '',
  infoBusy: false,
  heavy: null,
  heavyErr: '',
  heavyBusy: false,
};

/** What a DTH company tells about a customer, and the fresh signal for his box. Only the newest answer counts. */
export function useDthInfo() {
  const [state, setState] = useState(NOTHING);
  const asked = useRef({ info: 0, heavy: 0 });

  // Built once, so effects can depend on these functions without running again on each render.
  const actions = useMemo(() => {
    const change = (part: Partial<State>) => setState((before) => ({ ...before, ...part }));

    async function ask(what: 'info' | 'heavy', action: string, number: string, operator: string) {
      asked.current[what] += 1;
      const mine = asked.current[what];
      change({ [what]: null, [`${what}Err`]: '', [`${what}Busy`]: true });
      const answer = await callApi('recharge', action, { number, operator }).then(
        (found) => ({ [what]: found ?? {} }),
        (failure) => ({ [`${what}Err`]: messageOf(failure) }),
      );
      if (asked.current[what] === mine) change({ ...answer, [`${what}Busy`]: false });
    }
    return {
      loadInfo: (number: string, operator: string) => ask('info', 'dth_info', number, operator),
      loadHeavy: (number: string, operator: string) => ask('heavy', 'dth_refresh', number, operator),
      reset() {
        // Raising the counters keeps answers still under way from filling the emptied state.
        asked.current.info += 1;
        asked.current.heavy += 1;
        setState(NOTHING);
      },
    };
  }, []);
  return { ...state, asked: state !== NOTHING, ...actions };
}
