import { useEffect, useRef, useState } from 'react';
import type { IntentStatus } from '../../../contract/recharge.ts';
import { callApi, failedWith } from '../../frame/api.ts';
import { anyOf, CLASS } from '../../frame/classes.ts';
import { useAskAgain } from '../../paying/useAskAgain.ts';
import type { OrderStatus, Recharged } from '../answers.ts';
import type { Kind } from '../kinds.ts';
import { forgetIntent, INTENT_STARTED, type StoredIntent, storedIntent } from './intent.ts';

const EVERY_MS = 3_000;

/** Whose place a result must not take: a dialog, and how a payment stands. */
const NEXT_SALE = anyOf(CLASS.modal, CLASS.keptWhileLocked);

export const isWaiting = (status: IntentStatus | undefined) =>
  !status || status.state === 'awaiting' || status.state === 'running';

export type OnRecharged = (result: Recharged, kind: Kind | undefined) => void;

async function resultOf(
  order: NonNullable<IntentStatus['recharge']>,
  intent: StoredIntent,
): Promise<Recharged> {
  const { state, message, order_id } = order;
  const withCodes = intent.kind === 'GOOGLEPLAY' && state === 'success';
  const full = withCodes
    ? await callApi<OrderStatus>('recharge', 'status', { order_id, _quiet: true })
    : null;
  const operator = intent.operator || order.operator;
  // Until then the order's reference is only a filler.
  const ref_id = state === 'success' ? order.ref_id : '';
  return {
    state,
    message,
    returned: state === 'failed',
    order: { ...order, operator, ref_id, codes: full?.codes },
  };
}

/** `result` waits for its turn to be shown. */
type Known = { intent?: StoredIntent; status?: IntentStatus; result?: Recharged };

/** Follows the stored intent until it ends. One that ends in a recharge is handed over and forgotten. */
export function useIntent(onRecharged: OnRecharged) {
  const [{ intent, status, result }, setKnown] = useState<Known>(() => ({ intent: storedIntent() }));
  const now = useRef({ intent, onRecharged });
  now.current = { intent, onRecharged };

  /** The next customer's, who is at his checkout, perhaps in another tab. */
  const anotherIsStored = () => (storedIntent() ?? intent)?.id !== intent?.id;
  function dismiss() {
    if (!anotherIsStored()) forgetIntent();
    setKnown({});
  }
  function handOver(result: Recharged) {
    dismiss();
    now.current.onRecharged(result, intent?.kind);
  }
  async function ask() {
    if (!intent) return;
    const stillWanted = () => now.current.intent === intent;
    try {
      const status = await callApi<IntentStatus>('recharge', 'pay_status', { intent_id: intent.id });
      const result = status.state === 'done' && status.recharge && (await resultOf(status.recharge, intent));
      if (!stillWanted()) return;
      if (!result) return setKnown({ intent, status });
      // While the next customer pays, or is told why he could not, the banner leads to the result.
      if (document.querySelector(NEXT_SALE) || anotherIsStored()) return setKnown({ intent, status, result });
      handOver(result);
    } catch (failure) {
      // It is that of somebody who used this phone before.
      if (failedWith(failure, 'NOT_FOUND') && stillWanted()) dismiss();
    }
  }

  useEffect(() => {
    const read = () => setKnown({ intent: storedIntent() });
    window.addEventListener(INTENT_STARTED, read);
    return () => {
      window.removeEventListener(INTENT_STARTED, read);
      // An answer that finds the page gone leaves the intent for the next visit.
      now.current.intent = undefined;
    };
  }, []);

  const round = intent && (isWaiting(status) || result) ? intent : null;
  const { asking, askNow } = useAskAgain(round, ask, () => EVERY_MS);
  return { intent, status, asking, askNow, dismiss: () => (result ? handOver(result) : dismiss()) };
}
