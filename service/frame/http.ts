import { holds_connection } from '../database/sql.ts';
import { local_config } from './config.ts';
import { exchange, failed, type HttpResult, type Sent } from './http-exchange.ts';
import { read_json } from './json.ts';
import { within_limit } from './limits.ts';
import { log } from './log.ts';
import type { Destination } from './public-address.ts';

export type { HttpResult };

type CallOptions = {
  /** "user:password" */
  basic?: string;
  /** Whether a redirect is followed. One that is not is the answer, and none takes a body to another origin. */
  follow?: boolean | ((next: URL) => boolean);
  /** Judges the host of every hop and says where it is called: `public_address` for what a stranger chose. */
  connect_to?: (host: string) => Promise<Destination>;
  connect_seconds?: number;
  /** A longer answer, in bytes, counts as none. */
  largest?: number;
  /** The name that the office knows the company by, for the log; the host, when missing. */
  whose?: string;
};

/**
 * A company that is down would fill the log. Nobody reads it for a host that a stranger chose.
 * A database that cannot count must not make the call fail: its caller has to decide about an order.
 */
async function log_silence(whose: string, error: string): Promise<void> {
  const first = await within_limit(`silent:${whose}`, 1, 60).catch(() => true);
  if (first) log('http', `No answer from ${whose}: ${error}`);
}

/** As the time-out of a call that waits as long as it takes. */
export const NO_TIME_LIMIT = 0;

const MOST_REDIRECTS = 5;

const patience = new AbortController();

/** For a stop of the service: calls without a time limit get so much longer, and then count as unanswered. */
export function end_waiting_in(seconds: number): void {
  setTimeout(() => patience.abort(), seconds * 1000).unref();
}

/** Calls that a home without real providers refused; its tests look here. */
export const refused_calls: string[] = [];

function may_reach(address: URL): boolean {
  const only = local_config().reach_only;
  return !Array.isArray(only) || only.some((start) => address.href.startsWith(String(start)));
}

/**
 * Sends one request, once. It never throws for what happens outside: the caller decides what a failure
 * means for his customer. Each call has a connection of its own, because a kept one that the other side
 * has just closed leaves open whether an order arrived.
 */
export async function http_call(
  method: string,
  address: string,
  body?: string | null,
  headers: string[] = [],
  timeout = 30,
  {
    basic,
    follow = true,
    connect_to,
    connect_seconds = 10,
    largest = 32 * 1024 * 1024,
    whose,
  }: CallOptions = {},
): Promise<HttpResult> {
  if (holds_connection()) throw new Error('An outside call while a transaction or a lock makes others wait');
  const signal =
    timeout === NO_TIME_LIMIT ? AbortSignal.any([patience.signal]) : AbortSignal.timeout(timeout * 1000);
  let target = URL.parse(address);
  let sent = { method: method.toUpperCase(), body: body ?? null, headers: header_record(headers, basic) };
  for (let hop = 0; hop <= MOST_REDIRECTS; hop++) {
    // Who answered with a redirect has had the request, whatever becomes of the next one.
    const received = hop > 0;
    if (!target || !/^https?:$/.test(target.protocol)) return failed('Not a web address', received);
    const place = await connect_to?.(target.hostname);
    if (place && 'barred' in place)
      return { ...failed(`${target.hostname}: ${place.barred}`, received), barred: place.barred };
    if (!may_reach(target)) {
      refused_calls.push(`${sent.method} ${target.href}`);
      log('http', `This home does not call ${target.host}`);
      return failed('Not reachable from this home', received);
    }
    const terms = { signal, connect_seconds, largest, ip: place?.ip };
    const { location, ...answer } = await exchange(target, sent, terms);
    if (answer.error && !connect_to)
      await log_silence(whose ? `${whose} (${target.host})` : target.host, answer.error);
    if (answer.code < 300 || answer.code >= 400 || !location)
      return { ...answer, connected: answer.connected || received };
    const next: URL | null = URL.parse(location, target);
    if (!(typeof follow === 'function' ? next && follow(next) : follow)) return answer;
    const same_site = next?.origin === target.origin;
    sent = after_redirect(sent, answer.code, same_site);
    // Keys stand in bodies too, and whoever answers elsewhere is not the company that the order was meant for.
    if (sent.body !== null && !same_site) return answer;
    target = next;
  }
  return failed('Too many redirects', true);
}

