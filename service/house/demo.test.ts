/*
 * Starts the real service as a child process on one temporary home and checks it from outside, by
 * HTTP, by the files it leaves and by its exit code. Both tests share that home, so their order
 * matters: the first start fills it, and the later ones find its accounts, ports and salt again.
 * Each start waits for the welcome on standard output before it reads demo.json.
 */
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { after, test } from 'node:test';
import { free_port } from '../../test/world.ts';
import type { Demo } from './demo.ts';

const home = mkdtempSync(join(tmpdir(), 'kavro demo '));
after(() => rmSync(home, { recursive: true, force: true }));

const photo_salt = () => JSON.parse(readFileSync(join(home, 'local.json'), 'utf8')).photo_salt;

async function start(port: number) {
  const options = ['service/main.ts', '--home', home, '--port', String(port)];
  const service = spawn(process.execPath, options, { stdio: ['ignore', 'pipe', 'pipe'] });
  const complaints = text(service.stderr);
  // Listening begins here because once() misses an exit that came before it. The promise gives the
  // code and the signal.
  const ended = once(service, 'exit');
  // A test that fails leaves it running, and this file would wait for it.
  after(() => service.kill('SIGTERM') && ended);
  // The service prints its welcome only after demo.json is written, so this first output also
  // means that the file can be read.
  const [words] = await once(service.stdout, 'data');
  assert.match(String(words), /Kavro is ready/);
  const demo: Demo = JSON.parse(readFileSync(join(home, 'demo.json'), 'utf8'));
  const stop = async () => {
    service.kill('SIGTERM');
    // Code 0 without a signal means that the service ended by itself; one killed by the signal
    // would give [null, 'SIGTERM'].
    assert.deepEqual(await ended, [0, null]);
  };
  return { demo, stop, ended, complaints, words: String(words) };
}

/** Only a browser is sure to find a name below "localhost", so it goes in the header. */
async function signs_in(site: string, fields: object): Promise<boolean> {
  const { host, port } = new URL(site);
  const call = request(`http://localhost:${port}/portal_api/auth.php`, { method: 'POST', headers: { host } });
  const [answer] = await once(call.end(JSON.stringify({ action: 'login', ...fields })), 'response');
  return JSON.parse(await text(answer)).status;
}

test('an empty folder, blanks in its name or not, becomes a demo that keeps its people, also at another port', async () => {
  const first = await start(await free_port());
  assert.equal((await fetch(first.demo.url)).status, 200);
  assert.equal((await fetch(`${first.demo.simulators}/messages`)).status, 200);
  const salt = photo_salt();
  assert.match(salt, /^[0-9a-f]{32}$/);
  // The dot does not cross line ends, so all three values come from the row of the wluser.
  const [, username, password, site] = /(\S+) +(\S+) .* wluser +at (\S+)\/#\/login/.exec(first.words)!;
  assert.equal(await signs_in(site!, { username, password }), true);
  assert.equal(await signs_in(first.demo.url, { username, password }), false);
  await first.stop();
  // A fault while the past is made stops nothing and is only logged, so it would show here alone.
  assert.doesNotMatch(await first.complaints, /\[demo\]/);

  const port = await free_port();
  const second = await start(port);
  const { accounts, simulators, url } = second.demo;
  assert.equal(url, `http://localhost:${port}`);
  assert.deepEqual(
    { accounts, simulators },
    { accounts: first.demo.accounts, simulators: first.demo.simulators },
  );
  const cron = await fetch(second.demo.cron);
  assert.equal(cron.status, 200);
  assert.equal(photo_salt(), salt);
  await second.stop();
});

test('a demo whose database goes away stops in order and says why', async () => {
  const { ended, complaints } = await start(await free_port());
  // Losing the database raises an error on the connection that holds the home's lock, and that
  // leads to exit code 1.
  process.kill(Number(readFileSync(join(home, 'database', 'mariadb.pid'), 'utf8')), 'SIGKILL');
  assert.deepEqual(await ended, [1, null]);
  assert.match(await complaints, /The demo's database has gone away/);
  // Lines that begin with blanks and "at" would be a stack trace.
  assert.doesNotMatch(await complaints, /^\s+at /m);
});
