import { createServer } from 'node:net';
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { local_config } from '../frame/config.ts';

/** What may follow `npm start --`. */
export const options = () =>
  parseArgs({ options: { port: { type: 'string' }, home: { type: 'string' } } }).values;

/** Sets the home of this process and of those that it starts, where `--home` names one. */
export function choose_home(home: string | undefined): void {
  if (home) process.env.KAVRO_HOME = resolve(home);
}

/** Behind a front server nobody else needs to reach us, so only this computer does unless the home says more. */
export function listening_place(): { port: number; host: string } {
  const { port = 8080, listen = 'localhost' } = local_config();
  return { port: Number(options().port ?? port), host: String(listen) };
}

export async function port_is_free(port: number): Promise<boolean> {
  const probe = createServer();
  const free = await new Promise<boolean>((done) => {
    probe.once('error', () => done(false));
    probe.listen(port, 'localhost', () => done(true));
  });
  if (free) await new Promise((done) => probe.close(done));
  return free;
}
