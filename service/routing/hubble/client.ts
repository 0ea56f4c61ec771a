// The one way to Hubble: every call carries a token and is written down, without what is secret in it.

import { randomUUID } from 'node:crypto';
import { insertion } from '../../database/insertion.ts';
import { insert } from '../../database/sql.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { decoded, http_call } from '../../frame/http.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { hbl_base, hbl_env, hbl_get, hbl_k, hbl_keys, hbl_put } from './store.ts';

/** `http` is 0 when no answer came, and `data` empty when it was no JSON. A page was written by something before Hubble. */
export type HubbleAnswer = {
  http: number;
  data: object;
  error: string;
  connected: boolean;
  is_page?: boolean;
};

export const is_accepted = ({ http }: HubbleAnswer): boolean => http >= 200 && http < 300;

/** A text, also one that breaks off, or a number. */
const VALUE = String.raw`(?:"((?:[^"\\]|\\.)*)"?|(-?\d[\d.e+-]*))`;
const SHORTENED = new RegExp(String.raw`("clientSecret"\s*:\s*)${VALUE}`, 'gi');
const HIDDEN = new RegExp(String.raw`("(?:token|cardNumber|cardPin)"\s*:\s*)${VALUE}`, 'gi');
const LOGGED_BYTES = 4000;

/** Works on the text, because a damaged answer can hold cards too. */
export function hbl_clean(text: string): string {
  const masked = text
    .slice(0, 10 * LOGGED_BYTES)
    .replace(SHORTENED, (_, key, words, digits) => `${key}"${cut(words ?? digits, 4)}********"`)
    .replace(HIDDEN, '$1"***"');
  // As a stream, the decoder holds back a character that the cut has halved.
  return new TextDecoder().decode(Buffer.from(masked).subarray(0, LOGGED_BYTES), { stream: true });
}

/** One exchange. An answer that cannot be written down is still an answer. */
export async function hbl_http(
  label: string,
  method: string,
  path: string,
  body?: object,
  token = '',
  seconds = 30,
): Promise<HubbleAnswer> {
  const url = hbl_base() + path;
  const request = body && write_json(body);
  const headers = [`X-REQUEST-ID: ${randomUUID()}`, 'Content-Type: application/json'];
  if (token) headers.push(`Authorization: Bearer ${token}`);
  const answer = await http_call(method, url, request, headers, seconds, { whose: 'Hubble' });
  await insert(
    ...insertion('hubble_log', {
      created_at: now(),
      label: cut(label, 30),
      method,
      url: cut(url, 255),
      http_code: answer.code,
      request: hbl_clean(request ?? ''),
      response: hbl_clean(answer.body || answer.error),
    }),
  ).catch((error) => log('hubble', error));
  return {
    http: answer.code,
    data: decoded(answer) ?? {},
    error: answer.error,
    connected: answer.connected,
    is_page: /^\s*</.test(answer.body),
  };
}

export function hbl_why({ http, data, error }: HubbleAnswer): string {
  if (http === 403)
    return 'Hubble refused this server (403): add the server IP to Whitelisted IPs and wait up to 1 hour.';
  if (error) return `No answer from Hubble: ${error}`;
  const [message, id] = [text_in(data, 'message'), text_in(data, 'id')];
  if (!message) return `Hubble answered HTTP ${http}`;
  return id ? `${message} (${id})` : message;
}

/** A token serves for four fifths of its life, so that none runs out on its way. */
export async function hbl_token(fresh = false): Promise<string> {
  const known = read_record(await hbl_get(hbl_k('token')));
  if (!fresh && Number(known.until) > unix_time()) return text_in(known, 'token');
  const keys = await hbl_keys();
  if (!keys.clientId || !keys.clientSecret)
    throw bad_input(
      `Save the ${hbl_env() === 'live' ? 'production' : 'staging'} Client ID and Client Secret first.`,
    );
  const answer = await hbl_http('login', 'POST', '/v1/partners/auth/login', keys);
  const token = text_in(answer.data, 'token');
  if (answer.http !== 200 || !token)
    throw new ApiException(`Hubble login failed. ${hbl_why(answer)}`, 'PROVIDER');
  const life = Number.parseInt(text_in(answer.data, 'expiresInSecs') || '3600', 10) || 0;
  await hbl_put(hbl_k('token'), write_json({ token, until: unix_time() + Math.floor(0.8 * life) }));
  return token;
}

export const drop_token = (env = hbl_env()): Promise<void> => hbl_put(hbl_k('token', env), '');

/** A question, or with a body an order. Sent once more with a new token when the old one is refused: that took nothing. */
export async function hbl_call(
  label: string,
  path: string,
  body?: object,
  seconds = 30,
): Promise<HubbleAnswer> {
  const send = async (fresh: boolean) =>
    hbl_http(label, body ? 'POST' : 'GET', path, body, await hbl_token(fresh), seconds);
  const answer = await send(false);
  return answer.http === 401 ? send(true) : answer;
}

/** For the `catch` of a call: null when no token could be had, so that nothing was sent. */
export function no_login(error: unknown): null {
  if (!(error instanceof ApiException)) throw error;
  return null;
}

export const LOGIN_PROBLEM = 'Provider login problem';
