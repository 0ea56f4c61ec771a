import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Callbacks } from './callbacks.ts';
import { find_company, open_companies } from './companies.ts';
import { type Desk, serve_desk } from './desk.ts';
import { start_mail_server } from './mail.ts';
import { page } from './page.ts';
import { RechargeProviders } from './recharge-provider.ts';
import { type Answer, deliver, json, read_body, read_fields, send } from './visit.ts';
import { World } from './world.ts';

export interface Simulators {
  /** The address of the page, below which every company lives. */
  url: string;
  mail_port: number;
  /** Where a recharge provider ("one", "two", "three") reports the end of its orders. */
  callback_at(provider: string, url: string): void;
  stop(): Promise<void>;
}

interface SimulatorOptions {
  /** 0 takes any free port. */
  port: number;
  /** The base address of the service, for callback addresses that are only a path. */
  service?: string;
  mail_port?: number;
  host?: string;
}

const PAGE_HEADERS = {
  'content-type': 'text/html; charset=utf-8',
  'content-security-policy': "default-src 'self'; img-src data:; frame-ancestors 'none'",
};

const FILES = new Map([
  ['/page.css', 'text/css'],
  ['/page.js', 'text/javascript'],
]);

async function serve_page(desk: Desk, url: URL): Promise<Answer | undefined> {
  if (url.pathname === '/') {
    return { headers: PAGE_HEADERS, body: page(desk, url.searchParams.get('about') ?? '') };
  }
  const type = FILES.get(url.pathname);
  if (!type) return undefined;
  return {
    headers: { 'content-type': type },
    body: await readFile(join(import.meta.dirname, url.pathname), 'utf8'),
  };
}

async function serve(desk: Desk, request: IncomingMessage, response: ServerResponse) {
  const { method = 'GET', headers, url: address = '/' } = request;
  const url = new URL(address, 'http://simulators');
  const body = await read_body(request);
  const fields = read_fields(url, body);
  const company = find_company(desk.companies, url.pathname);
  if (company) {
    const [provider = company.name] = company.name.split('/');
    desk.world.calls.add({ provider, method, url: address, body, at: new Date().toISOString() });
    const choice = desk.world.take_choice(company.name);
    const path = url.pathname.slice(company.address.length);
    const answer = company.answer({ method, path, fields, body, headers, choice });
    return deliver(response, answer, 'manner' in answer ? answer.manner : choice);
  }
  const answer =
    (await serve_desk(desk, `${method} ${url.pathname}`, fields)) ??
    (method === 'GET' ? await serve_page(desk, url) : undefined) ??
    json({ error: 'No such address' }, 404);
  // A form that was sent without the page's script leads back to the page.
  const from_form = method === 'POST' && headers.accept?.includes('text/html');
  send(response, from_form ? { status: 303, headers: { location: '/' }, body: '' } : answer);
}

export async function start_simulators(options: SimulatorOptions): Promise<Simulators> {
  const { port, service = '', mail_port = 0, host = 'localhost' } = options;
  const world = new World();
  const providers: RechargeProviders = new RechargeProviders((order, times) => callbacks.plan(order, times));
  const callbacks = new Callbacks(service, providers);
  const desk: Desk = { world, providers, callbacks, companies: open_companies(world, providers) };
  const server = createServer((request, response) => {
    serve(desk, request, response).catch((error: Error) => {
      if (response.headersSent) response.destroy();
      else send(response, json({ error: error.message }, 500));
    });
  });
  // A connection that closes while the next order is on its way would lose that order.
  server.keepAliveTimeout = 120_000;
  server.listen(port, host);
  await once(server, 'listening');
  const mail = await start_mail_server(world, mail_port, host);
  return {
    url: `http://${host}:${(server.address() as AddressInfo).port}`,
    mail_port: mail.port,
    callback_at(provider, url) {
      callbacks.set_habit(provider, { address: url });
    },
    async stop() {
      callbacks.stop();
      const closed = once(server, 'close');
      server.close();
      server.closeAllConnections();
      await Promise.all([closed, mail.stop()]);
    },
  };
}
