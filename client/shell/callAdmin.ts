import { ApiError, callApi, failedWith } from '../frame/api.ts';
import { isSure } from './Doubts.tsx';

/**
 * How every screen of the administration asks the service. Where that doubts that something is meant, the person reads
 * why, and a yes sends it again with the words that he has read.
 */
export async function callAdmin<Results = unknown>(
  action: string,
  params: Record<string, unknown> = {},
): Promise<Results> {
  try {
    return await callApi<Results>('admin', action, params);
  } catch (failure) {
    if (!failedWith(failure, 'DOUBT')) throw failure;
    const { message: sure } = failure;
    if (await isSure(sure)) return callAdmin(action, { ...params, sure });
    throw new ApiError('Nothing was changed.');
  }
}
