/*
 * Plays the page on which a customer completes or fails his e-KYC. A visit without a usable choice
 * gets two buttons that post back to the same path. A posted choice ends the application, is
 * reported to the service as a webhook, and sends the browser back there with the same fields. The
 * list entry for an application links to that page only while it is pending.
 */
import { button, buttons, safe, stand_in_page, state, time } from '../html.ts';
import { type Answer, redirect, type Visit } from '../visit.ts';
import type { World } from '../world.ts';
import { type Application, end } from './applications.ts';

const LOOKS = { Success: 'ok', Pending: 'wait', Failure: 'bad' } as const;

export const page_path = ({ txid }: Application): string => `/nsdl/protean/${txid}`;

const about = ({ kind, mode, mobile, order }: Application) =>
  safe(`${kind === 'correction' ? 'Correction' : 'New PAN'} by ${mode} for ${mobile}, order ${order}`);

/** Where the customer finishes. His choice ends the application; the service hears of it first, then he returns. */
export async function protean_page(
  world: World,
  application: Application,
  { method, fields }: Visit,
): Promise<Answer> {
  const { result } = fields;
  // A POST with any other result shows the buttons again instead of ending the application.
  if (method !== 'POST' || (result !== 'success' && result !== 'failed')) {
    const choose = (label: string, result: string) => button(label, page_path(application), { result });
    const choices = buttons(choose('Complete e-KYC', 'success'), choose('Fail e-KYC', 'failed'));
    return stand_in_page('Protean e-KYC', `<p>${about(application)}</p>${choices}`);
  }
  end(application, result === 'success' ? 'Success' : 'Failure');
  // Built after end, so that it carries the final status. Its txid is the application's order,
  // while the application's own txid appears only in the page path.
  const news = { txid: application.order, status: application.status, opid: application.opid };
  await world.report('/portal_api/inspay.php', { query: { m: 'webhook', ...news } });
  return redirect(
    `${world.service}/portal_api/inspay.php?${new URLSearchParams({ m: 'redirect', ...news })}`,
  );
}

export const application_item = (application: Application): string => {
  const { mobile, status, calls, at } = application;
  return `<li><p class="head"><b>${safe(mobile)}</b>${state(LOOKS[status], status.toLowerCase())}${time(at)}</p>
    <p class="text">${about(application)}</p>
    ${calls > 1 ? `<p class="alarm">This order arrived ${calls} times</p>` : ''}
    ${status === 'Pending' ? `<a href="${page_path(application)}" target="_blank">Open its Protean page</a>` : ''}</li>`;
};
