import type { Connection } from 'mariadb';
import { SERVICES } from '../../contract/services.ts';
import type { Simulators } from '../../simulators/main.ts';
import { joined } from '../frame/endpoint.ts';
import { stored_pin } from '../frame/passwords.ts';
import { as_request } from '../frame/request.ts';
import { services_store } from '../frame/switches.ts';
import { type DemoAccount, make_accounts } from './accounts.ts';
import type { DemoFacts } from './part.ts';
import { DEMO_PARTS } from './parts.ts';
import { make_plans } from './plans.ts';
import { make_providers, make_services } from './providers.ts';
import { make_bank_accounts, make_sites } from './sites.ts';

const HOST = 'localhost';

/** What the rooms add to a demo's `local.json`. */
export const demo_settings = (): Record<string, unknown> =>
  joined(Object.fromEntries(Object.entries(DEMO_PARTS).map(([name, { settings = {} }]) => [name, settings])));

/** A service that no room can show from end to end is off. */
export const NOTHING_ON = Object.fromEntries(Object.keys(SERVICES).map((key) => [key, false]));

/**
 * Fills a database that has nothing but its tables, and the home folder beside it. The service's own connections
 * are open, and `url` is where it will answer.
 */
export async function make_demo_world(
  connection: Connection,
  url: string,
  simulators: Simulators,
): Promise<DemoFacts> {
  const facts: DemoFacts = { accounts: await make_chain(connection, simulators) };
  const account = (name: string) => {
    const found = facts.accounts.find(({ username }) => username === name);
    if (!found) throw new Error(`The demo has no account ${name}.`);
    return found;
  };
  const parts = Object.values(DEMO_PARTS);
  const on = parts.flatMap(({ services = [] }) => services);
  await services_store(Object.fromEntries(on.map((key) => [key, true])));
  for (const { fill } of parts) if (fill) await as_request(() => fill({ url, simulators, facts, account }));
  return facts;
}

/** A chain of accounts that can sell from the first second. */
async function make_chain(connection: Connection, { url, mail_port }: Simulators): Promise<DemoAccount[]> {
  await connection.beginTransaction();
  try {
    await make_plans(connection);
    const { accounts, ids } = await make_accounts(connection, HOST, stored_pin);
    await make_sites(connection, HOST, ids, { host: HOST, port: mail_port });
    await make_bank_accounts(connection);
    await make_providers(connection, url);
    await make_services(connection, url);
    await connection.commit();
    return accounts;
  } catch (error) {
    await connection.rollback();
    throw error;
  }
}
