import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Login } from '../database/connection.ts';

/** What a home without a configuration is made of. */
export interface DemoHome {
  port: number;
  simulators_port: number;
  db: Login;
}

/** Makes the folder with its places. Only its owner can list it; the database's user passes through. */
export function make_home_folder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o711 });
  mkdirSync(join(folder, 'private'), { recursive: true, mode: 0o700 });
  mkdirSync(join(folder, 'media'), { recursive: true });
}

/** True for a new home and for one that an earlier start filled with the demo world. */
export function is_demo_home(folder: string): boolean {
  const file = join(folder, 'local.json');
  return !existsSync(file) || JSON.parse(readFileSync(file, 'utf8')).demo === true;
}

/** The two settings files of a demo home. Every outside company is reached at the simulators, and nobody else. */
export function write_demo_settings(folder: string, { port, simulators_port, db }: DemoHome): void {
  const simulators = `http://localhost:${simulators_port}`;
  const site = {
    host: 'localhost',
    public_base: `http://localhost:${port}/portal_api`,
    multi: true,
  };
  const local = {
    demo: true,
    db,
    simulators,
    reach_only: [`${simulators}/`, `http://localhost:${port}/`],
  };
  write_settings(join(folder, 'site.json'), site);
  write_settings(join(folder, 'local.json'), local);
}

export const write_settings = (file: string, content: object): void =>
  writeFileSync(file, `${JSON.stringify(content, null, 2)}\n`, { mode: 0o600 });
