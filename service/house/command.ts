/*
 * Gives a command line tool the database of one home, runs its work and closes everything again.
 * The work gets a connection of its own, while the shared pool is opened for code that queries
 * through it. An error is printed in plain words and ends the process with code 1.
 */
import type { Connection } from 'mariadb';
import { close_database, connect_apart, open_database } from '../database/connection.ts';
import { choose_home, db_credentials, local_config } from '../frame/config.ts';
import { find_older_portal } from './older-portal.ts';
import { words_for } from './trouble.ts';

/** How many statements a command may send side by side. */
export const AT_ONCE = 4;

/** Runs a command with the database of a home. */
export async function run_command(
  home: string | undefined,
  work: (connection: Connection) => Promise<void>,
): Promise<void> {
  // The home is chosen first, since the settings and credentials below are those of the chosen
  // home.
  choose_home(home);
  try {
    const connection = await connect_apart(db_credentials()).catch((error) => {
      throw local_config().demo ? new Error('Start the demo first: its database runs while it does.') : error;
    });
    await open_database({ ...db_credentials(), connections: 2 * AT_ONCE });
    await find_older_portal(connection);
    await work(connection);
    // Both must be closed, or open connections would keep the finished command from ending.
    await Promise.all([connection.end(), close_database()]);
  } catch (error) {
    console.error(words_for(error));
    process.exit(1);
  }
}
