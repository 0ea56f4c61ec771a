import { open_companies } from '../../simulators/companies.ts';
import { type Simulators, start_simulators } from '../../simulators/main.ts';
import { RechargeProviders } from '../../simulators/recharge-provider.ts';
import { World } from '../../simulators/world.ts';
import { SIMULATED_PROVIDERS } from '../demo/providers.ts';

/** Where a demo home finds its outside world. */
export type OutsideWorld = { url: string; mail_port: number };

/** Starts the simulated companies, which report to the service at this address. */
export async function start_outside_world(service: string, port = 0, mail_port = 0): Promise<Simulators> {
  const simulators = await start_simulators({ port, mail_port, service });
  for (const [provider, id] of Object.entries(SIMULATED_PROVIDERS))
    simulators.callback_at(provider, `/portal_api/callback.php/${id}`);
  return simulators;
}

/** The base address of every simulated company, by its name. */
export function company_addresses(simulators: string): Record<string, string> {
  const companies = open_companies(new World(), new RechargeProviders(() => {}));
  const whole = companies.filter(({ address }) => address.endsWith('/'));
  return Object.fromEntries(whole.map(({ name, address }) => [name, simulators + address]));
}
