import type { CheckoutOrder } from '../../contract/top-ups.ts';
import { inNativeShell, nativePlugin } from './native.ts';
import { whilePaying } from './paying.ts';

/** Proves a payment; the service checks the signature. */
export interface CheckoutResult {
  payment_id: string;
  order_id: string;
  signature: string;
}

interface RzpNative {
  open(order: {
    key: string;
    order_id: string;
    amount: number;
    name: string;
    email: string;
    contact: string;
  }): Promise<CheckoutResult>;
}

/**
 * The gateway's own checkout in the phone app. "unavailable" asks the caller to open the web checkout instead;
 * any other failure is thrown on.
 */
export async function nativeCheckout(
  order: CheckoutOrder,
): Promise<CheckoutResult | 'cancelled' | 'unavailable'> {
  if (!inNativeShell) return 'unavailable';
  const { key_id: key, order_id, amount_paise: amount, name, prefill } = order;
  const { email = '', contact = '' } = prefill;
  try {
    return await whilePaying(() =>
      nativePlugin<RzpNative>('RzpNative').open({ key, order_id, amount, name, email, contact }),
    );
  } catch (failure) {
    const { code } = failure as { code?: string };
    if (code === 'CANCELLED') return 'cancelled';
    if (code === 'UNIMPLEMENTED') return 'unavailable';
    throw failure;
  }
}
