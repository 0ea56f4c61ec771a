// How fast the service does what it exists for, beside what its database alone would do.

import type { Connection } from 'mariadb';
import { measure, type Result } from './clients.ts';
import { make_crowd, make_history, PIN, type Seller } from './crowd.ts';
import { start_home } from './home.ts';
import { type HttpWork, make_client as http_client } from './http-client.ts';
import { type Recording, record } from './recording.ts';
import type { StraightWork } from './straight-client.ts';

/**
 * A worker thread imports the client by this address; an absolute one means the same module
 * whichever file does the importing.
 */
const HTTP = new URL('http-client.ts', import.meta.url).href;
const STRAIGHT = new URL('straight-client.ts', import.meta.url).href;

const figure = (value: number, digits = 0) => value.toFixed(digits).padStart(9);
const line = (name: string, clients: number, { rate, p50, p99, failures }: Result, more = '') => {
  console.log(
    `${name.padEnd(34)}${String(clients).padStart(4)}${figure(rate)}${figure(p50, 1)}${figure(p99, 1)}   ${more}`,
  );
  // At most three failures are shown, so a broken run does not bury the table.
  for (const failure of failures.slice(0, 3)) console.log(`    ${failure}`);
};

/** What one sale of this seller asks of the database. */
async function record_sale(database: Connection, work: HttpWork, seller: Seller): Promise<Recording> {
  // Gives the seller a known balance to pay the recorded sale from.
  await database.query('UPDATE loginusers SET balance = 1000 WHERE id = ?', [seller.id]);
  const steps = await record(database, await http_client({ ...work, sellers: [seller] }, 0));
  // The newest order is the one just recorded. Its number and order id are kept beside the steps,
  // since a replay has to put new ones in their place.
  const [order] = await database.query(
    'SELECT number, order_id FROM recharges WHERE user_id = ? ORDER BY id DESC LIMIT 1',
    [seller.id],
  );
  return { steps, seller, ...order };
}

const home = await start_home();
try {
  let database = await home.connect();
  console.log('Filling the home…');
  const sellers = await make_crowd(database);
  const http = (work: HttpWork['work'], from = 0): HttpWork => ({
    url: home.url,
    work,
    sellers,
    pin: PIN,
    from,
  });
  const recording = await record_sale(database, http('sale'), sellers[0]!);
  // The restart would cut this connection, so it is closed first and a new one opened afterwards.
  await database.end();
  await home.restart();
  database = await home.connect();
  // Drops the recorded sale's ledger rows, which would otherwise come on top of the 800 counted
  // below.
  await database.query('DELETE FROM paymentreq WHERE user = ?', [sellers[0]!.username]);

  console.log(`${' '.repeat(34)}clients    per s   p50 ms   p99 ms`);

  // One account's lists wait for each other.
  const few = sellers.slice(0, 32);
  // 32 sellers with 25 rows each make the 800 of the title. The reference FEW marks them, so that
  // they can be deleted before the long history is made.
  await database.query(
    `INSERT INTO paymentreq (date_time, user, mode, type, amount, balance, reference)
     SELECT NOW() - INTERVAL seq DAY, username, 'PORTAL', 'credit', 1, 1, 'FEW'
     FROM loginusers JOIN seq_1_to_25 WHERE username IN (?)`,
    [few.map(({ username }) => username)],
  );
  line('ledger page, 800 rows in all', 32, await measure(HTTP, { ...http('ledger'), sellers: few }, 32));
  await database.query("DELETE FROM paymentreq WHERE reference = 'FEW'");
  const rows = await make_history(database);
  for (const clients of [32, 64]) {
    line('wallet balance', clients, await measure(HTTP, http('balance'), clients));
    line(
      `ledger page, ${rows.toLocaleString('en-IN')} rows in all`,
      clients,
      await measure(HTTP, http('ledger'), clients),
    );
  }

  console.log(`One sale is ${recording.steps.flat().length} statements in ${recording.steps.length} steps.`);
  for (const clients of [32, 64]) {
    // The start grows with the clients, 320,000,000 for 32 and 640,000,000 for 64, so the second
    // round begins with numbers far above the first's.
    const work: StraightWork = { login: home.login, recording, sellers, from: clients * 10_000_000 };
    const straight = await measure(STRAIGHT, work, clients, 5, 4);
    const sale = await measure(HTTP, http('sale', clients * 10_000_000 + 5_000_000), clients);
    line('its statements straight', clients, straight);
    // With 300 sales per second beside 400 straight, this prints 75 %.
    line(
      'a sale with its commissions',
      clients,
      sale,
      `${Math.round((sale.rate / straight.rate) * 100)} % of straight`,
    );
  }

  await database.end();
} finally {
  await home.stop();
}
