import { copyFileSync, existsSync, mkdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import ipaddr from 'ipaddr.js';
import type { Login } from '../database/connection.ts';
import { is_record, read_json } from './json.ts';
import { log } from './log.ts';

/** Which domain this installation serves, and behind what. */
export type Deployment = {
  host: string;
  /** Public address of the endpoints; empty: made from the host. */
  public_base: string;
  /** Serve white-label domains too. */
  multi: boolean;
  behind_cloudflare: boolean;
  /** Addresses or ranges whose X-Forwarded-For is believed. */
  front_servers: string[];
  /** Public address of the app, when it is not beside the endpoints. */
  app_url: string;
};

/** Everything that an installation keeps lies in one folder. */
export const home_folder = (): string => resolve(process.env.KAVRO_HOME ?? 'home');

export const deployment = read_once((folder): Deployment => {
  const file = written_by_hand(join(folder, 'site.json'));
  return {
    host: String(file.host ?? ''),
    public_base: web_address('public_base', file.public_base),
    multi: file.multi === true,
    behind_cloudflare: file.behind_cloudflare === true,
    front_servers: Array.isArray(file.front_servers) ? file.front_servers.map(front_server) : [],
    app_url: web_address('app_url', file.app_url),
  };
});

/** The private configuration: the database login, secrets and the addresses of outside companies. */
export const local_config = read_once((folder) => written_by_hand(join(folder, 'local.json')));

/** How many processes answer. The rest of the processor is for the database. */
export const number_of_workers = (): number =>
  Number(local_config().workers ?? Math.max(2, availableParallelism() - 2));

/** An older portal works on the same database: its tables, its rows and the forms that it reads are not ours to change. */
export const has_older_portal = (): boolean => local_config().shared_database === true;

let edition = 0;

/** For a demo, which writes both files at its start. */
export function forget_config(): void {
  edition += 1;
}

/** Sets the home of this process and of those that it starts, where `--home` names one. */
export function choose_home(home: string | undefined): void {
  if (!home) return;
  process.env.KAVRO_HOME = resolve(home);
  forget_config();
}

/** Read once for a process: a change of these two files needs a restart. */
function read_once<T>(read: (folder: string) => T): () => T {
  let known: { edition: number; value: T } | undefined;
  return () => {
    if (known?.edition !== edition) known = { edition, value: read(home_folder()) };
    return known.value;
  };
}

/** A file that the operator writes. A slip of the pen in it must not pass for settings that he left out. */
function written_by_hand(path: string): Record<string, unknown> {
  if (!existsSync(path)) return {};
  const content = read_json(readFileSync(path, 'utf8'));
  if (!is_record(content)) throw new Error(`${path} is no valid JSON object.`);
  return content;
}

function front_server(address: unknown): string {
  const text = String(address);
  if (ipaddr.isValid(text) || ipaddr.isValidCIDR(text)) return text;
  throw new Error(`site.json: "${text}" in front_servers is no address and no range of them.`);
}

function web_address(name: string, address: unknown = ''): string {
  const text = String(address);
  if (text === '' || /^https?:\/\/[^/]/.test(text)) return text;
  throw new Error(`site.json: "${text}" in ${name} is no web address.`);
}

export function db_credentials(): Login {
  const login = local_config().db as Partial<Login> | undefined;
  if (!login?.name || !login.user || !(login.host || login.socket))
    throw new Error('Database is not configured: "db" in local.json needs a host, a user and a name.');
  return login as Login;
}

/** The base address of an outside company: its real one, unless this home sends it elsewhere. */
export function outside(company: string, usual = ''): string {
  const addresses = local_config().addresses as Record<string, unknown> | undefined;
  return String(addresses?.[company] ?? usual).replace(/\/$/, '');
}

export const media_folder = (): string => join(home_folder(), 'media');

/** The path of a private data file. */
export function data_file(name: string): string {
  take_from_public(name);
  return private_file(name);
}

const private_file = (name: string): string => join(home_folder(), 'private', name);

/** An older release kept some of the private files among the public pictures. */
export function take_from_public(name: string): void {
  const old = join(media_folder(), name);
  if (!existsSync(old)) return;
  const path = private_file(name);
  try {
    mkdirSync(dirname(path), { recursive: true, mode: 0o755 });
    if (!existsSync(path)) {
      // The pictures may lie on another disk, where nothing can be renamed to.
      copyFileSync(old, `${path}.draft`);
      renameSync(`${path}.draft`, path);
    }
    rmSync(old, { force: true });
  } catch (error) {
    log('config', error, `${old} is still public:`);
  }
}
