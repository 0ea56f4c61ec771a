import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { open_companies } from '../../simulators/companies.ts';
import { type Simulators, start_simulators } from '../../simulators/main.ts';
import { RechargeProviders } from '../../simulators/recharge-provider.ts';
import { World } from '../../simulators/world.ts';
import type { Login } from '../database/connection.ts';
import { SIMULATED_PROVIDERS } from '../demo/providers.ts';
import { type OutsideWorld, write_private } from './home.ts';

/** Starts the simulated companies, which report to the service at this address. */
export async function start_outside_world(service: string, port = 0, mail_port = 0): Promise<Simulators> {
  const simulators = await start_simulators({ port, mail_port, service });
  for (const [provider, id] of Object.entries(SIMULATED_PROVIDERS))
    simulators.callback_at(provider, `/portal_api/callback.php/${id}`);
  return simulators;
}

/**
 * The settings of a demo home: every outside company is reached at the simulators, and nobody else.
 * What somebody added to them stays.
 */
export function write_demo_settings(
  folder: string,
  port: number,
  { url: simulators, mail_port }: OutsideWorld,
  db: Login,
): void {
  const url = `http://localhost:${port}`;
  const write = (name: string, settings: object) => {
    const file = join(folder, name);
    const present = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
    write_private(file, { ...present, ...settings });
  };
  write('site.json', {
    host: 'localhost',
    public_base: `${url}/portal_api`,
    multi: true,
  });
  write('local.json', {
    demo: { url: simulators, mail_port },
    db,
    addresses: company_addresses(simulators),
    reach_only: [`${simulators}/`, `${url}/`],
  });
}

/** The companies whose base address is a setting; those of the recharge providers stand in the database. */
function company_addresses(simulators: string): Record<string, string> {
  const companies = open_companies(new World(), new RechargeProviders(() => {}));
  const with_base = companies.filter(({ address }) => address.endsWith('/'));
  return Object.fromEntries(with_base.map(({ name, address }) => [name, simulators + address]));
}
