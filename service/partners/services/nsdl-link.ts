// The NSDL page opens in the customer's browser, which has no key. So the partner gets a link to exactly one application.

import { fetch_one } from '../../database/sql.ts';
import { Page } from '../../frame/answer.ts';
import { seconds_since } from '../../frame/clock.ts';
import { is_page_of } from '../../frame/http.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { same_text } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { api_public_base } from '../../frame/site.ts';
import { inspay_account } from '../../pan/nsdl/inspay.ts';
import { is_open } from '../../pan/nsdl/orders.ts';
import { small_page } from '../../wallet/top-ups/small-page.ts';
import { PARTNER_ID_RE } from '../orders/reservation.ts';
import type { Reserved } from '../orders/service.ts';

/**
 * `partner_nsdl_go` reads these same parameter names, so renaming one breaks links that customers
 * already hold. `URLSearchParams` escapes the values.
 */
export function partner_go_url({ partner_order, order_id, token }: Reserved): string {
  const query = { action: 'nsdl_go', process_id: partner_order, txid: order_id, t: token };
  return `${api_public_base()}/partner.php?${new URLSearchParams(query)}`;
}

type Opened = Record<'status' | 'date_time' | 'redirect_url', string>;

/** The customer can finish it for a day after its last page was made: at first with the application itself. */
const is_alive = (row: Opened, { page_at }: Reserved): boolean =>
  is_open(row) && seconds_since(page_at ?? row.date_time) <= 86_400;

/**
 * An application can be open and still have no page yet; then there is nothing to link to.
 */
export const can_be_finished = (row: Opened, reserved: Reserved): boolean =>
  is_alive(row, reserved) && row.redirect_url !== '';

const dead_end = (words: string, http: number): Page =>
  new Page(small_page('PAN', `<h1>${words}</h1>`).body, 'text/html; charset=utf-8', http);

/**
 * Goes from the cheapest test to the dearest, with an HTTP status for each outcome: 400 for a
 * malformed link, 404 for one that matches no order, 410 for an application that is closed or too
 * old, 409 for a page that is not ready, and 302 to the page itself.
 */
export async function partner_nsdl_go(): Promise<Page> {
  await throttle(`pgo:${client_network()}`, 60, 60);
  const [orderid, txid, token] = [param('process_id'), param('txid'), param('t')];
  if (!PARTNER_ID_RE.test(orderid) || !/^[a-z\d]{6,40}$/i.test(txid) || !/^[0-9a-f]{32}$/.test(token))
    return dead_end('Invalid link.', 400);
  const reserved = await fetch_one<Reserved>(
    "SELECT token, page_at FROM partner_orders WHERE order_id = ? AND service = 'nsdl' AND partner_order = ?",
    [txid, orderid],
  );
  // A wrong token and an unknown order read the same, so the answer does not tell which orders
  // exist.
  if (!reserved || !same_text(reserved.token, token)) return dead_end('Invalid link.', 404);

  const row = await fetch_one<Opened>(
    'SELECT status, date_time, redirect_url FROM ekycpancard WHERE order_id = ?',
    [txid],
  );
  // The day is 86,400 seconds from the last page. Applied on Monday at 10:00 and renewed on
  // Tuesday at 09:00, the link works until Wednesday at 09:00.
  if (!row || !is_alive(row, reserved)) return dead_end('This application is no longer open.', 410);
  const page = URL.parse(row.redirect_url);
  // The stored address is followed only if it is a page of the provider's configured base, so the
  // link cannot send a customer elsewhere.
  if (!page || !is_page_of((await inspay_account())?.base ?? '', row.redirect_url))
    return dead_end('The application page is not ready. Please try again.', 409);
  // The redirect is temporary, so a browser asks here again next time and finds a page that was
  // renewed since.
  return new Page('', 'text/plain', 302, { Location: page.href });
}
