import { db_credentials, deployment, home_folder, take_from_public } from '../frame/config.ts';
import type { Demo, Endings } from './demo.ts';
import { is_demo_home, make_home_folder } from './home.ts';
import { prepare_database } from './installation.ts';
import { listening_place, port_is_free } from './place.ts';
import { words_for } from './trouble.ts';
import { start_workers, stop_workers } from './workers.ts';

/** The first process: it prepares the home, keeps the workers and stops everything in order. */
export async function run_house(): Promise<void> {
  const endings: Endings = [];
  let stopping: Promise<void> | undefined;
  const stop = async (code: number) => {
    await stop_workers();
    for (const end of endings.toReversed()) await end();
    process.exit(code);
  };
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.on(signal, () => {
      stopping ??= stop(0);
    });

  const give_up = (why: unknown) => {
    if (!stopping) console.error(words_for(why));
    stopping ??= stop(1);
  };
  try {
    const home = open_home(endings, give_up);
    await Promise.all([home, start_workers(home)]);
    console.log(await home);
  } catch (error) {
    give_up(error);
  }
}

/** Prepares everything that the workers need, and tells what to say when they answer. */
async function open_home(endings: Endings, give_up: (why: Error) => void): Promise<string> {
  const home = home_folder();
  const { port, host } = listening_place();
  if (!(await port_is_free(port, host)))
    throw new Error(`Port ${port} is taken. Choose another one with --port.`);
  make_home_folder(home);
  if (is_demo_home()) {
    const { start_demo } = await import('./demo.ts');
    return welcome(await start_demo(home, port, endings, give_up));
  }
  const domain = deployment().host || 'any domain';
  for (const name of ONCE_PUBLIC) take_from_public(name);
  await prepare_database(db_credentials());
  return `Kavro answers for ${domain} on ${host}, port ${port}.`;
}

/** These hold keys and records of partners, so they leave the public folder at the start, not at their first use. */
const ONCE_PUBLIC = `mk_token.json mk_uat.json paam_proofs.json p2n.json imb.json paampan.json`.split(' ');

const welcome = ({ url, simulators, accounts, sites }: Demo): string => `
Kavro is ready.

  For shops       ${url}/#/login
  For the office  ${url}/#/admin-login
  Outside world   ${simulators}  (text messages with their codes, mails, provider calls)

  ${['Sign in with', 'Password', 'PIN', 'Mobile', 'Who'].map(column).join('')}
${accounts
  .map(({ username, password, t_pin, mobile_no, usertype }) =>
    `  ${[username, password, t_pin, mobile_no, usertype].map(column).join('')}${own_door(sites[username])}`.trimEnd(),
  )
  .join('\n')}

Ctrl-C stops it. Everything is kept in the home folder.
`;

/** The owner of a white-label site is known there only. */
const own_door = (site?: string): string => (site ? `at ${site}/#/login` : '');

const column = (text: string): string => text.padEnd(14);
