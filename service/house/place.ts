import { lookup } from 'node:dns/promises';
import { once } from 'node:events';
import { connect } from 'node:net';
import { parseArgs } from 'node:util';
import { home_folder, local_config } from '../frame/config.ts';

/** What may follow `npm start --`, and `--take-over` after `npm run books --`. */
export function options(): { port?: string; home?: string; 'no-past'?: boolean; 'take-over'?: boolean } {
  try {
    return parseArgs({
      options: {
        port: { type: 'string' },
        home: { type: 'string' },
        'no-past': { type: 'boolean' },
        'take-over': { type: 'boolean' },
      },
    }).values;
  } catch (error) {
    console.error(
      `${(error as Error).message}. After "--" may follow: --port NUMBER --home FOLDER --no-past`,
    );
    process.exit(1);
  }
}

/** How to run one of our commands for this home, as it is typed in the folder of the program. */
export const command_line = (name: string): string => `npm run ${name} -- --home ${home_folder()}`;

/** On many machines "localhost" is an IPv6 address first, where neither front server nor scheduler would ask for us. */
export const THIS_COMPUTER = '127.0.0.1';

/** Behind a front server nobody else needs to reach us, so only this computer does unless the home says more. */
export function listening_place(): { port: number; host: string } {
  const { port = 8080, listen = 'localhost' } = local_config();
  const host = listen === 'localhost' ? THIS_COMPUTER : String(listen);
  const chosen = Number(options().port ?? port);
  if (!(chosen > 0 && chosen < 65_536)) throw new Error('The port must be a number from 1 to 65535.');
  return { port: chosen, host };
}

/**
 * Fails where nobody may listen at all: at an address of another computer, or at a low port without the right to it.
 * It only takes the port and calls itself: whoever listens, if only for a moment, is sent callers by the front server,
 * and they would be lost.
 */
export async function port_is_free(port: number, name = 'localhost'): Promise<boolean> {
  const { address: host } = await lookup(name);
  const probe = connect({ host, port, localAddress: host, localPort: port });
  try {
    await once(probe, 'connect');
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return false;
    throw error;
  } finally {
    // Ended politely, it would hold the port for a minute.
    probe.resetAndDestroy();
  }
}
