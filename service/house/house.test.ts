/*
 * Runs the service as child processes and checks how it ends, how it outlives the death of a
 * worker and how it refuses a wrong configuration. The first two tests share the world's home, and
 * start_service gives each a service with three workers and a function that calls its trial
 * endpoint. What the service did is read from its answers, its log files, its exit code and its
 * list of children. One test starts nothing and compares the samples in docs with the place where
 * the service listens.
 */
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { Agent, get } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { after, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { free_port, start_world, until } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { write_private } from './home.ts';
import { listening_place } from './place.ts';

const world = await start_world();

/** The service as a configured installation starts it, with processes of its own. */
async function start_service() {
  const port = await free_port();
  // This replaces the whole local.json. Without a "demo" entry in it the house takes the way of an
  // installation, whose ready line holds the word "answers" that is awaited below.
  write_private(join(world.home, 'local.json'), { db: db_credentials(), workers: 3, port });
  const options = ['--import', './test/trial-endpoint.ts', 'service/main.ts', '--home', world.home];
  const service = spawn(process.execPath, options, { stdio: ['ignore', 'pipe', 'inherit'] });
  after(() => service.kill('SIGKILL'));
  const [ready] = await once(service.stdout, 'data');
  assert.match(String(ready), /answers/);
  const call = async (id: string, ms: number, agent = new Agent()) => {
    const path = `/portal_api/trial.php?action=work&id=${id}&ms=${ms}`;
    // A request that is never answered becomes an AbortError after 20 seconds, so the tests can
    // tell it from a broken or refused connection.
    const asked = get({ port, path, agent, signal: AbortSignal.timeout(20_000) });
    const [answer] = await once(asked, 'response');
    return JSON.parse(await text(answer));
  };
  return { service, call };
}

/**
 * Several workers finish in no fixed order, so the lines are sorted before they are compared.
 */
const noted = (what: string) =>
  readFileSync(join(world.home, `${what}.log`), 'utf8')
    .trim()
    .split('\n')
    .sort();

test('a stop under load loses no request, no answer and no queued task', async () => {
  const { service, call } = await start_service();
  const answered: string[] = [];
  const refused: unknown[] = [];
  const client = async (name: number) => {
    // Like a front server, everybody goes on with the connection that he has.
    const agent = new Agent({ keepAlive: true, maxSockets: 1 });
    // Only a failed call ends this loop, so each client leaves exactly one code in "refused".
    for (let i = 0; ; i++) {
      const id = `${name}-${i}`;
      try {
        // The work takes from 5 ms for client 0 to 195 ms for client 19, and client 20 begins at 5
        // again. So the stop meets requests at different stages.
        await call(id, 5 + 10 * (name % 20), agent);
      } catch (error) {
        refused.push((error as { code: string }).code);
        return;
      }
      answered.push(id);
    }
  };
  const clients = Array.from({ length: 40 }, (_, name) => client(name));
  await until(async () => answered.length >= 400 || undefined);
  service.kill('SIGTERM');
  const [code] = await once(service, 'exit');
  await Promise.all(clients);

  // One reset connection or one timeout among the forty clients would add a second code to the set
  // and fail the test.
  assert.equal(code, 0);
  // Only who sees that nobody listens may ask another service: what was sent could have been a sale.
  assert.deepEqual(new Set(refused), new Set(['ECONNREFUSED']));
  // sort() also changes "answered" itself, and the next line relies on that. An id that was begun
  // but not answered would be a surplus line here.
  assert.deepEqual(noted('begun'), answered.sort());
  assert.deepEqual(noted('finished'), answered);
});

test('a worker that dies is replaced, nobody waits for its answer, and the service answers on', async () => {
  const { service, call } = await start_service();
  // Linux lists the direct children of a process here, as numbers with blanks between them.
  const workers = () =>
    readFileSync(`/proc/${service.pid}/task/${service.pid}/children`, 'utf8').trim().split(' ');
  const dead = workers()[0]!;
  let busy = true;
  // Each call comes on a new connection, so that some are on their way to the one that dies.
  const client = async (name: number) => {
    // A call may fail when its worker dies, but it may not hang until the timeout.
    while (busy) await call(`death-${name}`, 1).catch((error) => assert.notEqual(error.name, 'AbortError'));
  };
  const clients = Array.from({ length: 24 }, (_, name) => client(name));
  await sleep(200);
  process.kill(Number(dead), 'SIGKILL');
  await sleep(200);
  busy = false;
  await Promise.all(clients);
  // The count alone would not do, because the dead worker may still be listed for a moment.
  await until(async () => (workers().length >= 3 && !workers().includes(dead)) || undefined, 30);
  // The others may still have been loading.
  const answer = () => call('after-death', 1).catch(() => undefined);
  await until(async () => (await answer())?.status || undefined, 30);
  service.kill('SIGTERM');
  await once(service, 'exit');
});

test('front server and scheduler ask where the service listens', () => {
  const { host, port } = listening_place();
  const sample = (name: string) => readFileSync(join('docs/samples', name), 'utf8');
  assert.ok(sample('nginx.conf').includes(`server ${host}:${port};`));
  assert.ok(sample('kavro.cron').includes(`http://${host}:${port}/`));
});

test('a slip in the configuration stops the start, with one line that names it', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kavro-slip-'));
  after(() => rmSync(home, { recursive: true }));
  // Files stay in the folder from one call to the next. The two cases with site.json therefore
  // still have a local.json without a database, and they pass only if the slip in site.json is
  // reported first.
  const told = async (file: string, content: string) => {
    writeFileSync(join(home, file), content);
    const options = ['service/main.ts', '--home', home, '--port', String(await free_port())];
    const service = spawn(process.execPath, options, { stdio: ['ignore', 'ignore', 'pipe'] });
    after(() => service.kill('SIGKILL'));
    // Both are awaited together, so that the exit is not missed while the words are still being
    // read.
    const [words, [code]] = await Promise.all([text(service.stderr), once(service, 'exit')]);
    assert.equal(code, 1);
    return words;
  };
  // The dot matches no line end and the pattern is tied to both ends, so a second line or a stack
  // trace fails it.
  assert.match(await told('local.json', '{"db": '), /^\S+local\.json is no valid JSON object\.\n$/);
  assert.match(await told('local.json', '{"port": 8080}'), /^Database is not configured.*\n$/);
  assert.match(await told('site.json', '{"front_servers": ["localhost"]}'), /^site\.json: "localhost".*\n$/);
  assert.match(await told('site.json', '{"public_base": "pay.in/portal_api"}'), /^site\.json: "pay\.in.*\n$/);
});
