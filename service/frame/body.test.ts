import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const { retailer, mainadmin } = world.accounts;

const MB = 1024 * 1024;
const signed_in = { authorization: `Bearer ${retailer.app_token}` };

beforeEach(() => world.sql.execute('DELETE FROM api_throttle'));

/** The HTTP status and the code of the answer. */
async function send(address: string, body: RequestInit['body'], headers = {}): Promise<string> {
  const options = { method: 'POST', body, headers, duplex: 'half' } as RequestInit;
  const answer = await fetch(`${world.url}/portal_api/${address}`, options);
  const { code = 'OK' } = (await answer.json()) as { code?: string };
  return `${answer.status} ${code}`;
}

test('strangers send little, and large bodies are read only where uploads go, after a session in a header', async () => {
  const padded = (action: string, size: number) =>
    JSON.stringify({ action, app_token: retailer.app_token }).padEnd(size);
  for (const [module, action, size, headers, answer] of [
    ['wallet', 'balance', MB, {}, '200 OK'],
    ['wallet', 'balance', MB + 1, signed_in, '413 BAD_INPUT'],
    ['auth', 'session', 30_000, signed_in, '200 OK'],
    ['auth', 'session', 40_000, signed_in, '413 BAD_INPUT'],
    ['user', 'profile', 100_000, {}, '200 OK'],
    ['user', 'profile', 110_000, {}, '401 AUTH'],
    ['user', 'profile', MB + 1, { 'x-app-token': '0'.repeat(retailer.app_token.length) }, '401 AUTH'],
    ['user', 'profile', 8 * MB, signed_in, '200 OK'],
    ['user', 'profile', 8 * MB + 1, signed_in, '413 BAD_INPUT'],
  ] as const) {
    const body = padded(action, size);
    assert.equal(await send(`${module}.php`, body, headers), answer, `${module} ${size}`);
    const unannounced = new Blob([body]).stream();
    assert.equal(await send(`${module}.php`, unannounced, headers), answer, `${module} ${size} in pieces`);
  }
});

test('one account sends a dozen uploads a minute, and more are not even read', async () => {
  const upload = () => send('user.php?action=states', ' '.repeat(MB + 1), signed_in);
  const answers = await Promise.all(Array.from({ length: 15 }, upload));
  assert.equal(answers.filter((answer) => answer === '429 RATE_LIMIT').length, 3, answers.join());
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
  const only_text = JSON.stringify({ a: `\\"${'[,'.repeat(3000)}`, list: Array(900).fill(1) });
  for (const body of [...forms(900), nested(20), only_text])
    assert.equal(await send('user.php?action=states', body, signed_in), '200 OK');
  for (const body of [...forms(1100), nested(20_000)])
    assert.equal(await send('user.php?action=states', body, signed_in), '413 BAD_INPUT');
  assert.equal(await send('callback.php/101', nested(20_000)), '413 BAD_INPUT');
  for (const body of [' '.repeat(100) + nested(20_000), JSON.stringify(Array(1100).fill(0))])
    assert.equal(await send('hubble_hook.php', body), '413 BAD_INPUT');
});

test('long lists are read only from the office: read, they take twenty times their size until the answer', async () => {
  const list = (length: number) => JSON.stringify({ action: 'states', list: Array(length).fill([]) });
  const office = { authorization: `Bearer ${mainadmin.app_token}` };
  for (const [module, length, headers, answer] of [
    ['user', 450, signed_in, '200 OK'],
    ['user', 550, signed_in, '413 BAD_INPUT'],
    ['wallet', 550, signed_in, '413 BAD_INPUT'],
    ['hubble_hook', 550, {}, '413 BAD_INPUT'],
    ['admin', 550, {}, '401 AUTH'],
    ['admin', 550, signed_in, '413 BAD_INPUT'],
    ['admin', 100_000, office, '400 BAD_ACTION'],
    ['admin', 260_000, office, '413 BAD_INPUT'],
  ] as const)
    assert.equal(await send(`${module}.php`, list(length), headers), answer, `${module} ${length}`);
  const long_address = `user.php?action=states&${Array.from({ length: 1100 }, (_, at) => at).join('&')}`;
  assert.equal(await send(long_address, '', signed_in), '413 BAD_INPUT');
});

test('what is no text, or too long for its place, is refused and breaks nothing', async () => {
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
