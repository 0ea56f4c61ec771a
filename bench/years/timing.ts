import type { Connection } from 'mariadb';
import { today } from '../../service/frame/clock.ts';
import { FIRST_SELLER, PIN, session_of, token_of } from '../crowd.ts';
import type { RunningHome } from '../home.ts';
import { call } from '../http-client.ts';
import { each_read, OVERVIEWS, READERS, WAYS } from './reads.ts';

export type Timed = Record<'who' | 'name' | 'way', string> &
  Record<'ms' | 'aim' | 'rows', number> & { ask(): Promise<number> };

const TRIES = 3;
/** Milliseconds that no third try makes good. The first one may have waited for the disk. */
const HOPELESS = 5000;

/** A refusal is quick, and no measure of anything. Silence counts as the time that was waited. */
async function timed(...asked: Parameters<typeof call>): Promise<number> {
  const start = performance.now();
  const { status, message } = await call(...asked).catch(({ message }) => ({ status: false, message }));
  if (!status && message !== 'No answer')
    throw new Error(`${asked[1]} ${JSON.stringify(asked[3])}: ${message}`);
  return performance.now() - start;
}

async function value_of(database: Connection, sql: string, ...values: unknown[]) {
  const [[value]] = await database.query({ sql, rowsAsArray: true }, values);
  return value;
}

const ROWS_READ = `SELECT SUM(variable_value) FROM information_schema.global_status
  WHERE variable_name LIKE 'HANDLER_READ%' OR variable_name = 'HANDLER_ICP_ATTEMPTS'`;

/** The newest whole days of the fill, under each name that a room has for them. */
function span(filled_at: number, days: number) {
  const [from, to] = [days, 1].map((back) => today(filled_at - back * 86_400_000));
  return { from_date: from, to_date: to, from, to, days };
}

/** Reader by reader, each read in the way that comes nearest to its aim, the worst first. The best of a few tries counts. */
export async function* time_reads(
  home: RunningHome,
  database: Connection,
  only: RegExp,
  filled_at: number,
): AsyncGenerator<Timed[]> {
  await database.query(`UPDATE loginusers SET app_token = ${session_of('username')}`);
  const worst_first = (one: Timed, other: Timed) => other.ms / other.aim - one.ms / one.aim;
  for (const { who, username, site, reads, day, month } of READERS) {
    const found: Timed[] = [];
    const token = await value_of(
      database,
      `SELECT ${token_of('username')} FROM loginusers WHERE username = ?`,
      username,
    );
    for (const { name, module, fields } of each_read(reads)) {
      if (!only.test(`${who}: ${name}`)) continue;
      const ways: Timed[] = [];
      for (const { way, days, fields: filter } of WAYS) {
        const sent = { ...span(filled_at, days), ...filter, ...fields };
        const ask = () => timed(home.url, module, token, sent, site);
        const aim = days > 1 || OVERVIEWS.test(name) ? month : day;
        await database.query('DELETE FROM api_throttle');
        // Some lists have other words for a status.
        if ('status' in filter && (await ask().catch(() => null)) === null) continue;
        const before = await value_of(database, ROWS_READ);
        let ms = await ask();
        const rows = (await value_of(database, ROWS_READ)) - before;
        for (let tried = 1; tried < TRIES && ms > aim / 4 && (tried === 1 || ms < HOPELESS); tried++)
          ms = Math.min(ms, await ask());
        ways.push({ who, name, way, ms, aim, rows, ask });
      }
      found.push(ways.sort(worst_first)[0]!);
    }
    if (found.length > 0) yield found.sort(worst_first);
  }
}

/** What a shop does with a customer waiting. */
const AT_THE_COUNTER: Array<[string, string, (turn: number) => object]> = [
  ['its balance', 'wallet', () => ({ action: 'balance' })],
  ['its recharges', 'recharge', () => ({ action: 'history' })],
  ['its inbox', 'notify', () => ({ action: 'list' })],
  [
    'a sale',
    'recharge',
    (turn) => ({
      action: 'submit',
      operator: '1',
      amount: '299',
      t_pin: PIN,
      number: `${70_000_000 + turn}10`,
    }),
  ],
];

const ROUNDS = 100;
/** More than a worker's reports have connections. */
const AT_ONCE = 6;

/** The counter's times alone, and while the slowest reads are asked again and again. */
export async function customers_beside(home: RunningHome, database: Connection, reads: Timed[]) {
  const shops = await database.query<Array<{ app_token: string }>>(
    `SELECT ${token_of('username')} AS app_token FROM loginusers WHERE id >= ${FIRST_SELLER} ORDER BY RAND() LIMIT ${2 * ROUNDS}`,
  );
  let turn: number = await value_of(database, 'SELECT MAX(id) FROM recharges');
  async function serve() {
    const times = AT_THE_COUNTER.map((): number[] => []);
    for (const { app_token } of shops.splice(0, ROUNDS)) {
      await database.query('DELETE FROM api_throttle');
      // As many as there will be orders, so that the next run sells to other numbers.
      turn += 1;
      for (const [deed, [, module, fields]] of AT_THE_COUNTER.entries())
        times[deed]!.push(await timed(home.url, module, app_token, fields(turn)));
    }
    return times.map((all) => all.sort((one, other) => one - other));
  }

  const alone = await serve();
  let serving = true;
  const slowest = reads.toSorted((one, other) => other.ms - one.ms).slice(0, AT_ONCE);
  const [beside] = await Promise.all([
    serve().finally(() => {
      serving = false;
    }),
    ...slowest.map(async ({ ask }) => {
      while (serving) await ask();
    }),
  ]);
  return AT_THE_COUNTER.map(([name], deed) => ({
    name,
    times: [alone, beside].flatMap((all) => [0.5, 0.95].map((share) => all[deed]![ROUNDS * share]!)),
  }));
}
