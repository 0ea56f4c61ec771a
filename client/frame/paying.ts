import { anyOf, CLASS } from './classes.ts';
import { isCallRunning } from './overlays.ts';

const PAYMENT = anyOf(CLASS.go, CLASS.ownGo, CLASS.paymentWatch);

let checkouts = 0;

/** For a payment in a window that is not ours: the gateway's checkout. */
export async function whilePaying<Result>(payment: () => Promise<Result>): Promise<Result> {
  checkouts += 1;
  try {
    return await payment();
  } finally {
    checkouts -= 1;
  }
}

/** True while a reload could leave somebody without the outcome of his payment. */
export const isPaymentOpen = () =>
  checkouts > 0 || isCallRunning() || document.querySelector(PAYMENT) !== null;
