import type { ApiAnswer } from '../../contract/answer.ts';
import { callApiEnvelope, failedWith } from '../frame/api.ts';
import { CalledOff } from '../kit/loads.ts';
import { isSure } from './Doubts.tsx';

/**
 * Where the service doubts that something is meant, the person reads why, and a yes sends it again with the words that he
 * has read.
 */
export async function callSurely(
  module: string,
  action: string,
  params: Record<string, unknown> = {},
): Promise<ApiAnswer> {
  try {
    return await callApiEnvelope(module, action, params);
  } catch (failure) {
    if (!failedWith(failure, 'DOUBT')) throw failure;
    const { message: sure } = failure;
    if (await isSure(sure)) return callSurely(module, action, { ...params, sure });
    throw new CalledOff();
  }
}
