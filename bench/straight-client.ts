/*
 * Replays a recorded sale without the service in between. The function that make_client() returns
 * rewrites the recording for another seller, number and order id at each call, then passes its
 * steps to send() one after another. A transaction hit by a deadlock is rolled back and sent
 * again; other errors go to the caller.
 */
import { type Connection, createConnection } from 'mariadb';
import type { Login } from '../service/database/connection.ts';
import type { Seller } from './crowd.ts';
import { type Recording, rewrite } from './recording.ts';

export type StraightWork = { login: Login; recording: Recording; sellers: Seller[]; from: number };

/** Sends recorded work straight to the database, the statements of a transaction without waiting between them. */
export async function make_client({ login, recording, sellers, from }: StraightWork, number: number) {
  const connection = await createConnection({
    socketPath: login.socket,
    user: login.user,
    database: login.name,
    dateStrings: true,
    initSql: "SET time_zone = '+05:30', tx_isolation = 'READ-COMMITTED'",
  });
  let turn = 0;
  return async () => {
    // Client 2 starting from 320,000,000 makes S320200000 first; a client has 100,000 numbers
    // before it runs into its neighbour's.
    const piece = from + number * 100_000 + turn++;
    const seller = sellers[(number * 311 + turn * 7) % sellers.length]!;
    const steps = rewrite(recording, {
      seller,
      number: String(6_000_000_000 + piece),
      order_id: `S${piece}`,
    });
    for (const step of steps) await send(connection, step);
  };
}

async function send(connection: Connection, step: string[]): Promise<void> {
  if (step.length > 1) step = ['START TRANSACTION', ...step];
  try {
    await Promise.all(step.map((statement) => connection.query(statement)));
  } catch (error) {
    await connection.rollback();
    if (!/deadlock/i.test(String(error))) throw error;
    // send() puts START TRANSACTION in front again, so the old one is cut off.
    await send(connection, step.slice(1));
  }
}
