import { anyOf, CLASS } from './classes.ts';
import { isCallRunning } from './overlays.ts';

const PAYMENT = anyOf(CLASS.go, CLASS.ownGo, CLASS.paymentWatch);

/** True while a reload could leave somebody without the outcome of his payment. */
export const isPaymentOpen = () => isCallRunning() || document.querySelector(PAYMENT) !== null;
