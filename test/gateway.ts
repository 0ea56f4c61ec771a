import type { World } from './world.ts';

/** Delivers an event that the simulated Razorpay has signed. */
export const send_webhook = ({ url }: World, { body, signature }: { body: string; signature: string }) =>
  fetch(`${url}/portal_api/razorpay_hook.php`, {
    method: 'POST',
    body,
    headers: { 'x-razorpay-signature': signature },
  });
