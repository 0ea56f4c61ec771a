import { callApi } from '../frame/api.ts';

/** How every screen of the administration asks the service. */
export const callAdmin = <Results = unknown>(action: string, params: Record<string, unknown> = {}) =>
  callApi<Results>('admin', action, params);
