// One database, one home folder and two services on them. The companies outside live in this process.

import dns from 'node:dns';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { close_database, open_database } from '../../service/database/connection.ts';
import { make_tables } from '../../service/database/tables.ts';
import { make_demo_world } from '../../service/demo/world.ts';
import { choose_home, local_config } from '../../service/frame/config.ts';
import { as_request } from '../../service/frame/request.ts';
import { cron_token } from '../../service/frame/secrets.ts';
import { make_home_folder, write_private } from '../../service/house/home.ts';
import { start_private_database } from '../../service/house/mariadb.ts';
import { start_outside_world, write_demo_settings } from '../../service/house/outside-world.ts';
import { free_place } from '../home.ts';
import { DEAD_ENDS } from './blows.ts';
import { dice } from './dice.ts';
import { open_line } from './line.ts';
import { Outside } from './outside.ts';
import { kill, Service } from './service.ts';

/** Browsers know that every name below "localhost" is this computer. Node asks here. */
const { lookup } = dns;
dns.lookup = ((name: string, ...rest: [never, never]) =>
  lookup(name.replace(/^.+\.localhost$/, 'localhost'), ...rest)) as typeof lookup;

export type Stage = Awaited<ReturnType<typeof build_stage>>;

/** Whatever it starts is killed when this process ends, however that comes. */
export async function build_stage(home: string, seed: number) {
  make_home_folder(home);
  choose_home(home);
  const [port, log, folder] = [await free_place(), join(home, 'services.log'), join(home, 'database')];
  const services = [new Service(home, port, log), new Service(home, port + 1000, log)] as const;
  const [{ url }, second] = services;

  const start_database = () => start_private_database(folder, { durable: true });
  const kill_database = () => kill(Number(readFileSync(join(folder, 'mariadb.pid'), 'utf8')));
  const server = await start_database();
  const kill_all = () => {
    kill_database();
    return Promise.all(services.map((service) => service.kill()));
  };
  process.once('exit', kill_all);

  const connection = await server.connect();
  await connection.query('CREATE DATABASE kavro');
  await connection.query('USE kavro');
  await make_tables(connection);
  const outside = new Outside(dice(seed, 'outside'), second.url);
  const simulators = await start_outside_world(home, url, { simulators: outside.simulators });
  const db = { name: 'kavro', user: server.user, socket: server.socket };
  write_demo_settings(home, url, simulators, db);
  await open_database(db);
  const demo = await make_demo_world(connection, url, simulators);
  await connection.end();

  const line = await open_line(join(home, 'line.sock'), server.socket, dice(seed, 'line'));
  // No demo any more: that would keep its home to itself, and end with its database.
  write_private(join(home, 'local.json'), {
    ...local_config(),
    demo: undefined,
    db: { ...db, socket: line.socket },
    workers: 2,
    // Its people's PINs stand there in digits, as an older portal's do.
    shared_database: false,
    reach_only: [...(local_config().reach_only as string[]), ...DEAD_ENDS],
  });
  return {
    services,
    outside,
    line,
    simulators,
    demo,
    log,
    cron_token: await as_request(() => cron_token(true)),
    kill_database,
    start_database,
    async end() {
      process.off('exit', kill_all);
      await Promise.all([simulators.stop(), close_database()]);
      await kill_all();
    },
  };
}
