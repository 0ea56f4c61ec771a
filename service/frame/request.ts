import { AsyncLocalStorage } from 'node:async_hooks';
import type { IncomingHttpHeaders } from 'node:http';
import ipaddr from 'ipaddr.js';
import { type Task, with_tasks } from '../database/after.ts';
import { as_one_reader } from '../database/reports.ts';
import { type Deployment, deployment } from './config.ts';
import { log } from './log.ts';

export type SentFile = { name: string; bytes: Buffer };

/** Everything that belongs to one request; requests share the process and nothing else. */
export type PortalRequest = {
  /** The endpoint's name, such as "wallet". */
  module: string;
  /** What follows the endpoint in the address: callback.php/101/key gives ["101", "key"]. */
  path: string[];
  /** What follows the "?" of the address, as it came. */
  query: string;
  method: string;
  headers: IncomingHttpHeaders;
  /** The body as it came, for signatures. */
  raw: Buffer;
  fields: Record<string, unknown>;
  files: Record<string, SentFile>;
  /** The address that the connection comes from: a front server's, where there is one. */
  remote: string;
  /** The deployment as this request sees it: a white-label domain changes it. */
  deployment: Deployment;
  remembered: Map<string, unknown>;
  /** What a staff member may not see is taken out of his answers. */
  staff_filter: ((body: Record<string, unknown>) => Record<string, unknown>) | null;
  /** Who is signed in, once it is known; else 0. */
  account: number;
  /** The same, unless the office asks. His lists wait for one another. */
  member: number;
  /** He is a shop or distributor: his lists are short, and wait behind no large report. */
  small: boolean;
  tasks: Task[];
};

const current = new AsyncLocalStorage<PortalRequest>();

/** Nothing where the house itself works, as at its start. */
export const find_request = (): PortalRequest | undefined => current.getStore();

export function request(): PortalRequest {
  const here = find_request();
  if (!here) throw new Error('Outside a request');
  return here;
}

export const new_request = (of: Partial<PortalRequest>): PortalRequest => ({
  module: '',
  path: [],
  query: '',
  method: 'POST',
  headers: {},
  raw: Buffer.alloc(0),
  fields: {},
  files: {},
  remote: '127.0.0.1',
  deployment: { ...deployment() },
  remembered: new Map(),
  staff_filter: null,
  account: 0,
  member: 0,
  small: false,
  tasks: [],
  ...of,
});

export const within = <T>(of: PortalRequest, work: () => T): T =>
  current.run(of, () => as_one_reader(false, () => with_tasks(of.tasks, work), of));

/** Does the work as a request of its own that no client made, its queued tasks included. */
export async function as_request<T>(work: () => Promise<T>, of: Partial<PortalRequest> = {}): Promise<T> {
  const made = new_request(of);
  try {
    return await within(made, work);
  } finally {
    await run_after_response(made);
  }
}

/** Runs the queued tasks one after another; one that fails does not stop the next. */
export async function run_after_response(of: PortalRequest): Promise<void> {
  if (of.tasks.length === 0) return;
  await within(of, async () => {
    for (let task = of.tasks.shift(); task; task = of.tasks.shift())
      try {
        await task();
      } catch (error) {
        log('portal_api', error, `${of.module || 'job'} after_response:`);
      }
  });
}

/** What `read` gives, read at most once in a request. */
export function per_request<T>(key: string, read: () => T): T {
  const { remembered } = request();
  if (!remembered.has(key)) remembered.set(key, read());
  return remembered.get(key) as T;
}

export const header = (name: string): string => {
  const value = request().headers[name.toLowerCase()];
  return (Array.isArray(value) ? value[0] : value) ?? '';
};

/** IPv4 addresses that arrive in the IPv6 form become plain ones, so that lists and limits know them. */
export const plain_address = (text: string): string | null =>
  text && ipaddr.isValid(text.trim()) ? ipaddr.process(text.trim()).toString() : null;

const believed = (address: string, ranges: string[]) =>
  ranges.some((range) => {
    const one = ipaddr.process(address);
    if (!range.includes('/')) return plain_address(range) === address;
    const [network, bits] = ipaddr.parseCIDR(range);
    return network.kind() === one.kind() && one.match(network, bits);
  });

const unnamed = new Set<string>();

/** Nobody else forwards visitors from so near. Without a word, all that come by it would share one caller's limits. */
function tell_of_front_server(address: string): void {
  if (unnamed.has(address) || !/^(private|loopback|uniqueLocal)$/.test(ipaddr.parse(address).range())) return;
  unnamed.add(address);
  log('house', `All visitors by ${address} count as one: site.json does not name it among front_servers.`);
}

/** The caller's address. Headers count only from the front servers that the deployment names. */
export function client_ip(): string {
  const { deployment, remote } = request();
  const cloudflare = deployment.behind_cloudflare && plain_address(header('cf-connecting-ip'));
  if (cloudflare) return cloudflare;
  let caller = plain_address(remote) ?? '0.0.0.0';
  const forwarded = header('x-forwarded-for');
  if (forwarded && !believed(caller, deployment.front_servers)) tell_of_front_server(caller);
  for (const hop of forwarded.split(',').reverse()) {
    // Some front servers add the port. Whatever stands before an entry that cannot be read is the caller's own word.
    const named = plain_address(hop.trim().replace(/^(?:([\d.]+)|\[(.+)\]):\d+$/, '$1$2'));
    if (!named || !believed(caller, deployment.front_servers)) break;
    caller = named;
  }
  return caller;
}

/** Whose an address is: who has an IPv6 line has a whole network of addresses to call from, four groups long. */
function network_of(address: string): string {
  if (!ipaddr.isValid(address)) return address;
  const caller = ipaddr.parse(address);
  return caller.kind() === 'ipv4' ? caller.toString() : caller.toNormalizedString().split(':', 4).join(':');
}

/** The caller for limits. */
export const client_network = (): string => network_of(client_ip());

/** Whether the caller is near this address: a phone, or a router that starts anew, mostly gets another one of them. */
export function is_near(address: string): boolean {
  const [here, there] = [client_ip(), address].map((one) => network_of(one).replace(/\.\d+$/, ''));
  return here === there;
}