function header_record(lines: string[], basic?: string): Record<string, string> {
  const headers: Record<string, string> = { 'User-Agent': 'Kavro/2.0' };
  for (const line of lines) {
    const at = line.indexOf(':');
    if (at > 0) headers[line.slice(0, at).trim()] = line.slice(at + 1).trim();
  }
  if (basic) headers.Authorization = `Basic ${Buffer.from(basic).toString('base64')}`;
  return headers;
}

/** Every company has its own name for the header with its key, so another origin gets only these. */
const HARMLESS = /^(accept(-.*)?|content-type|user-agent)$/i;

function after_redirect(sent: Sent, code: number, same_site: boolean): Sent {
  const keeps_method = code === 307 || code === 308 || sent.method === 'GET';
  const headers = Object.fromEntries(
    Object.entries(sent.headers).filter(
      ([name]) => (same_site || HARMLESS.test(name)) && (keeps_method || !/^content-/i.test(name)),
    ),
  );
  return keeps_method ? { ...sent, headers } : { method: 'GET', body: null, headers };
}

/**
 * The server there, or one in front of it, broke down or lost patience. Even a "failed" in its body says nothing about
 * an order, which may have gone through all the same.
 */
export const broke_down = ({ code }: Pick<HttpResult, 'code'>): boolean => code >= 500 || code === 408;

/** Nobody waited for the end there: whatever word the answer holds, the order may have gone through. */
export const gave_up = ({ code }: Pick<HttpResult, 'code'>): boolean => code === 408 || code === 504;

type Json = Record<string, unknown> | unknown[];

/** An answer that is a JSON object or list; null for anything else, whatever the HTTP status. */
export function decoded(result: HttpResult): Json | null {
  const value = read_json(result.body);
  return typeof value === 'object' ? (value as Json | null) : null;
}

/** The same; null also where a server on the way gave up waiting for the company, and says so in words of its own. */
export const answered = (result: HttpResult): Json | null => (gave_up(result) ? null : decoded(result));

/** Hides our key in a text: an answer may quote its question, and its words are stored and shown. */
export const without_key =
  (key: string) =>
  (text: string): string =>
    text.replaceAll(key, '***').replaceAll(encodeURIComponent(key), '***');

/** The answer with each of its texts changed. */
export const answered_with = (result: HttpResult, change: (text: string) => string): Json | null =>
  read_json(
    JSON.stringify(answered(result), (_, part) => (typeof part === 'string' ? change(part) : part)),
  ) as Json | null;

export const JSON_TYPES = ['Content-Type: application/json', 'Accept: application/json'];

export const http_post_json = async (
  address: string,
  payload: object,
  headers: string[] = [],
  timeout = 30,
) => decoded(await http_call('POST', address, JSON.stringify(payload), [...JSON_TYPES, ...headers], timeout));

export const http_post_form = async (address: string, fields: Record<string, string>, timeout = 30) =>
  decoded(
    await http_call(
      'POST',
      address,
      new URLSearchParams(fields).toString(),
      ['Content-Type: application/x-www-form-urlencoded'],
      timeout,
    ),
  );

export const http_get_json = async (address: string, headers: string[] = [], timeout = 30) =>
  answered(await http_call('GET', address, null, ['Accept: application/json', ...headers], timeout));

/** Whether a browser may be sent to a link that the company at this base address gave: a page, never a script. */
export const is_page_of = (base: string, link: string): boolean =>
  /^https:\/\/\S+$/i.test(link) || (URL.canParse(link) && new URL(link).origin === URL.parse(base)?.origin);
