import { createHash } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Connection } from 'mariadb';
import type { Seller } from './crowd.ts';

/** The statements of one piece of work, as the database saw them: those of a transaction stand together. */
export type Recording = { steps: string[][]; seller: Seller; number: string; order_id: string };

type Line = { thread_id: number; argument: string };

/**
 * Writes down what the service asks of the database while the work runs once, alone. Only statements that
 * are prepared while the log is on stand there with their values, so the service must be fresh.
 */
export async function record(database: Connection, work: () => Promise<void>): Promise<string[][]> {
  await database.query("SET GLOBAL log_output = 'TABLE'");
  await database.query('SET GLOBAL general_log = ON');
  await work(); // the first time opens connections
  await sleep(300); // what runs after the answer belongs to it
  await database.query('TRUNCATE mysql.general_log');
  await work();
  await sleep(300);
  await database.query('SET GLOBAL general_log = OFF');
  const lines = await database.query<Line[]>(
    `SELECT thread_id, CONVERT(argument USING utf8mb4) AS argument FROM mysql.general_log
     WHERE command_type IN ('Execute', 'Query') AND thread_id <> CONNECTION_ID()`,
  );
  // A compound statement stands there without values, and after it each of its own statements with theirs.
  return steps_of(lines.filter(({ argument }) => !/^(SET|BEGIN NOT ATOMIC)/i.test(argument)));
}

function steps_of(lines: Line[]): string[][] {
  const transactional = new Set(
    lines.filter(({ argument }) => argument === 'COMMIT').map(({ thread_id }) => thread_id),
  );
  const open = new Map<number, string[]>();
  const steps: string[][] = [];
  for (const { thread_id, argument } of lines) {
    if (!transactional.has(thread_id) || /^DO RELEASE_LOCK/.test(argument)) {
      steps.push([argument]);
      continue;
    }
    const step = open.get(thread_id) ?? [];
    step.push(argument);
    if (argument === 'COMMIT') steps.push(step);
    open.set(thread_id, argument === 'COMMIT' ? [] : step);
  }
  return steps;
}

const hashes = (text: string) => ['md5', 'sha256'].map((kind) => createHash(kind).update(text).digest('hex'));

/** The same work for another seller, number and order. */
export function rewrite({ steps, ...was }: Recording, now: Omit<Recording, 'steps'>): string[][] {
  const pairs: Array<[string, string]> = [
    [was.number, now.number],
    [was.order_id, now.order_id],
  ];
  for (const [at, before] of [was.seller, ...was.seller.above].entries()) {
    const after = [now.seller, ...now.seller.above][at]!;
    pairs.push([before.username, after.username], [String(before.id), String(after.id)]);
  }
  const hashed = (of: typeof now) => [
    ...hashes(of.number),
    ...hashes(of.seller.app_token),
    ...['pin', 'pinday', 'rsub'].flatMap((purpose) => hashes(`${purpose}:${of.seller.id}`)),
  ];
  hashed(was).forEach((text, at) => {
    pairs.push([text, hashed(now)[at]!]);
  });
  return steps.map((step) =>
    step.map((statement) =>
      pairs.reduce((text, [before, after]) => text.replaceAll(before, after), statement),
    ),
  );
}
