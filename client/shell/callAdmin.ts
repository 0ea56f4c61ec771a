import { callApi, callApiEnvelope } from '../frame/api.ts';

type Params = Record<string, unknown>;

/** How every screen of the administration asks the service. */
export const callAdmin = <Results = unknown>(action: string, params: Params = {}) =>
  callApi<Results>('admin', action, params);

export const callAdminEnvelope = (action: string, params: Params = {}) =>
  callApiEnvelope('admin', action, params);

/** Does something, and gives what the service says to it. */
export const told = async (action: string, params: object = {}): Promise<string> =>
  (await callAdminEnvelope(action, { ...params, _quiet: true })).message;
