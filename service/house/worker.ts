import { once } from 'node:events';
import { Server } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { close_database, database, open_database } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';
import { watch_disk } from '../frame/disk-watch.ts';
import { log } from '../frame/log.ts';
import { watch_scheduler } from '../frame/scheduler-watch.ts';
import { make_server } from '../server.ts';
import { serve_client } from './client-files.ts';
import { find_older_portal } from './older-portal.ts';
import { listening_place } from './place.ts';

/** One of the processes that answer. It ends when it is told to, after everything it has begun. */
export async function run_worker(): Promise<void> {
  // The first process says so when the home is ready.
  await once(process, 'message');
  await database_is_open();
  const server = await make_server();
  await serve_client(server);

  const watches = [watch_scheduler(), watch_disk()];
  let ending = false;
  server.addHook('onSend', async (_request, reply) => {
    if (ending) reply.header('Connection', 'close');
  });
  const finish = async () => {
    // Nobody new comes from here on. A front server that has open connections uses those, so hardly anybody is just
    // connecting, and the rest is still heard.
    Server.prototype.close.call(server.server);
    await sleep(400);
    // Clients that reuse their connection learn from the next answer that it ends, instead of losing a request.
    ending = true;
    await sleep(500);
    for (const end_watch of watches) end_watch();
    await server.close();
    await close_database();
    process.exit(0);
  };
  // Ctrl-C reaches every process; the first one tells the others when to stop, and may do so twice.
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => {});
  once(process, 'SIGTERM').then(finish);
  // As many as the system lets wait: a crowd would fill the usual 511 places, and others could not even connect.
  await server.listen({ ...listening_place(), backlog: 4096 });
}

/** Until a database that is away has come back: whoever died of it would only be started again, and again. */
async function database_is_open(): Promise<void> {
  for (let tried = 0; ; tried++) {
    try {
      await open_database(db_credentials());
      await find_older_portal(database().pools.plain);
      return;
    } catch (error) {
      if (tried === 0) log('database', error, 'A new worker waits for it:');
      await close_database();
      await sleep(1000);
    }
  }
}
