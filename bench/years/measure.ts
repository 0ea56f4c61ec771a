// How long people wait for their lists once the business has grown, through the whole service.

import { spawnSync } from 'node:child_process';
import { existsSync, statSync, writeFileSync } from 'node:fs';
import { loadavg } from 'node:os';
import { join } from 'node:path';
import { start_home } from '../home.ts';
import { fill_years } from './fill.ts';
import { customers_beside, type Timed, time_reads } from './timing.ts';

/** A server for this much business has its keys in memory; the demo's own 512 MB would measure the disk. */
const MEMORY = 4 * 1024 ** 3;
const SHOWN = 5;
const BOOKS_AIM = 45;

const figure = (value: number) => Math.round(value).toLocaleString('en-IN').padStart(11);
const missed = ({ ms, aim }: Timed) => ms > aim;

function show(reads: Timed[]): void {
  const { who } = reads[0]!;
  const misses = reads.filter(missed).length;
  console.log(
    `\n${`${who}: ${reads.length} reads, ${misses} too slow`.padEnd(60)}         ms        aim  rows read`,
  );
  for (const read of reads.slice(0, misses + SHOWN))
    console.log(
      `${missed(read) ? '!' : ' '} ${`${read.name}, ${read.way}`.padEnd(58)}${[read.ms, read.aim, read.rows].map(figure).join('')}`,
    );
}

function time_books(folder: string): void {
  const start = performance.now();
  const command = join(import.meta.dirname, '../../service/house/books-command.ts');
  const { status } = spawnSync(process.execPath, [command, '--home', folder], { stdio: 'inherit' });
  console.log(`The books took ${Math.round((performance.now() - start) / 1000)} s (aim ${BOOKS_AIM}).`);
  if (status !== 0) process.exitCode = 1;
}

/** A `kept` home is filled once. `only` chooses among the reads by "who: module action", and "books". */
export async function measure_years(kept: string, only: RegExp): Promise<void> {
  const filled = (folder: string) => join(folder, 'years-filled');
  if (kept && existsSync(kept) && !existsSync(filled(kept)))
    throw new Error(`${kept} is no home that this bench has filled: name a new folder.`);
  const home = await start_home({ kept, past: true });
  process.once('SIGINT', () => home.stop().then(() => process.exit(130)));
  try {
    const database = await home.connect();
    // After a failure the home stops under it, which must not hide that failure.
    database.on('error', () => {});
    await database.query(`SET GLOBAL innodb_buffer_pool_size = ${MEMORY}`);
    if (!existsSync(filled(home.folder))) {
      console.log('Filling the home, which takes some minutes and 7 GB of the disk…');
      await database.query(`SET GLOBAL innodb_log_file_size = ${MEMORY / 2}`);
      await fill_years(home.connect);
      writeFileSync(filled(home.folder), '');
    }
    // What the scheduler would have done night by night.
    for (let run = 0; run < 10; run++) await fetch(`${home.cron}&job=sums`);
    const timed: Timed[] = [];
    for await (const reads of time_reads(home, database, only, statSync(filled(home.folder)).mtimeMs)) {
      show(reads);
      timed.push(...reads);
    }
    if (timed.length > 0) {
      console.log(`\n${'A shop, in ms'.padEnd(49)}alone: p50        p95 beside: p50       p95`);
      for (const { name, times } of await customers_beside(home, database, timed))
        console.log(`  ${name.padEnd(46)}${times.map(figure).join('')}`);
    }
    await database.end();
    if (only.test('books')) time_books(home.folder);
    console.log(`The machine's load was ${loadavg()[0]!.toFixed(1)}.`);
  } finally {
    await home.stop();
  }
}
