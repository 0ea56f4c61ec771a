import {
  type ClientRequest,
  request as http_request,
  type IncomingMessage,
  type RequestOptions,
} from 'node:http';
import { request as https_request } from 'node:https';
import { holds_connection } from '../database/sql.ts';
import { local_config } from './config.ts';
import { read_json } from './json.ts';
import { log } from './log.ts';

/** What came of a call: `code` 0 and the reason when there was no answer. */
export type HttpResult = { code: number; body: string; error: string };

const CONNECT_SECONDS = 10;
const MOST_REDIRECTS = 5;
const LARGEST_ANSWER = 32 * 1024 * 1024;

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
  basic?: string | null,
): Promise<HttpResult> {
  if (holds_connection()) throw new Error('An outside call while a transaction or a lock makes others wait');
  const signal = AbortSignal.timeout(timeout * 1000);
  let target = URL.parse(address);
  let sent = { method: method.toUpperCase(), body: body ?? null, headers: header_record(headers, basic) };
  for (let hop = 0; hop <= MOST_REDIRECTS; hop++) {
    if (!target || !/^https?:$/.test(target.protocol)) return failed('Not a web address');
    if (!may_reach(target)) {
      refused_calls.push(`${sent.method} ${target.href}`);
      log('http', `This home does not call ${target.host}`);
      return failed('Not reachable from this home');
    }
    const answer = await one_request(target, sent, signal);
    const next = answer.code >= 300 && answer.code < 400 && answer.location;
    if (!next) return { code: answer.code, body: answer.body, error: answer.error };
    const from = target;
    target = URL.parse(next, from);
    sent = after_redirect(sent, answer.code, target?.origin === from.origin);
  }
  return failed('Too many redirects');
}

const failed = (error: string): HttpResult => ({ code: 0, body: '', error });

type Sent = { method: string; body: string | null; headers: Record<string, string> };

function header_record(lines: string[], basic?: string | null): Record<string, string> {
  const headers: Record<string, string> = { 'User-Agent': 'Kavro/2.0' };
  for (const line of lines) {
    const at = line.indexOf(':');
    if (at > 0) headers[line.slice(0, at).trim()] = line.slice(at + 1).trim();
  }
  if (basic) headers.Authorization = `Basic ${Buffer.from(basic).toString('base64')}`;
  return headers;
}

function after_redirect(sent: Sent, code: number, same_site: boolean): Sent {
  const keeps_method = code === 307 || code === 308 || sent.method === 'GET';
  const headers = Object.fromEntries(
    Object.entries(sent.headers).filter(
      ([name]) =>
        (same_site || !/^(authorization|cookie)$/i.test(name)) && (keeps_method || !/^content-/i.test(name)),
    ),
  );
  return keeps_method ? { ...sent, headers } : { method: 'GET', body: null, headers };
}

type Received = HttpResult & { location?: string };

function one_request(target: URL, sent: Sent, signal: AbortSignal): Promise<Received> {
  return new Promise((done) => {
    const fail = (error: Error) => done(failed(error.name === 'TimeoutError' ? 'Timed out' : error.message));
    const options: RequestOptions = { method: sent.method, headers: sent.headers, agent: false, signal };
    let call: ClientRequest;
    try {
      call = (target.protocol === 'https:' ? https_request : http_request)(target, options);
    } catch (error) {
      return fail(error as Error);
    }
    const connecting = setTimeout(
      () => call.destroy(new Error(`No connection within ${CONNECT_SECONDS} seconds`)),
      CONNECT_SECONDS * 1000,
    );
    const connected = target.protocol === 'https:' ? 'secureConnect' : 'connect';
    call.once('socket', (socket) => socket.once(connected, () => clearTimeout(connecting)));
    call.once('close', () => clearTimeout(connecting));
    call.once('error', (error) => fail((signal.reason as Error | undefined) ?? error));
    call.once('response', (answer) => read(answer).then(done, fail));
    // A call whose other side switches protocols ends with this event and no other.
    call.once('upgrade', (_answer, socket) => {
      socket.destroy();
      fail(new Error('No answer, but another protocol'));
    });
    call.end(sent.body ?? undefined);
  });
}

async function read(answer: IncomingMessage): Promise<Received> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of answer) {
    size += part.length;
    if (size > LARGEST_ANSWER) throw new Error('The answer is too large');
    parts.push(part);
  }
  const body = Buffer.concat(parts).toString('utf8');
  return { code: answer.statusCode ?? 0, body, error: '', location: answer.headers.location };
}

type Json = Record<string, unknown> | unknown[];

/** An answer that is a JSON object or list; null for anything else, whatever the HTTP status. */
export function decoded(result: HttpResult): Json | null {
  const value = read_json(result.body);
  return typeof value === 'object' ? (value as Json | null) : null;
}

const JSON_TYPES = ['Content-Type: application/json', 'Accept: application/json'];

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
  decoded(await http_call('GET', address, null, ['Accept: application/json', ...headers], timeout));

export const http_get_text = async (address: string, timeout = 30) =>
  (await http_call('GET', address, null, [], timeout)).body;
