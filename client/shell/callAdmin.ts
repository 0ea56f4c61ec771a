import type { ApiAnswer } from '../../contract/answer.ts';
import { callApiEnvelope, failedWith } from '../frame/api.ts';
import { CalledOff } from '../kit/loads.ts';
import { isSure } from './Doubts.tsx';

type Params = Record<string, unknown>;

/**
 * How every screen of the administration asks the service. Where that doubts that something is meant, the person reads
 * why, and a yes sends it again with the words that he has read.
 */
export async function callAdminEnvelope(action: string, params: Params = {}): Promise<ApiAnswer> {
  try {
    return await callApiEnvelope('admin', action, params);
  } catch (failure) {
    if (!failedWith(failure, 'DOUBT')) throw failure;
    const { message: sure } = failure;
    if (await isSure(sure)) return callAdminEnvelope(action, { ...params, sure });
    throw new CalledOff();
  }
}

export const callAdmin = async <Results = unknown>(action: string, params?: Params): Promise<Results> =>
  (await callAdminEnvelope(action, params)).results as Results;

/** Does something, and gives what the service says to it. */
export const told = async (action: string, params: object = {}): Promise<string> =>
  (await callAdminEnvelope(action, { ...params, _quiet: true })).message;
