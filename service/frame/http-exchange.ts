import { type ClientRequest, request as http_request, type IncomingMessage } from 'node:http';
import { request as https_request, type RequestOptions } from 'node:https';
import { isIP, type LookupFunction } from 'node:net';
import type { Barred } from './public-address.ts';

/** What came of a call: `code` 0 and the reason when there was no answer. */
export type HttpResult = {
  code: number;
  body: string;
  /** The body as it came, for a picture or a document. */
  bytes: Buffer;
  error: string;
  /** False only when it is certain that the other side has received nothing. */
  connected: boolean;
  /** Why the address was not called, when `connect_to` was against it. */
  barred?: Barred;
};

export type Sent = { method: string; body: string | null; headers: Record<string, string> };

type Terms = { signal: AbortSignal; connect_seconds: number; largest: number; ip?: string };

type Received = HttpResult & { location?: string };

export const failed = (error: string, connected: boolean): HttpResult => ({
  code: 0,
  body: '',
  bytes: Buffer.alloc(0),
  error,
  connected,
});

/** The name still goes into the Host header and the certificate's check, but nobody is asked for it again. */
const always =
  (address: string): LookupFunction =>
  (_name, { all }, found) => {
    const family = isIP(address);
    process.nextTick(() => (all ? found(null, [{ address, family }]) : found(null, address, family)));
  };

/** One request and its answer, on a connection of their own. */
export function exchange(target: URL, sent: Sent, terms: Terms): Promise<Received> {
  const { signal, connect_seconds, largest, ip } = terms;
  const secure = target.protocol === 'https:';
  return new Promise((done) => {
    let connected = false;
    const fail = (error: Error) => done(failed(signal.aborted ? 'Timed out' : error.message, connected));
    const options: RequestOptions = { method: sent.method, headers: sent.headers, agent: false, signal };
    if (ip) options.lookup = always(ip);
    let call: ClientRequest;
    try {
      call = (secure ? https_request : http_request)(target, options);
    } catch (error) {
      return fail(error as Error);
    }
    const connecting = setTimeout(
      () => call.destroy(new Error(`No connection within ${connect_seconds} seconds`)),
      connect_seconds * 1000,
    );
    call.once('socket', (socket) =>
      // Ahead of the listener that writes the request, whose failure must not count as "never connected".
      socket.prependOnceListener(secure ? 'secureConnect' : 'connect', () => {
        connected = true;
        clearTimeout(connecting);
      }),
    );
    call.once('close', () => clearTimeout(connecting));
    call.on('error', fail);
    call.once('response', (answer) => read(answer, largest).then(done, fail));
    // A call whose other side switches protocols ends with this event and no other.
    call.once('upgrade', (_answer, socket) => {
      socket.destroy();
      fail(new Error('No answer, but another protocol'));
    });
    call.end(sent.body ?? undefined);
  });
}

async function read(answer: IncomingMessage, largest: number): Promise<Received> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of answer) {
    size += part.length;
    if (size > largest) throw new Error('The answer is too large');
    parts.push(part);
  }
  const bytes = Buffer.concat(parts);
  const { statusCode: code = 0, headers } = answer;
  return {
    code,
    body: bytes.toString('utf8'),
    bytes,
    error: '',
    connected: true,
    location: headers.location,
  };
}
