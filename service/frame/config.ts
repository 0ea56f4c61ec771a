import { existsSync, mkdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import type { Login } from '../database/connection.ts';
import { read_record } from './json.ts';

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

const text_of = (path: string): string => (existsSync(path) ? readFileSync(path, 'utf8') : '');

/** Read once for a process: a change of these two files needs a restart. */
function once_for_home<T>(read: (folder: string) => T): () => T {
  let known: { folder: string; value: T } | null = null;
  return () => {
    const folder = home_folder();
    if (known?.folder !== folder) known = { folder, value: read(folder) };
    return known.value;
  };
}

export const deployment = once_for_home((folder): Deployment => {
  const file = read_record(text_of(join(folder, 'site.json')));
  return {
    host: String(file.host ?? ''),
    public_base: String(file.public_base ?? ''),
    multi: file.multi === true,
    behind_cloudflare: file.behind_cloudflare === true,
    front_servers: Array.isArray(file.front_servers) ? file.front_servers.map(String) : [],
    app_url: String(file.app_url ?? ''),
  };
});

/** The private configuration: the database login, secrets and the addresses of outside companies. */
export const local_config = once_for_home((folder) => read_record(text_of(join(folder, 'local.json'))));

export function db_credentials(): Login {
  const login = local_config().db as Partial<Login> | undefined;
  if (!login?.name || !login.user || !(login.host || login.socket))
    throw new Error('Database is not configured.');
  return login as Login;
}

/** The base address of an outside company: its real one, unless this home sends it elsewhere. */
export function outside(company: string, usual = ''): string {
  const addresses = local_config().addresses as Record<string, unknown> | undefined;
  return String(addresses?.[company] ?? usual).replace(/\/$/, '');
}

export const media_folder = (): string => join(home_folder(), 'media');

/** The path of a private data file. An older release kept some of them among the public pictures. */
export function data_file(name: string): string {
  const path = join(home_folder(), 'private', name);
  const old = join(media_folder(), name);
  if (existsSync(old)) {
    mkdirSync(dirname(path), { recursive: true, mode: 0o755 });
    if (existsSync(path)) rmSync(old, { force: true });
    else renameSync(old, path);
  }
  return path;
}
