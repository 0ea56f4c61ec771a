import { createServer } from 'node:http';
import fastify, {
  type FastifyError,
  type FastifyInstance,
  type FastifyReply,
  type FastifyRequest,
} from 'fastify';
import { lines } from './database/turns.ts';
import { modules, other_addresses, UPLOAD_MB } from './endpoints.ts';
import { out, Page, refusal, written } from './frame/answer.ts';
import { read_body, read_input } from './frame/body.ts';
import { end_runs } from './frame/cron.ts';
import { type Handler, is_for_servers } from './frame/endpoint.ts';
import { end_waiting_in } from './frame/http.ts';
import { action } from './frame/input.ts';
import { own } from './frame/json.ts';
import { new_request, type PortalRequest, run_after_response, within } from './frame/request.ts';
import { bearer_token } from './frame/session.ts';
import { switch_site } from './frame/site.ts';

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

/** A phone that lost its connection while it was sending never ends its request. */
const SENDING_SECONDS_AT_STOP = 5;

/** Nor need a company ever answer a call that has no time limit. */
const WAITING_SECONDS_AT_STOP = 60;

/** A page asks for a dozen things at once, a program for hundreds: so many calls of one account are answered at a time. */
const ten_at_a_time = lines(10);

/** The HTTP server with every address of the API. Closing it waits for answers and queued tasks. */
export async function make_server(): Promise<FastifyInstance> {
  const server = fastify({
    serverFactory: (handler) =>
      createServer({ requestTimeout: SENDING_SECONDS * 1000, keepAliveTimeout: 70_000 }, handler),
    // Who is already connected when the service stops still gets his answer.
    return503OnClosing: false,
    forceCloseConnections: 'idle',
  });
  const unfinished = new Set<Promise<void>>();
  const all_finished = async () => {
    while (unfinished.size > 0) await Promise.all(unfinished);
  };

  server.removeAllContentTypeParsers();
  // Each module takes bodies of its own size.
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
    const answering = within(here, () => in_turn(() => answer(handler, here, reply)));
    // Who hangs up early has bought all the same: his order goes on, and its messages leave after it.
    const tasks = Promise.allSettled([answering, gone(reply)]).then(() => run_after_response(here));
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

/** Resolves when the client has his answer, or will never have it. */
const gone = ({ raw }: FastifyReply): Promise<void> =>
  new Promise((done) => {
    if (raw.closed) done();
    else raw.once('close', done);
  });

/** Addresses at which an older portal kept its own files. Three of them it did not admit to. */
const is_private = (module: string, [file = '']: string[]): boolean =>
  module.startsWith('_') || (module === 'lib' && !/^(tez|resend|hubrech)\.php$/.test(file));

async function asked(call: FastifyRequest, module: string, path: string[]): Promise<PortalRequest> {
  const raw = await read_body(call.raw, own(UPLOAD_MB, module) ?? 1);
  const query = call.url.replace(/^[^?]*\??/, '');
  const input = await read_input(new URLSearchParams(query), call.headers['content-type'] ?? '', raw);
  return new_request({
    ...input,
    module,
    path: path.filter(Boolean),
    query,
    method: call.method,
    headers: call.headers,
    raw,
    remote: call.raw.socket.remoteAddress ?? '',
  });
}

/** An account has one session, so its token names it. Partners show none, and have limits of their own. */
function in_turn<T>(work: () => Promise<T>): Promise<T> {
  const session = bearer_token();
  return session ? ten_at_a_time(session, work) : work();
}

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
