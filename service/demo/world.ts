import type { Connection } from 'mariadb';
import { type DemoAccount, type HashPin, make_accounts } from './accounts.ts';
import { make_plans } from './plans.ts';
import { make_providers, make_services } from './providers.ts';
import { type MailServer, make_bank_accounts, make_sites } from './sites.ts';

export type { DemoAccount };

type DemoOptions = {
  /** Base address of the simulated outside world, such as "http://localhost:8090". */
  simulators: string;
  /** The main site's host, without a port. */
  host: string;
  hash_pin: HashPin;
  /** The simulated mail server; without it no mail is sent. */
  mail?: MailServer;
};

/** Fills a database that has nothing but its tables: a chain of accounts that can sell from the first second. */
export async function make_demo_world(connection: Connection, options: DemoOptions): Promise<DemoAccount[]> {
  const { host, hash_pin, mail } = options;
  const simulators = options.simulators.replace(/\/$/, '');
  await connection.beginTransaction();
  try {
    await make_plans(connection);
    const { accounts, ids } = await make_accounts(connection, host, hash_pin);
    await make_sites(connection, host, ids, mail);
    await make_bank_accounts(connection);
    await make_providers(connection, simulators);
    await make_services(connection, simulators);
    await connection.commit();
    return accounts;
  } catch (error) {
    await connection.rollback();
    throw error;
  }
}
