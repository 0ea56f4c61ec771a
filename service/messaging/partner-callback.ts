// Tells a partner's server how his order ended: once, signed, and after the answer of whoever settled it.

import { createHmac } from 'node:crypto';
import type { PartnerService } from '../../contract/partners.ts';
import { fetch_one, fetch_value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { company_reason } from '../frame/company-words.ts';
import { outside } from '../frame/config.ts';
import { http_call } from '../frame/http.ts';
import { log } from '../frame/log.ts';
import { public_address } from '../frame/public-address.ts';
import { safe } from '../frame/sealing.ts';

export const partner_secrets = safe('partner.key');

type Owner = Pick<Account, 'id' | 'usertype'>;
type End = { status: 'success' | 'failed'; opid: string; msg: string };
type Fields = End & Record<string, string>;

/** Everything is read when the settlement has been committed, and nothing that goes wrong reaches it. */
function later(owner: Owner, tag: string, send: () => Promise<void>): void {
  if (owner.usertype === 'apipartner')
    after_response(() => send().catch((error) => log('partner', error, tag)));
}

/** What he calls the order. */
const his_id = (owner: Owner, service: PartnerService, order_id: string) =>
  fetch_value<string>(
    'SELECT partner_order FROM partner_orders WHERE order_id = ? AND service = ? AND user_id = ?',
    [order_id, service, owner.id],
  );

/** For the caller who changed the order. A partner also hears of the recharges that he made in the app. */
export const partner_notify_recharge = (
  owner: Owner,
  { order_id, number, amount, txn_id }: Record<'order_id' | 'number' | 'amount' | 'txn_id', string>,
  { status, opid, msg }: End,
): void =>
  later(owner, 'notify recharge:', async () => {
    const txid = (await his_id(owner, 'recharge', order_id)) ?? order_id;
    const bal = (await fetch_value<string>('SELECT balance FROM loginusers WHERE id = ?', [owner.id])) ?? '';
    const fields = { txid, status, mobile: number, amount, opid, rqid: txn_id ?? '', bal, msg };
    await partner_send_callback(owner, 'recharge', txid, fields);
  });

/** For the caller who ended the order. Only one that came through the partners' API is reported. */
export const partner_notify_order = (
  owner: Owner,
  service: PartnerService,
  order_id: string,
  { status, opid, msg, ...extra }: Fields,
): void =>
  later(owner, 'notify:', async () => {
    const orderid = await his_id(owner, service, order_id);
    if (!orderid) return;
    const fields = { status, opid, msg, txid: order_id, ...extra };
    await partner_send_callback(owner, service, orderid, fields);
  });

const callback_sign = (secret: string, orderid: string, status: string, opid: string): string =>
  secret && createHmac('sha256', secret).update(`${orderid}|${status}|${opid}`).digest('hex');

async function partner_send_callback(owner: Owner, service: PartnerService, orderid: string, fields: Fields) {
  const kept = await fetch_one<Record<'callback' | 'nsdl_callback_url' | 'secret', string | null>>(
    'SELECT callback, nsdl_callback_url, secret FROM loginusers WHERE id = ?',
    [owner.id],
  );
  const address = (service === 'nsdl' && kept?.nsdl_callback_url?.trim()) || kept?.callback?.trim();
  if (!kept || !address) return;
  const secret = (await partner_secrets.open(kept.secret)) ?? kept.secret ?? '';
  const sign = callback_sign(secret, orderid, fields.status, fields.opid);
  const told = { orderid, service, ...fields, msg: company_reason(fields.msg ?? ''), sign };
  await partner_http_callback(address, String(new URLSearchParams(told)));
}

/** No name server knows this name. A demo leads it to its simulated partner. */
const DEMO_HOST = 'partner.example';

/** The address is the partner's choice, so it must not lead into our own network, also not by a redirect. */
export async function partner_http_callback(address: string, query: string, judge = public_address) {
  const url = URL.parse(address);
  if (!url || !/^https?:\/\//i.test(address) || url.username || url.password) return;
  url.search = [url.search, query].filter(Boolean).join('&');
  const simulated = url.hostname === DEMO_HOST && outside('partner');
  const { code, error, barred } = await http_call(
    'GET',
    simulated ? simulated + url.pathname + url.search : url.href,
    null,
    ['User-Agent: Kavro-Callback/2.0'],
    10,
    { follow: false, connect_seconds: 5, largest: 1024 * 1024, connect_to: simulated ? undefined : judge },
  );
  if (barred === 'unknown host') log('partner', `callback host does not resolve: ${url.hostname}`);
  else if (barred) log('partner', `callback refused (internal address): ${url.hostname}`);
  else if (code === 0 || code >= 400)
    log('partner', `callback to ${url.hostname} failed: ${error || `HTTP ${code}`}`);
}
