import { inNativeShell, openInAppBrowser } from './native.ts';
import { currentOverlay, hideGoOverlay, showGoOverlay } from './overlays.ts';
import { keepForReturn } from './token.ts';

/** Hands the person over to a gateway's page; finishes when the address was handed over. */
export async function leaveForPaymentPage(address: string, title?: string): Promise<void> {
  showGoOverlay(title);
  keepForReturn();
  if (inNativeShell) {
    try {
      await openInAppBrowser(address);
    } finally {
      setTimeout(hideGoOverlay, 700);
    }
    return;
  }
  const { go } = currentOverlay();
  setTimeout(() => {
    if (currentOverlay().go === go) hideGoOverlay();
  }, 12_000);
  location.assign(address);
}

export const openPaymentPage = (address: string) => void leaveForPaymentPage(address);
