/*
 * Runs a real nginx with the sample configuration from the docs in front of a test world, and
 * sends requests through it over Unix sockets. The sample's ports, certificate and log paths are
 * first rewritten to point into a temporary folder, so the test needs neither root nor free ports.
 * A sale, a large upload and two calls by plain http then show what the sample lets through.
 */
import assert from 'node:assert/strict';
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { request as http_request, type IncomingMessage } from 'node:http';
import { request as https_request } from 'node:https';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { test } from 'node:test';
import { start_world, until } from '../../test/world.ts';
import { modules } from '../endpoints.ts';
import { out } from '../frame/answer.ts';
import { param_file } from '../frame/input.ts';

const env = { ...process.env, PATH: `${process.env.PATH}:/usr/sbin` };
/**
 * spawnSync sets an error when the program cannot be started at all. The value is then the reason
 * for skipping, and otherwise false.
 */
const skip = spawnSync('nginx', ['-v'], { env }).error !== undefined && 'nginx is not installed';

test('through the sample for nginx a shop sells and sends large files, and no partner calls by http', {
  skip,
}, async (t) => {
  const world = await start_world();
  const folder = mkdtempSync(join(tmpdir(), 'kavro-nginx-'));
  // The IPv6 lines go out because they would still open real ports. "listen 443" is matched
  // without its semicolon, so that the words after it in the sample stay.
  const sample = readFileSync(join(import.meta.dirname, '../../docs/samples/nginx.conf'), 'utf8')
    .replace('127.0.0.1:8080', new URL(world.url).host)
    .replace(/^ *listen \[::\].*$/gm, '')
    .replace('listen 80;', `listen unix:${folder}/http;`)
    .replace('listen 443', `listen unix:${folder}/https`)
    .replaceAll('/etc/ssl/kavro', folder)
    .replaceAll('/var/log/nginx', folder);
  const places = ['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'].map(
    (of) => `${of}_temp_path ${folder}/${of};`,
  );
  const config = join(folder, 'nginx.conf');
  // As one process in the foreground, nginx is the very child that the clean-up kills and waits
  // for.
  writeFileSync(
    config,
    `daemon off; master_process off; pid ${folder}/pid; error_log ${folder}/error.log; events {} http { ${places.join(' ')}\n${sample}}`,
  );
  // The key gets no passphrase, for nobody is there to type it when nginx starts.
  const key = ['-nodes', '-keyout', `${folder}/privkey.pem`, '-out', `${folder}/fullchain.pem`];
  execFileSync('openssl', ['req', '-x509', '-newkey', 'rsa:2048', '-subj', '/CN=localhost', ...key], {
    stdio: 'ignore',
  });
  // Tried first because this run keeps its error text for the assertion, while the output of the
  // real one is dropped.
  const checked = spawnSync('nginx', ['-t', '-c', config], { env, encoding: 'utf8' });
  assert.equal(checked.status, 0, checked.stderr);

  const nginx = spawn('nginx', ['-c', config], { env, stdio: 'ignore' });
  t.after(async () => {
    nginx.kill();
    await once(nginx, 'exit');
    rmSync(folder, { recursive: true });
  });
  await until(async () => existsSync(`${folder}/https`) || undefined);

  const { app_token, t_pin } = world.accounts.retailer;
  async function send(by: 'http' | 'https', module: string, body: RequestInit['body'] = '') {
    // Request encodes the body and names its type. Type and bytes must come from the same object:
    // a form's boundary stands in both.
    const sent = new Request(world.url, { method: 'POST', body });
    const call = (by === 'http' ? http_request : https_request)({
      socketPath: join(folder, by),
      rejectUnauthorized: false,
      method: 'POST',
      path: `/portal_api/${module}.php`,
      headers: {
        host: 'localhost',
        authorization: `Bearer ${app_token}`,
        'content-type': sent.headers.get('content-type')!,
      },
    });
    call.end(Buffer.from(await sent.arrayBuffer()));
    const [answer] = (await once(call, 'response')) as [IncomingMessage];
    return { http: answer.statusCode, said: await text(answer) };
  }

  const sale = { action: 'submit', number: '9830010001', operator: '1', amount: 199, t_pin };
  assert.match((await send('https', 'recharge', JSON.stringify(sale))).said, /"status":true/);

  // 6,291,456 bytes, above the 1 MB that nginx takes unless its configuration allows more.
  const size = 6 * 1024 * 1024;
  // Stands in for the real module and answers with the number of bytes that arrived, so a cut
  // upload would show.
  modules.kyc = () => out(true, '', param_file('paper')?.bytes.length);
  const form = new FormData();
  form.set('paper', new Blob([new Uint8Array(size)]), 'paper.jpg');
  assert.equal(JSON.parse((await send('https', 'kyc', form)).said).results, size);

  // By http the partner's call is refused outright, and the other one is redirected.
  assert.deepEqual([(await send('http', 'partner')).http, (await send('http', 'wallet')).http], [403, 301]);
});
