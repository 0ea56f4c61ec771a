/*
 * Sends requests over HTTP to one started world and compares the status and code of the answers at
 * the limits of body size, field count, nesting and text length. The tests share that world and
 * its accounts. One of them adds a module of its own to the shared table of endpoints, to see a
 * form's file as a handler gets it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { modules } from '../endpoints.ts';
import { out } from './answer.ts';
import { param_file } from './input.ts';

const world = await start_world();
const { retailer, mainadmin } = world.accounts;

const MB = 1024 * 1024;
const signed_in = { authorization: `Bearer ${retailer.app_token}` };

/** The HTTP status and the code of the answer. */
async function send(address: string, body: RequestInit['body'], headers = {}): Promise<string> {
  // Node's fetch demands half duplex as soon as the body is a stream, as it is for the bodies sent
  // in pieces.
  const options = { method: 'POST', body, headers, duplex: 'half' } as RequestInit;
  const answer = await fetch(`${world.url}/portal_api/${address}`, options);
  // An answer without a code counts as OK. Status and code are independent: a refusal can come as
  // "200 BAD_INPUT".
  const { code = 'OK' } = (await answer.json()) as { code?: string };
  return `${answer.status} ${code}`;
}

test('each module takes bodies of its own size from everybody, however the session is sent', async () => {
  // Blanks after the closing brace are valid JSON, so the padding changes the size and nothing
  // else. The session lies in the body, so the size is judged before anybody is known.
  const padded = (action: string, size: number) =>
    JSON.stringify({ action, app_token: retailer.app_token }).padEnd(size);
  for (const [module, action, size, answer] of [
    ['wallet', 'balance', MB, '200 OK'],
    ['wallet', 'balance', MB + 1, '413 BAD_INPUT'],
    ['user', 'profile', 8 * MB, '200 OK'],
    ['user', 'profile', 8 * MB + 1, '413 BAD_INPUT'],
  ] as const) {
    const body = padded(action, size);
    assert.equal(await send(`${module}.php`, body), answer, `${module} ${size}`);
    // A stream has no length to announce, so read_body finds the excess only by adding up the
    // parts; with a content-length it refuses at the first one.
    const unannounced = new Blob([body]).stream();
    assert.equal(await send(`${module}.php`, unannounced), answer, `${module} ${size} in pieces`);
  }
});

test('a form’s files come as they were sent, and none with an endless boundary is read', async () => {
  // A thousand bytes run through all 256 values, so a detour through text anywhere on the way
  // would change them.
  const bytes = Buffer.from(Array.from({ length: 1000 }, (_, at) => at % 256));
  modules.trial = () => out(true, '', param_file('paper')?.bytes.equals(bytes) && param_file('paper')?.name);
  const form = new FormData();
  form.set('paper', new File([bytes], 'Aadhaar "front".jpg'));
  const answer = await fetch(`${world.url}/portal_api/trial.php`, { method: 'POST', body: form });
  assert.equal((await answer.json()).results, 'Aadhaar "front".jpg');
  // Eighty characters exceed what form() lets through, so the refusal comes before the form is
  // parsed.
  const type = { 'content-type': `multipart/form-data; boundary=${'a'.repeat(80)}` };
  assert.equal(await send('trial.php', `--${'a'.repeat(80)}`, type), '200 BAD_INPUT');
});

test('a body has a modest number of fields and levels, in whatever form it comes', async () => {
  const fields = (count: number) =>
    Array.from({ length: count }, (_, at): [string, string] => [`f${at}`, '']);
  const forms = (count: number) => {
    const multipart = new FormData();
    for (const [name, value] of fields(count)) multipart.set(name, value);
    return [multipart, new URLSearchParams(fields(count)), JSON.stringify(Object.fromEntries(fields(count)))];
  };
  const nested = (depth: number) => `{"a":${'['.repeat(depth)}${']'.repeat(depth)}}`;
  // The brackets stand inside a text, behind an escaped backslash and an escaped quote, so
  // measure_json must skip both escapes to stay in the text. The list's 100,000 values lie at
  // depth 2 and count as values, not as fields: only two fields are counted.
  const only_text = JSON.stringify({ a: `\\"${'[,'.repeat(3000)}`, list: Array(100_000).fill(1) });
  for (const body of [...forms(1900), nested(20), only_text])
    assert.equal(await send('user.php?action=states', body, signed_in), '200 OK');
  // With a limit of 2000, 2100 fields are refused in all three forms, and 1900 pass above. The
  // nesting limit is 32, and nested(20) reaches 21 with its outer brace.
  for (const body of [...forms(2100), nested(20_000)])
    assert.equal(await send('user.php?action=states', body, signed_in), '413 BAD_INPUT');
  assert.equal(await send('callback.php/101', nested(20_000)), '413 BAD_INPUT');
  // Leading blanks must not hide JSON from the measuring. A bare list gives no fields, yet its
  // bracket and 2099 commas at depth 1 count as 2100.
  for (const body of [' '.repeat(100) + nested(20_000), JSON.stringify(Array(2100).fill(0))])
    assert.equal(await send('hubble_hook.php', body), '413 BAD_INPUT');
});

test('what is no text, or too long for its place, is refused and breaks nothing', async () => {
  // Turning this into a text or a number throws a TypeError, as neither property is a function. It
  // survives JSON, so a client can send it.
  const odd = { toString: 1, valueOf: 1 };
  // He has no bank account yet: one that is saved is never replaced.
  const member = world.accounts.second_retailer;
  const bank = {
    mobile_no: member.mobile_no,
    email_id: 'a@example.in',
    password: member.password,
    ifsc: 'SBIN0000001',
  };
  const long = '1'.repeat(70_000);
  for (const [module, action, fields] of [
    ['admin', 'operators_bulk', { op: 'active', value: '1', ids: [odd] }],
    ['admin', 'operators_bulk', { op: 'active', value: '1', ids: [...Array(70_000).keys()] }],
    ['admin', 'plan_save', { name: 'Retailer', values: { gas: odd } }],
    ['user', 'update_profile', { ...bank, account_no: long }],
    ['user', 'update_profile', { ...bank, account_no: '12345678', beneficiary_name: long }],
  ] as const) {
    const { code } = await world.call(module, action, fields, module === 'admin' ? mainadmin : member);
    assert.equal(code, 'BAD_INPUT', action);
  }
});
