import type { RechargeState } from '../../../contract/recharge.ts';
import { outside } from '../../frame/config.ts';
import { gave_up, http_call } from '../../frame/http.ts';
import { is_record, own, read_json, text_in, write_json } from '../../frame/json.ts';
import { within_limit } from '../../frame/limits.ts';
import { cut } from '../../frame/text.ts';
import type { Order } from '../orders.ts';
import type { Provider } from '../providers.ts';

/** Its name in the logs of orders, whatever its row is called. */
export const TEZEXCHANGE = 'TezExchange';

/** Where its logged answers hold the word for the state, and the message. */
export const LOGGED_ANSWER = {
  api_format: 'JSON',
  status_value: 'status',
  remark_value: 'message',
  dispute_status_key: 'status',
};

const host = (): string => outside('tezexchange').replace(/\/api\/v1$/, '');

/** Calls go here and never to the row's address, so that a changed one cannot carry the key elsewhere. */
export const tzx_base = (): string => host() && `${host()}/api/v1`;

export const tzx_row_is = ({ api_url }: Pick<Provider, 'api_url'>): boolean =>
  host() !== '' && `${api_url.trim()}/`.toLowerCase().startsWith(`${host().toLowerCase()}/`);

/** It allows twenty requests a minute. */
const BUDGETS = { order: 14, check: 5, spare: 1 };

export const has_budget = (kind: keyof typeof BUDGETS): Promise<boolean> =>
  within_limit(`tez:${kind}`, BUDGETS[kind], 60);

export type Exchange = {
  /** Null for anything but a JSON object. */
  answer: Record<string, unknown> | null;
  error: string;
  connected: boolean;
  http: number;
  gave_up: boolean;
  /** Both sides as the order's log shows them. */
  sent: string;
  came: string;
};

/** A POST when there is a body. */
export async function tzx_call(
  { api_key }: Provider,
  path: string,
  seconds: number,
  fields?: object,
): Promise<Exchange> {
  const [method, body] = fields ? ['POST', write_json(fields)] : ['GET', null];
  const headers = ['Accept: application/json', `Authorization: Bearer ${api_key.trim()}`];
  if (body) headers.push('Content-Type: application/json');
  const result = await http_call(method, tzx_base() + path, body, headers, seconds, {
    follow: false,
    whose: TEZEXCHANGE,
  });
  const answer = read_json(result.body);
  return {
    answer: is_record(answer) ? answer : null,
    error: result.error,
    connected: result.connected,
    http: result.code,
    gave_up: gave_up(result),
    sent: `${method} ${path}${body ? ` ${body}` : ''}`,
    came: result.error || cut(result.body, 2000),
  };
}

/** A text of an answer, trimmed and cut. */
export const said = (answer: unknown, path: string, most = 200): string =>
  cut(text_in(answer, path).trim(), most);

const STATES: Record<string, RechargeState> = { completed: 'success', failed: 'failed', refunded: 'failed' };

export const tzx_state = (word: string): RechargeState => own(STATES, word.trim().toLowerCase()) ?? 'pending';

export const is_complaint_over = (word: string): boolean =>
  ['resolved', 'rejected', 'closed'].includes(word.toLowerCase());

export const is_their_id = (id: string): boolean => /^[\w-]{4,60}$/.test(id);

/** What TezExchange calls the order; empty while it has not told us. */
export const their_id = ({ txn_id, order_id }: Order): string =>
  txn_id !== order_id && is_their_id(txn_id) ? txn_id : '';
