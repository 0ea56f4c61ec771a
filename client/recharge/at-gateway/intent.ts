import type { CheckoutOrder } from '../../../contract/top-ups.ts';
import { callApi, failedWith } from '../../frame/api.ts';
import { payAtCheckout } from '../../frame/checkout-web.ts';
import { hideGoOverlay, showGoOverlay } from '../../frame/overlays.ts';
import { ownStore, parsed } from '../../frame/storage.ts';
import { AWAITED_RECHARGE } from '../../frame/updates.ts';
import type { Operator } from '../answers.ts';
import type { Kind } from '../kinds.ts';

/** What the phone remembers of a recharge whose payment is under way. `operator` is the name as people know it. */
export type StoredIntent = Record<'id' | 'number' | 'operator' | 'gateway' | 'pay', string> & {
  t: number;
  kind?: Kind;
};

/** Another payment is stored, and the banner has to show it. */
export const INTENT_STARTED = 'kv-intent-start';

const showBanner = () => window.dispatchEvent(new Event(INTENT_STARTED));

const KEPT_MS = 3 * 3_600_000;

export const forgetIntent = () => ownStore.remove(AWAITED_RECHARGE);

export function storedIntent(): StoredIntent | undefined {
  const intent = parsed(ownStore.get(AWAITED_RECHARGE)) as StoredIntent | null;
  if (intent?.id && Date.now() - intent.t <= KEPT_MS) return intent;
  // While it lies there the app takes no update.
  forgetIntent();
}

export type Sale = { kind: Kind; operator: Operator; number: string; amount: string };

type Started = { intent_id: string; pay: string; gateway: string; checkout: CheckoutOrder };

function remember(
  { intent_id: id, pay, gateway }: Omit<Started, 'checkout'>,
  { kind, operator, number }: Sale,
) {
  const intent = { id, number, operator: operator.operator_name, gateway, pay, t: Date.now(), kind };
  ownStore.set(AWAITED_RECHARGE, JSON.stringify(intent satisfies StoredIntent));
}

/** Ends when the checkout is closed. The banner takes over from there. */
export async function startGatewayPayment(sale: Sale, gateway: string): Promise<void> {
  showGoOverlay('Opening the payment page', 'Do not close the app until the payment is done');
  const { number, operator, amount } = sale;
  const asked = { number, operator: operator.operator_id, amount, gateway };
  try {
    const started = await callApi<Started>('recharge', 'pay_create', asked);
    remember(started, sale);
    // Also when no checkout came: the number waits now, and only the banner can cancel that.
    await openCheckout(started.checkout).finally(showBanner);
  } catch (failure) {
    hideGoOverlay();
    const waiting = failedWith(failure, 'DUPLICATE') && (failure.data as Started | null);
    if (!waiting) throw failure;
    // Its banner was hidden, or is on another phone: only there it can be finished or cancelled.
    remember(waiting, sale);
    showBanner();
  }
}

/** Also leads back to a payment whose checkout was closed: an order can be paid only once. */
export async function openCheckout(checkout: CheckoutOrder): Promise<void> {
  const proof = await payAtCheckout(checkout, {
    notLoaded: 'Could not load Razorpay. Check your internet and try again.',
  });
  // The service also learns of the payment from the webhook, the banner's questions and its job.
  if (proof !== 'cancelled') await callApi('addmoney', 'razorpay_verify', { ...proof }).catch(() => {});
}
