import type { ApiAnswer, ClientErrorCode } from '../../contract/answer.ts';
import { ApiError, callApiEnvelope, failedWith, unanswered } from '../frame/api.ts';
import { randomHex } from '../kit/randomHex.ts';
import type { Rupees } from './price.ts';

// The ways in which a purchase can end, told apart by where its money is.

export type PaidState = 'success' | 'pending' | 'failed';

/** The service made an order. */
export interface Paid<Order = unknown> {
  state: PaidState;
  /** The answer's results. Of a refusal the service may tell only a part, such as the order's id. */
  order: Order;
  /** The service's words. */
  message: string;
  /** It failed, and what it had cost is back in the wallet. */
  returned?: boolean;
  /** Refused, yet undecided: the money is taken, so the same purchase must not be offered again. */
  held?: boolean;
}

/** Why the form still stands. */
export interface Problem {
  /** Never taken, back in the wallet, or nobody knows. */
  money: 'untouched' | 'returned' | 'unknown';
  message: string;
  code?: ClientErrorCode;
  /** No answer came, and then it turned out that no order had been made. */
  neverMade?: boolean;
}

/** What the person has agreed to, and the proof that it was himself where one is asked for. */
export type Confirmed = {
  /** What the screen said would leave the wallet. The service takes no more. */
  confirmed_debit: Rupees;
  t_pin?: string;
  pay_token?: string;
};

/** Puts one purchase to the service. */
export type Send = (confirmed: Confirmed) => Promise<ApiAnswer>;

/** The service takes each confirmation once. Of an `attempt` it tells what became of the first. */
export const buying =
  (module: string, action: string, fields: Record<string, unknown> = {}): Send =>
  (confirmed) => {
    const once = !fields.attempt && { confirmation: randomHex(16) };
    return callApiEnvelope(module, action, { ...fields, ...confirmed, ...once });
  };

/** For whoever got no answer and tries again: the refusal of the same order within minutes does not say what became of it. */
export const explainRepeat =
  (words: string) =>
  (failure: unknown): never => {
    if (!failedWith(failure, 'DUPLICATE')) throw failure;
    throw new ApiError(`${failure.message} ${words}`, failure.code, failure.http);
  };

type Told = { state?: unknown; status?: unknown; refunded?: unknown } | null | undefined;

const STATES: readonly PaidState[] = ['success', 'pending', 'failed'];

/** Gift cards call it `status`. A `state` that is unknown here is undecided, never a success. */
function stateOf(order: Told): PaidState | undefined {
  const word = String(order?.state ?? order?.status).toLowerCase();
  // A search for a PAN that found none.
  if (order?.refunded === true || word === 'rejected') return 'failed';
  return STATES.find((state) => state === word) ?? (order?.state ? 'pending' : undefined);
}

function paid<Order>(state: PaidState, order: unknown, message: string): Paid<Order> {
  const made = { state, order: order as Order, message };
  return state === 'failed' ? { ...made, returned: (order as Told)?.refunded !== false } : made;
}

/** An order as its history tells it. */
export const paidAs = <Order>(status: string, order: unknown, message: string): Paid<Order> =>
  paid(stateOf({ status }) ?? 'pending', order, message);

/**
 * Sends a purchase, once. Gives the order, or "unknown" when nobody can say whether one was made. Only a refusal before
 * any debit is thrown: a wrong PIN, a short wallet, a field that is not right.
 */
export async function sendPurchase<Order>(
  send: Send,
  confirmed: Confirmed,
): Promise<Paid<Order> | 'unknown'> {
  try {
    const { status, results, message } = await send(confirmed);
    // What stands between the app and the service can answer in JSON too.
    if (status !== true) return 'unknown';
    return paid(stateOf(results as Told) ?? 'success', results, message);
  } catch (failure) {
    if (!(failure instanceof ApiError)) throw failure;
    const state = stateOf(failure.data as Told);
    if (state === 'failed') return paid(state, failure.data, failure.message);
    if (state === 'pending') return { ...paid<Order>(state, failure.data, failure.message), held: true };
    if (unanswered(failure)) return 'unknown';
    throw failure;
  }
}
