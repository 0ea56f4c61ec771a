/*
 * Draws the recharge orders and the callback settings as HTML strings. The buttons and the form
 * post to `/callback` and `/settings`, so their field names must match what the handlers there
 * read. Text that came in with a request passes through `safe` before it enters the markup.
 */
import { button, buttons, live, options, safe, state, time, without_keys } from '../html.ts';
import type { Callbacks } from './callbacks.ts';
import { PROVIDERS } from './languages.ts';
import type { Order, OrderState } from './orders.ts';

const LOOKS = { SUCCESS: 'ok', PENDING: 'wait', FAILED: 'bad' } as const;

export const order_state = (word: OrderState): string => state(LOOKS[word], word.toLowerCase());

function order_item({ provider, order, number, amount, operator, state: word, calls, callback, at }: Order) {
  // `status` is a key of `ENDS`, in lower case, not an `OrderState`.
  const report = (status: string, label: string) => button(label, '/callback', { provider, order, status });
  // A pending order offers both reports, a successful one only the failure, a failed one none.
  // More than one call marks the order as arrived twice, since each repeat of the same order,
  // provider and operator raises `calls`.
  return `<li${calls > 1 ? ' class="twice"' : ''}>
    <p class="head"><b>${safe(number)}</b><span class="amount">₹${safe(amount)}</span>
      ${order_state(word)}${time(at)}</p>
    <p class="text">Provider ${provider}, operator ${safe(operator)}, order ${safe(order)}</p>
    ${calls > 1 ? `<p class="alarm">This order arrived ${calls} times</p>` : ''}
    ${callback ? `<p class="text">Reported, answer ${safe(callback)}</p>` : ''}
    ${buttons(
      word === 'PENDING' ? report('success', 'Report success') : '',
      word === 'FAILED' ? '' : report('failed', 'Report failure'),
    )}
  </li>`;
}

function callback_settings(callbacks: Callbacks) {
  const known = PROVIDERS.map((name) => {
    const { address, after } = callbacks.habit(name);
    // Keys are taken out of the address before it is escaped and shown. Without an address
    // `Callbacks.plan` returns early, hence `never`.
    const text = address ? `${safe(without_keys(address))}, after ${after} s` : 'never, it knows no address';
    return `<li><p class="text">Provider ${name} reports: ${text}</p></li>`;
  });
  return `<details><summary>Where providers report</summary>${live('reports', known, '')}
    <form method="post" action="/settings" class="fields">
      <label>Provider<select name="provider">${options(PROVIDERS.map((name) => [name, `Provider ${name}`]))}</select></label>
      <label>Callback address<input name="callback" autocomplete="off"></label>
      <label>Seconds after the order<input name="after" inputmode="numeric" value="5"></label>
      <button>Save</button></form></details>`;
}

export const recharge_panel = (orders: Order[], callbacks: Callbacks): string =>
  live('orders', orders.map(order_item), 'No order yet.') + callback_settings(callbacks);
