import { connect_apart } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { key_words, missing_keys } from '../database/unique-keys.ts';
import { db_credentials, home_folder } from '../frame/config.ts';
import { log } from '../frame/log.ts';
import type { Demo, Started } from './demo.ts';
import { demo_settings, make_home_folder } from './home.ts';
import { is_installed, write_credentials } from './installation.ts';
import { listening_place, port_is_free } from './place.ts';
import { start_workers, stop_workers } from './workers.ts';

/** The first process: it prepares the home, keeps the workers and stops everything in order. */
export async function run_house(): Promise<void> {
  const started: Started = [];
  let stopping: Promise<void> | undefined;
  const stop = async (code: number) => {
    await stop_workers();
    for (const end of started.toReversed()) await end();
    process.exit(code);
  };
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.on(signal, () => {
      stopping ??= stop(0);
    });

  try {
    const home = open_home(started);
    await Promise.all([home, start_workers(home)]);
    console.log(await home);
  } catch (error) {
    if (!stopping) console.error(error);
    stopping ??= stop(1);
  }
}

/** Prepares everything that the workers need, and tells what to say when they answer. */
async function open_home(started: Started): Promise<string> {
  const home = home_folder();
  const known = demo_settings(home);
  const { port, host } = listening_place();
  if (!(await port_is_free(port))) throw new Error(`Port ${port} is taken. Choose another one with --port.`);
  make_home_folder(home);
  if (known !== false) {
    const { start_demo } = await import('./demo.ts');
    return welcome(await start_demo(home, port, known, started));
  }
  const connection = await connect_apart(db_credentials());
  await make_tables(connection);
  for (const key of await missing_keys(connection))
    log('house', `This database lacks a unique key that payments rely on: ${key_words(key)} (npm run keys)`);
  await write_credentials(connection);
  const ready = await is_installed(connection);
  await connection.end();
  if (!ready) throw new Error('This database has no administrator yet. Make one with "npm run set-up".');
  return `Kavro answers on ${host}, port ${port}.`;
}

const welcome = ({ url, simulators, accounts }: Demo): string => `
Kavro is ready.

  For shops       ${url}/#/login
  For the office  ${url}/#/admin-login
  Outside world   ${simulators}  (text messages with their codes, mails, provider calls)

  ${['Sign in with', 'Password', 'PIN', 'Mobile', 'Who'].map(column).join('')}
${accounts
  .map(({ username, password, t_pin, mobile_no, usertype }) =>
    `  ${[username, password, t_pin, mobile_no, usertype].map(column).join('')}`.trimEnd(),
  )
  .join('\n')}

Ctrl-C stops it. Everything is kept in the home folder.
`;

const column = (text: string): string => text.padEnd(14);
