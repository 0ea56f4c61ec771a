import { createServer } from 'node:http';
import type { Socket } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import fastify, {
  type FastifyError,
  type FastifyInstance,
  type FastifyReply,
  type FastifyRequest,
} from 'fastify';
import { shown_caller } from './accounts/sign-in/shown-token.ts';
import { modules, other_addresses } from './endpoints.ts';
import { out, Page, refusal, written } from './frame/answer.ts';
import { number_of_workers } from './frame/config.ts';
import { end_runs } from './frame/cron.ts';
import { limited_crowd } from './frame/crowd.ts';
import { type Handler, is_for_servers } from './frame/endpoint.ts';
import { end_waiting_in } from './frame/http.ts';
import { action } from './frame/input.ts';
import { own } from './frame/json.ts';
import {
  client_neighbourhood,
  count_until,
  new_request,
  type PortalRequest,
  run_after_response,
  within,
} from './frame/request.ts';
import { switch_site } from './frame/site.ts';
import { asked } from './incoming.ts';

const HEADERS = {
  'X-Content-Type-Options': 'nosniff',
  'X-Frame-Options': 'DENY',
  'Referrer-Policy': 'no-referrer',
  'Cross-Origin-Resource-Policy': 'cross-origin',
  'Permissions-Policy': 'geolocation=(), camera=(), microphone=()',
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': 'Authorization, Content-Type, X-App-Token',
  'Access-Control-Allow-Methods': 'POST, GET, OPTIONS',
  'Content-Type': 'application/json; charset=utf-8',
  'Cache-Control': 'no-store',
};

const CROSS_ORIGIN = Object.keys(HEADERS).filter((name) => name.startsWith('Access-Control-'));

/** So long a client may take to send a request, as the app does with pictures on a weak line. Its answer may take longer. */
const SENDING_SECONDS = 900;

/** More than a front server passes on: a refusal would end the connection, which others use too. */
const HEADERS_BYTES = 32_768;

/** A phone that lost its connection while it was sending never ends its request. */
const SENDING_SECONDS_AT_STOP = 5;

/** Nor need a company ever answer a call that has no time limit. */
const WAITING_SECONDS_AT_STOP = 60;

/** A machine has 28,000 connections to one address, and its front server takes up to 10,000 of them for uploads. */
const CONNECTIONS = 18_000;
const ANSWERED = 1000;
const crowd = limited_crowd(ANSWERED);
/** From then on somebody's own line may be full of others. */
const MANY = 50;

/** So many refusals wait a little, for each holds one of those connections, which are for all processes together. */
const most_held_back = () => Math.min(2000, CONNECTIONS / number_of_workers() - ANSWERED);
let held_back = 0;

/** Whoever is refused at once would ask again at once, thousands of times a second. */
async function entered(caller: string): Promise<() => void> {
  try {
    return crowd.enter(caller);
  } catch (refusal) {
    if (held_back < most_held_back()) {
      held_back++;
      await sleep(2_000);
      held_back--;
    }
    throw refusal;
  }
}

