// The payment that the screen follows. It is kept on the device, because the member leaves the app to pay.

import { money } from '../../../contract/money.ts';
import { gateway_name, type OpenTopUp, type TopUpState } from '../../../contract/top-ups.ts';
import { callApi } from '../../frame/api.ts';
import { ownStore, parsed, tabStorage } from '../../frame/storage.ts';
import { toldOnScreen } from '../../inbox/notifications.ts';

export type Watch = {
  orderId: string;
  gateway: string;
  amount: string;
  paid?: boolean;
  /** Not begun here and now: its payment page or QR code may be gone. */
  found?: boolean;
  t: number;
};

const KEPT = 'kv_pay_watch';
const HIDDEN = 'kv_watch_hidden';

export function keptWatch(): Watch | null {
  const watch = parsed(ownStore.get(KEPT)) as Watch | null;
  return watch?.orderId && Date.now() - watch.t < 1_800_000 ? { ...watch, found: true } : null;
}

export function keepWatch(order: Omit<Watch, 't'>): Watch {
  const watch = { ...order, t: Date.now() };
  ownStore.set(KEPT, JSON.stringify(watch));
  return watch;
}

/**
 * Waits until somebody sees the page: a phone may throw the hidden app away, which must then tell the end anew. Another
 * tab may have begun a newer payment.
 */
export function forgetWatch({ orderId }: Pick<Watch, 'orderId'>) {
  if (document.hidden)
    document.addEventListener('visibilitychange', () => forgetWatch({ orderId }), { once: true });
  else if (keptWatch()?.orderId === orderId) ownStore.remove(KEPT);
}

const hidden = () => tabStorage.get(HIDDEN)?.split(',') ?? [];

export function hideWatch(watch: Watch) {
  tabStorage.set(HIDDEN, [...hidden(), watch.orderId].join());
  forgetWatch(watch);
}

export const watchOf = ({ orderid, reference, gateway, amount }: OpenTopUp) => ({
  orderId: orderid || reference,
  gateway: gateway_name(gateway),
  amount,
  found: true,
});

/** An order so young that the member is probably still paying it. He may have hidden it by either of its ids. */
export const worthWatching = (open: OpenTopUp[]) =>
  open.find(
    ({ age_sec, orderid, reference }) =>
      age_sec < 600 && !hidden().some((id) => id === orderid || id === reference),
  );

export const SLOW_AFTER = 900_000;

/** The time until the next check, by how long the watch has run. */
export const pauseAfter = (elapsed: number) =>
  elapsed >= SLOW_AFTER ? null : elapsed < 120_000 ? 3000 : 8000;

export type OrderStatus = {
  state: TopUpState;
  amount?: string;
  /** What the gateway kept of the payment. */
  fee?: string;
  balance?: string;
  message?: string;
};

export async function askOrder(order_id: string) {
  const status = await callApi<OrderStatus>('addmoney', 'order_status', { order_id });
  // Whoever asks shows it.
  if (status.state === 'success') toldOnScreen('Money added to wallet', `₹${money(status.amount)} added`);
  return status;
}
