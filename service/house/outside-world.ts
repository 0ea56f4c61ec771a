import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type SimulatorOptions, type Simulators, start_simulators } from '../../simulators/main.ts';
import type { Login } from '../database/connection.ts';
import { SIMULATED_PROVIDERS } from '../demo/providers.ts';
import { demo_settings } from '../demo/world.ts';
import { forget_config } from '../frame/config.ts';
import { write_private } from './home.ts';

/** Starts the simulated companies of a home, which report to the service at this address. */
export async function start_outside_world(
  home: string,
  service: string,
  options: SimulatorOptions = {},
): Promise<Simulators> {
  const simulators = await start_simulators({ ...options, service, folder: join(home, 'outside') });
  for (const [provider, id] of Object.entries(SIMULATED_PROVIDERS))
    await simulators.control('/settings', { provider, callback: `/portal_api/callback.php/${id}` });
  return simulators;
}

/**
 * The settings of a demo home: every outside company is reached at the simulators, and nobody else.
 * What somebody added to them stays.
 */
export function write_demo_settings(home: string, url: string, simulators: Simulators, db: Login): void {
  const write = (name: string, settings: object) => {
    const file = join(home, name);
    const present = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
    write_private(file, { ...present, ...settings });
  };
  write('site.json', {
    host: 'localhost',
    public_base: `${url}/portal_api`,
    multi: true,
  });
  write('local.json', {
    ...demo_settings(),
    demo: { url: simulators.url, mail_port: simulators.mail_port },
    db,
    addresses: simulators.addresses,
    reach_only: [`${simulators.url}/`, `${url}/`],
  });
  forget_config();
}

/** The text with every address of one local port at another, also where it stands inside a query. */
export const moved = (text: string, from: string, to: string): string =>
  text.replace(new RegExp(`(?<=localhost(?::|%3A))${new URL(from).port}(?!\\d)`, 'g'), new URL(to).port);
