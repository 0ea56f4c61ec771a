import { after_response, type Page } from '../../frame/answer.ts';
import { input, raw_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { within_limit } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { client_network, request } from '../../frame/request.ts';
import { app_url } from '../../frame/site.ts';
import { escape_html } from '../../frame/text.ts';
import type { AfterCredit } from './credit.ts';
import { is_payable, top_ups_named } from './order.ts';
import { settle_top_up } from './settle.ts';
import { small_page } from './small-page.ts';

const WALLET = '/user/wallet?tab=add';

/** The screens that `return_url` can name; anything else leads to the wallet. */
const SCREENS: Record<string, string> = {
  activate: '/activate',
  bank: '/user/bank-account',
  nsdl: '/user/nsdl-pan',
  recharge: '/user/recharge',
  uti: '/user/uti-pan',
};

/** The screen, with the few values that screens read from their address. */
function route(): string {
  const query = new URLSearchParams(request().query);
  const sent = (name: string) => query.get(name) ?? raw_param(name);
  const carried = new URLSearchParams();
  for (const name of ['txid', 'status', 'opid', 'o'])
    if (/^[\w .-]{1,80}$/.test(sent(name))) carried.set(name, sent(name));
  if (sent('to') === 'uti' && query.get('encrypted_data')) carried.set('back', 'docs');
  // Without a session there, the sign-in page tells whoever came from the phone app to go back to it.
  carried.set('returned', '1');
  const screen = own(SCREENS, sent('to')) ?? WALLET;
  return `${screen}${screen.includes('?') ? '&' : '?'}${carried}`;
}

/** Every gateway has its own name for the order's id, so whatever looks like one is tried. */
const named_orders = (): string[] => [
  ...new Set(
    Object.keys(input())
      .map(raw_param)
      .filter((value) => /^[\w.-]{8,80}$/.test(value)),
  ),
];

async function settle_orders(named: string[], after_credit: AfterCredit): Promise<void> {
  for (const candidate of named.slice(0, 3)) {
    const top_up = (await top_ups_named(candidate)).find(is_payable);
    // Only orders are counted: a word such as "captured" comes with everybody's payment.
    if (top_up && (await within_limit(`payret:o:${candidate}`, 20, 3600)))
      await settle_top_up(top_up, after_credit);
  }
}

/**
 * Where gateways and providers send the browser back. It believes nothing that it is told, and answers before it asks;
 * but the caller waits while he is counted, or thousands of calls would pile up behind their answers.
 */
export async function return_page(after_credit: AfterCredit): Promise<Page> {
  const named = named_orders();
  const failed = (error: unknown) => log('pay_return', error);
  if (named.length > 0 && (await within_limit(`payret:${client_network()}`, 40, 60).catch(failed)))
    after_response(() => settle_orders(named, after_credit).catch(failed));
  const address = `${app_url()}/#${route()}`;
  return small_page(
    'Returning to Kavro',
    `<h1>Payment submitted</h1><p>Taking you back to Kavro...</p>
<a href="${escape_html(address)}">Tap here if nothing happens</a>`,
    address,
  );
}
