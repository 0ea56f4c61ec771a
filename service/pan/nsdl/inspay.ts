// InsPay opens NSDL applications at Protean and knows how they ended. Its token travels in the address.

import type { ApplicationMode, ApplicationType } from '../../../contract/pan.ts';
import { api_credentials } from '../../frame/api-credentials.ts';
import { ApiException } from '../../frame/errors.ts';
import { answered, http_call, is_page_of, without_key } from '../../frame/http.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { later_state, state_said } from '../said.ts';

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
  const result = await http_call(
    'GET',
    address(account, question),
    null,
    ['Accept: application/json'],
    question.seconds,
  );
  const answer = answered(result);
  const without_token = without_key(account.token);
  const status = text_in(answer, 'status');
  const url = text_in(answer, 'url');
  return {
    http: answer ? result.code : 0,
    status,
    message: cut(without_token(text_in(answer, 'message')), 1000),
    opid: without_token(text_in(answer, 'opid')),
    txid: cut(text_in(answer, 'txid'), 255),
    /** The Protean page; empty when none was opened. */
    page: state_said(status) === 'success' && is_page_of(account.base, url) ? url : '',
    whole: without_token(write_json(answer ?? {})),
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

/**
 * How an application that waits stands. `opid` is the acknowledgement number of a success, and the reason of a
 * failure. With a message in its place InsPay speaks of our question: a token that has expired would have every open
 * application refunded, and its customer finish it all the same.
 */
export async function nsdl_provider_status(
  orderid: string,
  unheard: boolean,
): Promise<{ status: OrderState; opid: string }> {
  const account = await inspay_account();
  if (!account) return { status: 'pending', opid: '' };
  const query = { orderid, format: 'json' };
  const question = { path: '/v3/recharge/status', query, seconds: 30 };
  const { http, status: word, opid, message, txid } = await ask(account, question);
  const names_it = Boolean(opid || txid || !message);
  return { status: later_state({ http, word, reason: opid || message, names_it }, unheard), opid };
}
