// InsPay opens NSDL applications at Protean and knows how they ended. Its token travels in the address.

import type { ApplicationMode, ApplicationType } from '../../../contract/pan.ts';
import { knows_no_order, turns_us_away } from '../../frame/about-us.ts';
import { api_credentials } from '../../frame/api-credentials.ts';
import { ApiException } from '../../frame/errors.ts';
import { http_get_json, is_page_of } from '../../frame/http.ts';
import { own, text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';

export type InsPay = { base: string; username: string; token: string };

/** Our account there; nothing while a part of it is missing. */
export async function inspay_account(): Promise<InsPay | undefined> {
  const { api_url, username, api_key } = await api_credentials(10);
  if (!api_url || !username || !api_key) return undefined;
  return { base: String(api_url).replace(/\/$/, ''), username: String(username), token: String(api_key) };
}

export async function require_inspay(): Promise<InsPay> {
  const account = await inspay_account();
  if (!account) throw new ApiException('API configuration missing.', 'CONFIG');
  return account;
}

type Question = { path: string; query: Record<string, string>; seconds: number };

const address = ({ base, username, token }: InsPay, { path, query }: Question): string =>
  `${base}${path}?${new URLSearchParams({ username, token, ...query })}`;

async function ask(account: InsPay, question: Question) {
  const answer = (await http_get_json(address(account, question), [], question.seconds)) ?? {};
  // An answer may quote its question, and its words are stored and shown.
  const without_token = (text: string) =>
    text.replaceAll(account.token, '***').replaceAll(encodeURIComponent(account.token), '***');
  const status = text_in(answer, 'status');
  const url = text_in(answer, 'url');
  return {
    status,
    message: cut(without_token(text_in(answer, 'message')), 1000),
    opid: without_token(text_in(answer, 'opid')),
    txid: cut(text_in(answer, 'txid'), 255),
    /** The Protean page; empty when none was opened. */
    page: /^success$/i.test(status.trim()) && is_page_of(account.base, url) ? url : '',
    whole: without_token(write_json(answer)),
  };
}

export type Opening = { type: ApplicationType; mode: ApplicationMode; mobile: string };

const opening = ({ type, mode, mobile }: Opening, orderid: string): Question => ({
  path: `/v4/nsdl/${type}`,
  query: { number: mobile, mode, orderid },
  seconds: 45,
});

/** The opening request as it is stored. Kind and mode of an application stand nowhere else. */
export const opening_on_record = (account: InsPay, application: Opening, order_id: string): string =>
  address({ ...account, token: '***' }, opening(application, order_id));

export const inspay_open = (account: InsPay, application: Opening, order_id: string) =>
  ask(account, opening(application, order_id));

/** A fresh page for an application that the customer has not finished. */
export const inspay_resume = (account: InsPay, orderid: string) =>
  ask(account, { path: '/v4/nsdl/incomplete', query: { orderid }, seconds: 30 });

export type NsdlStatus = 'Success' | 'Failure' | 'Pending' | 'Unknown';

const STATUSES: Record<string, NsdlStatus> = {
  success: 'Success',
  failure: 'Failure',
  failed: 'Failure',
  refund: 'Failure',
};

/** `opid` is the acknowledgement number of a success, and the reason of a failure. */
export async function nsdl_provider_status(orderid: string): Promise<{ status: NsdlStatus; opid: string }> {
  const account = await inspay_account();
  if (!account) return { status: 'Pending', opid: '' };
  const query = { orderid, format: 'json' };
  const question = { path: '/v3/recharge/status', query, seconds: 30 };
  const { status, opid, message, txid, whole } = await ask(account, question);
  const known = own(STATUSES, status.trim().toLowerCase()) ?? 'Pending';
  // What gives neither a reason nor any number of the application says only how it went with our question.
  const is_about_it = opid || txid || whole.includes(orderid);
  if (known === 'Success' && is_about_it) return { status: known, opid };
  // A token that has expired, or that of another account, would have every open application refunded, and its customer
  // finish it all the same.
  if (turns_us_away(message || opid)) return { status: 'Pending', opid: '' };
  if (knows_no_order(message || opid)) return { status: 'Unknown', opid: '' };
  return is_about_it ? { status: known, opid } : { status: 'Pending', opid: '' };
}
