import { Resolver } from 'node:dns/promises';
import { isIP } from 'node:net';
import ipaddr from 'ipaddr.js';
import { local_config } from './config.ts';

export type Barred = 'unknown host' | 'internal address';

/** Where a call to a host goes, or why it goes nowhere. */
export type Destination = { ip: string } | { barred: Barred };

const GLOBAL_IPV6 = ipaddr.parseCIDR('2000::/3');

/** Not private, not reserved, and no IPv4 address in one of its IPv6 disguises. */
function is_public_ip(text: string): boolean {
  if (!isIP(text) || !ipaddr.isValid(text)) return false;
  const ip = ipaddr.parse(text);
  return ip.range() === 'unicast' && (ip.kind() === 'ipv4' || ip.match(GLOBAL_IPV6));
}

/** Not the system's look-up: a stranger's slow name server would hold the threads that all other calls need. */
async function ips_of(name: string): Promise<string[]> {
  if (/(^|\.)localhost\.?$/i.test(name)) return ['127.0.0.1'];
  // A home that calls nobody outside asks no name server either.
  if (local_config().reach_only) return [];
  return new Resolver({ timeout: 2000, tries: 2 }).resolve4(name);
}

/** For an address that somebody else chose: it must not lead into our own network, by any of its host's addresses. */
export async function public_address(host: string, resolve = ips_of): Promise<Destination> {
  const bare = host.replace(/^\[(.*)\]$/, '$1');
  const ips = isIP(bare) ? [bare] : await resolve(bare).catch(() => []);
  if (!ips[0]) return { barred: 'unknown host' };
  return ips.every(is_public_ip) ? { ip: ips[0] } : { barred: 'internal address' };
}
