import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { SIMULATORS } from './companies.ts';
import {
  address_of,
  base_addresses,
  type Company,
  call_of,
  find_company,
  type Simulator,
} from './company.ts';
import { type Desk, serve_desk } from './desk.ts';
import { start_mail_server } from './mail.ts';
import { page } from './page.ts';
import { type Answer, bytes, deliver, read_visit, redirect, refuse, send, type Visit } from './visit.ts';
import { World } from './world.ts';

export interface Simulators {
  /** The address of the page, below which every company lives. */
  url: string;
  mail_port: number;
  /** The companies' base addresses, by the names that the service's settings have for them. */
  addresses: Record<string, string>;
  /** Posts to a control, such as "/next", and gives its answer. A refusal is thrown. */
  control(path: string, fields?: Record<string, unknown>): Promise<unknown>;
  stop(): Promise<void>;
}

export interface SimulatorOptions {
  /** Any free ports when missing. */
  port?: number;
  mail_port?: number;
  host?: string;
  /** The base address of the service, for callback addresses that are only a path. */
  service?: string;
  /** Where companies keep what outlives a restart. */
  folder?: string;
  /** Devices listen at fixed ports, of which a computer has few. */
  devices?: boolean;
  simulators?: Simulator[];
}

const FILES = new Map([
  ['/page.css', 'text/css'],
  ['/page.js', 'text/javascript'],
]);

/** Of an upload the list of calls keeps the beginning. */
const BODY_KEPT = 100_000;

async function serve_page(desk: Desk, { path, fields }: Visit): Promise<Answer | undefined> {
  if (path === '/') return page(desk, fields.about);
  const type = FILES.get(path);
  return type ? bytes(await readFile(join(import.meta.dirname, path)), type) : undefined;
}

async function serve_company(
  world: World,
  company: Company,
  visit: Visit,
  url: string,
  response: ServerResponse,
) {
  const shown = await company.page?.(visit);
  if (shown || !company.answer) return send(response, shown ?? refuse('No such address', 404));
  const [provider = company.name] = company.name.split('/');
  const body = visit.body.slice(0, BODY_KEPT);
  world.calls.add({ provider, method: visit.method, url, body, at: new Date().toISOString() });
  const choice =
    world.take_choice(`${company.name}/${call_of(company, visit)}`) ?? world.take_choice(company.name);
  const answer = await company.answer({ ...visit, choice });
  deliver(response, answer, 'manner' in answer ? answer.manner : choice);
}

async function serve(desk: Desk, request: IncomingMessage, response: ServerResponse) {
  const { url = '/' } = request;
  const visit = await read_visit(request, new URL(url, 'http://simulators'));
  const { method, path, fields, headers } = visit;
  const company = find_company(desk.companies, path);
  if (company) {
    const below = { ...visit, path: path.slice(address_of(company).length) };
    return serve_company(desk.world, company, below, url, response);
  }
  const answer =
    (await serve_desk(desk, `${method} ${path}`, fields)) ??
    (method === 'GET' ? await serve_page(desk, visit) : undefined) ??
    refuse('No such address', 404);
  // A form that was sent without the page's script leads back to the page.
  const from_form = method === 'POST' && headers.accept?.includes('text/html');
  send(response, from_form && !answer.headers?.location ? redirect('/') : answer);
}

export async function start_simulators(options: SimulatorOptions): Promise<Simulators> {
  const { port = 0, mail_port = 0, host = 'localhost', service = '', folder, devices = false } = options;
  const server = createServer().listen(port, host);
  // A connection that closes while the next order is on its way would lose that order.
  server.keepAliveTimeout = 120_000;
  await once(server, 'listening');
  const url = `http://${host}:${(server.address() as AddressInfo).port}`;
  const world = new World({ url, service, folder, devices });
  const opening = Promise.all((options.simulators ?? SIMULATORS).map((open) => open(world)));
  server.on('request', (request, response) => {
    opening
      .then((opened) => serve({ world, companies: opened.flat() }, request, response))
      .catch((error: Error) => {
        if (response.headersSent) response.destroy();
        else send(response, refuse(error.message, 500));
      });
  });
  const companies = (await opening).flat();
  const mail = await start_mail_server(world, mail_port, host);
  return {
    url,
    mail_port: mail.port,
    addresses: base_addresses(companies, url),
    async control(path, fields = {}) {
      const response = await fetch(url + path, { method: 'POST', body: JSON.stringify(fields) });
      if (!response.ok) throw new Error(`The simulators refused ${path}: ${await response.text()}`);
      return response.json();
    },
    async stop() {
      world.stop();
      const closed = once(server, 'close');
      server.close();
      server.closeAllConnections();
      await Promise.all([closed, mail.stop(), ...companies.map((company) => company.stop?.())]);
    },
  };
}
