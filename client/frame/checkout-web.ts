import type { CheckoutOrder } from '../../contract/top-ups.ts';
import { type CheckoutResult, nativeCheckout } from './checkout.ts';
import { hideGoOverlay } from './overlays.ts';
import { whilePaying } from './paying.ts';
import { clientSettings } from './settings.ts';

type Proof = Record<`razorpay_${keyof CheckoutResult}`, string>;

const gateway = globalThis as { Razorpay?: new (options: object) => { open(): void } };

const LONGEST_LOAD = 30_000;

/** Adds the gateway's script to the page, unless it is there. False when it did not come; the next call tries again. */
async function loadCheckoutScript(): Promise<boolean> {
  if (gateway.Razorpay) return true;
  const script = Object.assign(document.createElement('script'), { src: clientSettings().checkout_script });
  await new Promise((ended) => {
    script.onload = script.onerror = ended;
    setTimeout(ended, LONGEST_LOAD);
    document.head.append(script);
  });
  if (!gateway.Razorpay) script.remove();
  return gateway.Razorpay !== undefined;
}

type Options = {
  /** The error's words when the script does not come. */
  notLoaded: string;
  description?: string;
  /** The checkout's window stands on the page. */
  onOpen?: () => void;
};

/** Ends when the person has paid or closed the checkout; after a failed attempt it stays open for another. */
export const webCheckout = (order: CheckoutOrder, { notLoaded, description, onOpen }: Options) =>
  whilePaying(async (): Promise<CheckoutResult | 'cancelled'> => {
    const Checkout = (await loadCheckoutScript()) && gateway.Razorpay;
    hideGoOverlay();
    if (!Checkout) throw new Error(notLoaded);
    const { key_id: key, order_id, amount_paise: amount, currency, name, prefill } = order;
    return new Promise((end) => {
      const handler = (proof: Proof) =>
        end({
          payment_id: proof.razorpay_payment_id,
          order_id: proof.razorpay_order_id,
          signature: proof.razorpay_signature,
        });
      const modal = { ondismiss: () => end('cancelled') };
      new Checkout({ key, order_id, amount, currency, name, description, prefill, handler, modal }).open();
      onOpen?.();
    });
  });

/** The phone app's own checkout where there is one, else the web's. */
export async function payAtCheckout(
  order: CheckoutOrder,
  options: Options,
): Promise<CheckoutResult | 'cancelled'> {
  try {
    const result = await nativeCheckout(order);
    return result === 'unavailable' ? await webCheckout(order, options) : result;
  } finally {
    hideGoOverlay();
  }
}
