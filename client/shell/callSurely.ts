import { failedWith } from '../frame/api.ts';
import { CalledOff } from '../kit/loads.ts';
import { callAdmin } from './callAdmin.ts';
import { isSure } from './Doubts.tsx';

/** Pays somebody by hand. Where the service finds the same payment made before, the person reads it and decides. */
export async function callSurely<Results>(action: string, params: Record<string, unknown>): Promise<Results> {
  try {
    return await callAdmin<Results>(action, { ...params, asks: 1 });
  } catch (failure) {
    if (!failedWith(failure, 'DOUBT')) throw failure;
    const { message: sure } = failure;
    if (await isSure(sure)) return callSurely(action, { ...params, sure });
    throw new CalledOff();
  }
}
