// The line between the services and their database. It breaks at the worst moment, which a kill seldom meets: the
// database has done what it was told, and its caller hears that it failed.

import { once } from 'node:events';
import { connect, createServer } from 'node:net';
import type { Dice } from './dice.ts';

const BREAKS_ONCE_IN = { commits: 25, others: 700 };

const is_commit = (packet: Buffer) => packet.subarray(-6).toString('latin1') === 'COMMIT';

export async function open_line(socket: string, database: string, { one_in }: Dice) {
  const line = { socket, is_loose: false, cuts: 0 };
  const server = createServer((caller) => {
    const onward = connect(database);
    let breaks = false;
    caller.on('data', (packet: Buffer) => {
      breaks ||= line.is_loose && one_in(BREAKS_ONCE_IN[is_commit(packet) ? 'commits' : 'others']);
      onward.write(packet);
    });
    onward.on('data', (packet) => {
      if (!breaks) return void caller.write(packet);
      line.cuts += 1;
      onward.destroy();
    });
    // What was written before an end still arrives.
    caller.on('error', () => {}).on('close', () => onward.end());
    onward.on('error', () => {}).on('close', () => caller.destroySoon());
  });
  await once(server.listen(socket).unref(), 'listening');
  return line;
}
