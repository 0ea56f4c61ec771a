// Kills the service under load, again and again, and asks afterwards whether a rupee is missing:
// `npm run torture` or, to repeat a run, `SEED=… npm run torture`.

import { spawnSync } from 'node:child_process';
import { setTimeout as sleep } from 'node:timers/promises';
import { broken_rules } from '../service/books.ts';
import { close_database, open_database } from '../service/database/connection.ts';
import { fetch_all, fetch_value } from '../service/database/sql.ts';
import { FIRST_SELLER, make_crowd, PIN } from './crowd.ts';
import { start_home } from './home.ts';
import { make_client } from './http-client.ts';

const ROUNDS = Number(process.env.ROUNDS ?? 8);
const CLIENTS = 24;

const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 2 ** 31));
let state = seed;
/** The same numbers for the same seed. */
function chance(below: number): number {
  state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
  return Math.floor((state / 2 ** 32) * below);
}

/** All processes that answer die at once, as after a crash; the providers outside live on. */
function kill_workers(primary: number): number {
  const children = spawnSync('pgrep', ['-P', String(primary), '-f', 'service/main.ts'], { encoding: 'utf8' });
  const workers = children.stdout.split('\n').filter(Boolean).map(Number);
  for (const worker of workers) process.kill(worker, 'SIGKILL');
  return workers.length;
}

/** True when somebody answered. One who dies with the question in his hands never will. */
const ask = (address: string, patience: number): Promise<boolean> =>
  fetch(address, { signal: AbortSignal.timeout(patience) }).then(Boolean, () => false);

type Sold = { order: string; provider: string; state: 'SUCCESS' | 'PENDING' | 'FAILED'; calls: number };
type Order = { order_id: string; status: string; number: string };

/** What the providers know of the orders, beside what we say of them. */
function disagreements(orders: Order[], sold: Sold[]): string[] {
  const attempts = Map.groupBy(sold, ({ order }) => order);
  const twice = sold.filter(({ calls }) => calls > 1).map(({ order }) => `${order} was sent twice`);
  const paid_for = orders.filter(({ status }) => status !== 'failed');
  const numbers = [...Map.groupBy(paid_for, ({ number }) => number)].filter(([, same]) => same.length > 1);
  return twice.concat(
    numbers.map(([number]) => `${number} was paid for twice`),
    orders.flatMap(({ order_id, status, number }) => {
      const delivered = (attempts.get(order_id) ?? []).filter((one) => one.state === 'SUCCESS').length;
      if (delivered > 1) return [`${order_id} was delivered by two providers`];
      const right = delivered ? 'success' : 'failed';
      return status === right ? [] : [`${order_id} for ${number} is ${status}, its provider says ${right}`];
    }),
  );
}

console.log(`SEED=${seed}`);
const home = await start_home();
const faults: string[] = [];
/** Refused recharges and bills are part of the load; anything else is a hint. */
const refusals = new Map<string, number>();
try {
  const database = await home.connect();
  const sellers = (await make_crowd(database)).sort((one, other) => one.id - other.id);
  await database.query(
    `INSERT INTO paymentreq (date_time, user, mode, type, amount, balance, reference)
     SELECT NOW(), username, 'PORTAL', 'credit', 100000, 100000, CONCAT('T', id) FROM loginusers
     WHERE id >= ${FIRST_SELLER}`,
  );
  await database.query(`UPDATE loginusers SET balance = 100000 WHERE id >= ${FIRST_SELLER}`);

  /** Those who take over after a kill need a moment, and a kill that hits nobody proves nothing. */
  const answers = async () => {
    while (!(await ask(home.url, 1500))) await sleep(50);
  };
  const make_older = async () => {
    await database.query("UPDATE recharges SET time = NOW() - INTERVAL 1 HOUR WHERE status = 'pending'");
    await database.query(
      "UPDATE mk_log SET created_at = NOW() - INTERVAL 1 HOUR WHERE endpoint = 'retailerStatus'",
    );
  };

  for (let round = 1; round <= ROUNDS; round++) {
    let over = false;
    await answers();
    // What the last round left over is settled under the load of this one, and killed with it.
    await make_older();
    const scheduler = async () => {
      while (!over) {
        await ask(home.cron, 20_000);
        await sleep(100);
      }
    };
    const work = { url: home.url, work: 'torture', sellers, pin: PIN, from: round * 10_000_000 } as const;
    const load = Array.from({ length: CLIENTS }, async (_, number) => {
      const sell = await make_client(work, number);
      while (!over)
        await sell().catch((error) => {
          refusals.set(String(error), (refusals.get(String(error)) ?? 0) + 1);
          return sleep(20);
        });
    });
    const settling = scheduler();
    await sleep(800 + chance(2500));
    const killed = kill_workers(home.process);
    await sleep(chance(1500)); // new processes take over while the old orders still hang
    over = true;
    await Promise.all([...load, settling]);
    const waiting = await database.query("SELECT COUNT(*) AS n FROM recharges WHERE status = 'pending'");
    console.log(`Round ${round}: ${killed} processes killed, ${waiting[0].n} orders wait`);
  }

  for (const [refusal, times] of refusals) console.log(`${times} times ${refusal}`);

  await answers();
  await sleep(5000); // what a provider still holds comes back
  for (let run = 0; run < 5; run++) {
    await make_older();
    await fetch(home.cron);
  }
  await database.end();

  open_database(home.login);
  const orders = await fetch_all<Order>('SELECT order_id, status, number FROM recharges');
  const sold_by = async (list: string) => (await (await fetch(home.simulators + list)).json()) as Sold[];
  const sold = [...(await sold_by('/orders')), ...(await sold_by('/mobikwik-payments'))];
  faults.push(...disagreements(orders, sold), ...(await broken_rules()));
  const money = await fetch_value('SELECT SUM(balance) FROM loginusers');
  console.log(
    `${orders.length} orders, ${sold.length} attempts at providers, ${money} rupees in all wallets`,
  );
} catch (error) {
  faults.push(String(error));
} finally {
  await close_database();
  await home.stop();
}
console.log(
  faults.length === 0 ? 'Nothing was lost, and the books balance.' : faults.slice(0, 40).join('\n'),
);
process.exitCode = faults.length === 0 ? 0 : 1;
