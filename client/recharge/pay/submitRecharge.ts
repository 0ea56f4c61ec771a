/*
 * Sends the order with the credentials and sorts failures into results, clearer errors and errors
 * passed on unchanged.
 */
import { ApiError, callApi } from '../../frame/api.ts';
import type { Credentials } from '../../paying/PinDialog.tsx';
import type { RechargeResult } from '../answers.ts';

export type RechargeOrder = { number: string; operator: string; amount: string };

const UNKNOWN =
  'No answer came, so the recharge may have gone through. Your notifications will tell: look there before you try again.';
const REPEATED = 'This number had a recharge a few minutes ago. Your notifications say how it ended.';

/** Sells a recharge. One that the operator refused is a result too: it was made, and its money is back. */
export async function submitRecharge(
  order: RechargeOrder,
  credentials: Credentials,
): Promise<RechargeResult> {
  try {
    return await callApi<RechargeResult>('recharge', 'submit', { ...order, ...credentials });
  } catch (failure) {
    // Anything else is no answer of the API and goes on untouched.
    if (!(failure instanceof ApiError)) throw failure;
    const made = failure.data as RechargeResult | null | undefined;
    // Must come before the code checks: a recharge that was made and failed is returned, with the
    // error's message as its own.
    if (made?.state === 'failed') return { ...made, message: failure.message };
    const { message, code, http } = failure;
    // In both cases the outcome is unknown, so the text warns against simply trying again.
    if (code === 'NETWORK' || code === 'BAD_RESPONSE') throw new ApiError(UNKNOWN, code, http);
    if (code === 'DUPLICATE') throw new ApiError(`${message} ${REPEATED}`, code, http);
    throw failure;
  }
}
