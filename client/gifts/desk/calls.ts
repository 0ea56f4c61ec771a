import { callApiEnvelope } from '../../frame/api.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** Does something, and gives what the service says to it. */
export const told = async (action: string, params: Record<string, unknown> = {}) =>
  (await callApiEnvelope('admin', action, { ...params, _quiet: true })).message;

/** Loads what a page shows. The parameters stay the same for as long as it stands. */
export const useDesk = <State>(action: string, params: Record<string, string> = {}) =>
  useLoad(() => callAdmin<State>(action, { ...params, _quiet: true }));
