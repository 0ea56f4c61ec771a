// Where InsPay tells us that an application has ended: its server by webhook, and the customer's browser on its way back.

import { fetch_one } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { ApiException, out, Page } from '../../frame/answer.ts';
import type { Handler } from '../../frame/endpoint.ts';
import { param, raw_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { client_network } from '../../frame/request.ts';
import { return_url } from '../../frame/site.ts';
import { cut, escape_html } from '../../frame/text.ts';
import { small_page } from '../../wallet/top-ups/small-page.ts';
import type { Application } from './orders.ts';
import { nsdl_look } from './outcome.ts';

const first_with = (column: string, reference: string) =>
  fetch_one<Application>(`SELECT * FROM ekycpancard WHERE ${column} = ? ORDER BY id LIMIT 1`, [reference]);

/** Anybody may call, and every look costs a question to InsPay. */
async function named_application(): Promise<Application> {
  await throttle(`inspay:ip:${client_network()}`, 120, 60);
  const reference = ['orderid', 'txid', 'order_id'].map((key) => raw_param(key).trim()).find(Boolean) ?? '';
  if (!/^[\w-]{6,60}$/.test(reference)) throw new ApiException('Order id is missing.', 'BAD_INPUT', 400);
  await throttle(`inspay:o:${reference.toUpperCase()}`, 20, 3600);
  const row =
    (await first_with('order_id', reference)) ?? (await first_with('apipartner_order_id', reference));
  if (!row) throw new ApiException('Invalid process id or transaction id.', 'NOT_FOUND', 404);
  return row;
}

/**
 * A partner's customer returns to the partner's page, under the order id that the partner knows; a shop to the site
 * where it is signed in. InsPay itself knows the main site only.
 */
async function way_back(row: Application): Promise<Page> {
  const partners_id = String(row.apipartner_order_id ?? '');
  const of_partner =
    !['', '0'].includes(partners_id) && (await account_by_id(row.user_id))?.usertype === 'apipartner';
  const carried = Object.entries({
    txid: of_partner ? partners_id : row.order_id,
    status: cut(raw_param('status').trim(), 30),
    opid: cut((raw_param('opid') + raw_param('msg')).trim(), 200),
  }).map(([name, value]) => `${name}=${encodeURIComponent(value.toWellFormed())}`);
  const stored = URL.parse(row.redirect_page);
  const ours = new URL(return_url('nsdl'));
  // Without https only our own sites are trusted, where the main one has none either.
  const safe = stored?.protocol === 'https:' || (!of_partner && stored?.protocol === ours.protocol);
  const target = stored && safe ? stored : ours;
  target.search = [target.search, ...carried].filter(Boolean).join('&');
  return new Page('', 'text/plain', 302, { Location: target.href });
}

function dead_end(message: string, http: number): Page {
  const { body } = small_page('PAN', `<h1>${escape_html(message)}</h1><a href="/">Back to Kavro</a>`);
  return new Page(body, 'text/html; charset=utf-8', http);
}

export const inspay: Handler = async () => {
  const browser = param('m') === 'redirect';
  try {
    const row = await named_application();
    await nsdl_look(row, 'inspay');
    return browser ? await way_back(row) : out(true, 'OK');
  } catch (error) {
    if (!(error instanceof ApiException)) log('inspay', error);
    const { message, httpStatus } =
      error instanceof ApiException
        ? error
        : { message: 'Could not process this request. Please try again.', httpStatus: 500 };
    return browser ? dead_end(message, httpStatus) : out(false, message, null, {}, httpStatus);
  }
};
