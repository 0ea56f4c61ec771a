import { callApi } from '../frame/api.ts';
import { withGoOverlay } from '../frame/overlays.ts';
import { openPaymentPage } from '../frame/payment-page.ts';

export const NOT_READY = 'The upload page is not ready yet. Try again from History in a minute.';

/** Asks the service for a page of the provider, and goes there. The sign-in survives the trip. */
export const leaveFor = (
  title: string,
  module: string,
  action: string,
  fields = {},
  onLeaving?: () => void,
) =>
  withGoOverlay(title, async () => {
    const page = await callApi<{ redirect_url?: string; login_url?: string }>(module, action, fields);
    const address = page.redirect_url || page.login_url;
    if (!address) throw new Error(NOT_READY);
    onLeaving?.();
    openPaymentPage(address);
  });
