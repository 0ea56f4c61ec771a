import type { ApiAnswer } from '../../contract/answer.ts';
import { callSurely } from './callSurely.ts';

type Params = Record<string, unknown>;

/** How every screen of the administration asks the service. */
export const callAdminEnvelope = (action: string, params?: Params): Promise<ApiAnswer> =>
  callSurely('admin', action, params);

export const callAdmin = async <Results = unknown>(action: string, params?: Params): Promise<Results> =>
  (await callAdminEnvelope(action, params)).results as Results;

/** Does something, and gives what the service says to it. */
export const told = async (action: string, params: object = {}): Promise<string> =>
  (await callAdminEnvelope(action, { ...params, _quiet: true })).message;