/** The HTTP server with every address of the API. Closing it waits for answers and queued tasks. */
export async function make_server(): Promise<FastifyInstance> {
  const server = fastify({
    serverFactory: (handler) =>
      createServer(
        { requestTimeout: SENDING_SECONDS * 1000, keepAliveTimeout: 70_000, maxHeaderSize: HEADERS_BYTES },
        handler,
      ),
    clientErrorHandler: refuse_broken,
    // Who is already connected when the service stops still gets his answer.
    return503OnClosing: false,
    forceCloseConnections: 'idle',
  });
  const unfinished = new Set<Promise<void>>();
  const all_finished = async () => {
    while (unfinished.size > 0) await Promise.all(unfinished);
  };

  server.removeAllContentTypeParsers();
  // A body is read only when it is known who sends it and to whom.
  server.addContentTypeParser('*', (_request, _body, done) => done(null));

  // A provider's report counts, however it names its form. Only files need more than the name to be read.
  server.addHook('onRequest', async ({ headers }) => {
    const type = headers['content-type'];
    if (type !== undefined && !/^multipart\//i.test(type))
      headers['content-type'] = /^[\w-]+\/[\w.+-]+/.exec(type)?.[0] ?? 'application/octet-stream';
  });

  async function serve(
    call: FastifyRequest,
    reply: FastifyReply,
    handler: Handler,
    name: string,
    path: string[],
  ) {
    if (is_for_servers(handler)) for (const header of CROSS_ORIGIN) reply.removeHeader(header);
    const here = await asked(call, name, path);
    // Whoever is still sending needs no place: a stranger could take a quarter of an hour for it.
    if (crowd.size() >= MANY) here.shown_as = await within(here, shown_caller).catch(() => '');
    const end = await entered(here.shown_as || within(here, client_neighbourhood));
    const answering = within(here, () => answer(handler, here, reply));
    // Who hangs up early has bought all the same: his order goes on, and its messages leave after it.
    const answered = Promise.allSettled([answering, gone(reply)]);
    count_until(answered, here);
    answered.then(end);
    const tasks = answered.then(() => run_after_response(here));
    unfinished.add(tasks);
    tasks.finally(() => unfinished.delete(tasks));
    return answering;
  }

  const route = (address: string, handle: (call: FastifyRequest, reply: FastifyReply) => Promise<unknown>) =>
    server.all(address, async (call, reply) => {
      reply.headers(HEADERS);
      return call.method === 'OPTIONS' ? reply.code(204).send() : handle(call, reply);
    });

  for (const [address, handler] of Object.entries(other_addresses))
    route(address, (call, reply) =>
      serve(call, reply, handler, address, Object.values(call.params as Record<string, string>)),
    );

  route('/portal_api/*', async (call, reply) => {
    const [module = '', ...path] = call.url
      .replace(/^\/portal_api\//, '')
      .replace(/\?.*$/, '')
      .split('/');
    const name = module.replace(/\.php$/, '');
    const handler = module.endsWith('.php') ? own(modules, name) : undefined;
    if (!handler) return reply.code(is_private(module, path) ? 403 : 404).send();
    return serve(call, reply, handler, name, path.map(decodeURIComponent));
  });

  // What fails before a handler runs: a broken or oversized body.
  server.setErrorHandler<FastifyError>((error, _call, reply) => {
    const http = error.statusCode ?? 500;
    const answer = http < 500 ? out(false, error.message, null, { code: 'BAD_INPUT' }, http) : refusal(error);
    // An endpoint that has taken headers away does without them here too.
    if (!reply.hasHeader('X-Frame-Options')) reply.headers(HEADERS);
    return reply
      .code(answer.http)
      .type(HEADERS['Content-Type'])
      .send(written(answer, new_request({})));
  });

  // A connection that stayed open after its last answer would hold up the stop.
  let closing = false;
  server.addHook('preClose', async () => {
    closing = true;
    end_runs();
    end_waiting_in(WAITING_SECONDS_AT_STOP);
    const cut_off = () => all_finished().then(() => server.server.closeAllConnections());
    setTimeout(cut_off, SENDING_SECONDS_AT_STOP * 1000).unref();
  });
  server.addHook('onSend', async (_call, reply) => {
    if (closing) reply.header('connection', 'close');
  });

  server.addHook('onClose', all_finished);
  return server;
}

/**
 * Refuses what is no request. A front server shares the connection among its callers: hung up in the middle of one request,
 * it would fail the next one's, and count as a broken machine.
 */
function refuse_broken({ code }: Error & { code?: string }, socket: Socket): void {
  if (code === 'ECONNRESET' || !socket.writable) {
    socket.destroy();
    return;
  }
  const status = code === 'HPE_HEADER_OVERFLOW' ? '431 Request Header Fields Too Large' : '400 Bad Request';
  socket.on('error', () => {});
  socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`);
  // What is still on its way is read, or the system would answer it with a reset, which may overtake the answer.
  socket.resume();
  setTimeout(() => socket.destroy(), 1000).unref();
}

/** Resolves when the client has his answer, or will never have it. */
const gone = ({ raw }: FastifyReply): Promise<void> =>
  new Promise((done) => {
    if (raw.closed) done();
    else raw.once('close', done);
  });

/** Addresses at which an older portal kept its own files. Three of them it did not admit to. */
const is_private = (module: string, [file = '']: string[]): boolean =>
  module.startsWith('_') || (module === 'lib' && !/^(tez|resend|hubrech)\.php$/.test(file));

async function answer(handler: Handler, here: PortalRequest, reply: FastifyReply): Promise<FastifyReply> {
  try {
    // Without a database the main site stays in place, and the handler fails with its proper message.
    await switch_site().catch(() => {});
    const result = await handler();
    if (result instanceof Page) return reply.code(result.http).headers(result.headers).send(result.body);
    return reply.code(result.http).send(written(result, here));
  } catch (error) {
    const result = refusal(error, `${here.module} ${action()}`.trim());
    return reply.code(result.http).send(written(result, here));
  }
}
