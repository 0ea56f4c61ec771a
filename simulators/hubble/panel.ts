/*
 * Draws the control panel for the production account: the latest orders, the wallet and forms for
 * discounts, brands and the webhook secret. Orders, wallet and products are handed in ready, and
 * nothing is changed here. The buttons and forms name the control paths and field names that the
 * Hubble company handles, so both sides must change together.
 */
import { button, buttons, live, options, safe, state, time } from '../html.ts';
import type { Product } from './brands.ts';
import type { Book, Order } from './orders.ts';
import { KEYS } from './server.ts';

function order_item({ referenceId: order, title, amount, status, calls, at }: Order): string {
  // Anything but SUCCESS and PROCESSING looks bad, whatever a control has set. Only "wait" brings
  // the two report buttons, so a settled order offers none.
  const look = status === 'SUCCESS' ? 'ok' : status === 'PROCESSING' ? 'wait' : 'bad';
  const report = (to: string, label: string) => button(label, '/hubble-order', { order, status: to });
  return `<li${calls > 1 ? ' class="twice"' : ''}>
    <p class="head"><b>${safe(title)}</b><span class="amount">₹${amount}</span>${state(look, status.toLowerCase())}${time(at)}</p>
    <p class="text">Order ${safe(order)}</p>
    ${calls > 1 ? `<p class="alarm">This order arrived ${calls} times</p>` : ''}
    ${look === 'wait' ? buttons(report('SUCCESS', 'Report success'), report('FAILED', 'Report failure')) : ''}
  </li>`;
}

/**
 * Puts its texts into the page as they are; callers must escape what they pass, as the brand list
 * does with safe().
 */
const form = (action: string, fields: string, label: string) =>
  `<form method="post" action="${action}" class="fields">${fields}<button>${label}</button></form>`;

export function hubble_panel({ wallet }: Book, orders: Order[], products: Product[]): string {
  // Built once and used in two forms. The option's value is the id, which the controls look up.
  const brand = `<label>Brand<select name="brand">${options(products.map(({ id, title }) => [id, safe(title)]))}</select></label>`;
  const status = options([
    ['INACTIVE', 'not sold'],
    ['ACTIVE', 'sold'],
  ]);
  const keys = ({ clientId, clientSecret }: typeof KEYS.live) => `${clientId} and ${clientSecret}`;
  // The orders arrive newest first, so the cut keeps the latest 20.
  return `${live('hubble-orders', orders.slice(0, 20).map(order_item), 'No order yet.')}
    ${live('hubble-wallet', [`<li><p class="text">The wallet holds ₹${wallet.toLocaleString('en-IN')}.</p></li>`], '')}
    ${buttons(button('Send a low wallet', '/hubble-wallet', { balance: '4000' }), button('Fill the wallet', '/hubble-wallet'))}
    ${form('/hubble-discount', `${brand}<label>Percent<input name="percent" inputmode="decimal" value="6"></label>`, 'Send a discount')}
    ${form('/hubble-brand', `${brand}<label>Is now<select name="status">${status}</select></label>`, 'Send a brand change')}
    ${form('/hubble-secret', '<label>Webhook secret<input name="secret" autocomplete="off" placeholder="demo-hook"></label>', 'Sign with it')}
    <p class="text">Client ID and Secret: ${keys(KEYS.live)} in production, ${keys(KEYS.test)} in staging.</p>`;
}
