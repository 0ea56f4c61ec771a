import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** Loads what a page shows. The parameters stay the same for as long as it stands. */
export const useDesk = <State>(action: string, params: Record<string, string> = {}) =>
  useLoad(() => callAdmin<State>(action, { ...params, _quiet: true }));
