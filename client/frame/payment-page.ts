import { inNativeShell, openInAppBrowser } from './native.ts';
import { currentOverlay, hideGoOverlay, showGoOverlay } from './overlays.ts';
import { forgetReturn, keepForReturn } from './token.ts';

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
  uncoverLater();
  location.assign(address);
}

/** The same for a gateway that wants a form. Only this window can post one, in the phone app too. */
export function postToPaymentPage(address: string, fields: Record<string, string>): void {
  showGoOverlay();
  keepForReturn();
  uncoverLater();
  const form = Object.assign(document.createElement('form'), { method: 'post', action: address });
  for (const [name, value] of Object.entries(fields))
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }));
  document.body.append(form);
  form.submit();
}

/** For a page that never comes. */
function uncoverLater() {
  const { go } = currentOverlay();
  setTimeout(() => {
    if (currentOverlay().go === go) hideGoOverlay();
  }, 12_000);
}

/** A browser that saves a file leaves the app where it is, so nothing covers it meanwhile. */
export function openFile(address: string): void {
  keepForReturn();
  if (inNativeShell) return void openInAppBrowser(address);
  location.assign(address);
  setTimeout(forgetReturn, 12_000);
}

export const openPaymentPage = (address: string) => void leaveForPaymentPage(address);
