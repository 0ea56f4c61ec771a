import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { after, test } from 'node:test';
import { start_world, until } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { smsch_all } from './chain.ts';
import { smsch_cfg, smsch_store } from './chain-settings.ts';
import { sms_row_send } from './gateway-row.ts';
import { smsch_pns_accepted } from './pns-chat.ts';
import { msg_redact } from './redact.ts';
import { send_template } from './templates.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value, insert } = world.sql;

/** A gateway that answers what its address asks for, and repeats what it was sent. */
const echo = createServer(({ url = '' }, response) =>
  response.end(new URL(url, 'http://echo').searchParams.get('reply') ?? `{"status":"error","got":"${url}"}`),
).listen(0, 'localhost');
await once(echo, 'listening');
after(() => echo.close());
const echo_url = `http://localhost:${(echo.address() as AddressInfo).port}`;
(local_config().reach_only as string[]).push(echo_url);

const add_gateway = (api_type: string, url: string) =>
  insert(
    `INSERT INTO sms_apis (api_type, status, url, api_headers, status_key, success_value)
     VALUES (?, 'ACTIVE', ?, 'Authorization: Bearer hush\nX-Shop: kavro', 'status', 'success')`,
    [api_type, url],
  );

const labels = async () => (await as_request(smsch_all)).map(({ key }) => key);

test('the next channel takes over, and the log holds neither code nor number nor key', async () => {
  await execute('DELETE FROM sms_apis');
  const first = await add_gateway('TEXT', `${echo_url}/?apikey=hush&to=@mobile&text=@msg`);
  const second = await add_gateway('TEXT', `${world.simulators}/sms/send?key=hush&to=@mobile&text=@msg`);
  const variables = { OTP: '482193', EMAIL: 'asha@example.in' };
  const delivery = await as_request(() => send_template('OTP', '9848211234', variables));
  assert.deepEqual(
    { ...delivery, detail: '', calls: delivery.calls.map(({ ok }) => ok) },
    {
      sent: true,
      tried: 2,
      detail: '',
      mail: 'queued',
      via: `SMS API #${second} (TEXT, GET)`,
      calls: ['0', '1'],
    },
  );
  assert.match(delivery.detail, new RegExp(`^SMS API #${first} \\(TEXT, GET\\) HTTP 200 .*\\*{4}%20is`));
  for (const to of ['9848211234', 'asha@example.in'])
    assert.match((await world.messages(to))[0]?.text ?? '', /482193 is your one-time code/);

  const logged = await fetch_all(
    "SELECT target, ok, reply, request FROM api_msg_log WHERE target IN ('98XXXXXX34', 'as***@example.in') ORDER BY id",
  );
  assert.deepEqual(
    logged.map(({ target, ok }) => [target, ok]),
    [
      ['98XXXXXX34', 0],
      ['98XXXXXX34', 1],
      ['as***@example.in', 1],
    ],
  );
  assert.doesNotMatch(JSON.stringify([logged, delivery]), /482193|hush|asha@/);
});

test('a name and a number that somebody typed are no links in a mail or text from us', async () => {
  const link = /:\/\/|\p{L}[.。．｡]\p{L}{2}|\d\.\d+\.\d/u;
  const typed = [
    'refund at https://kavro-kyc.in/r/94',
    'S.K. Traders kavro-kyc。in',
    'www.kavro-kyc\u200b.in',
    'http://198.51.100.7/pay',
  ];
  for (const [nth, NUMBER] of typed.entries()) {
    const EMAIL = `somebody${nth}@example.in`;
    const words = { NAME: NUMBER, OPERATOR: 'City Power', AMOUNT: '450.00', STATUS: 'failed', NUMBER, EMAIL };
    await as_request(() => send_template('TRANSACTION_UPDATA', '9848211239', words));
    for (const to of [EMAIL, '9848211239']) {
      const { text } = await until(async () => (await world.messages(to))[0]);
      assert.match(text, /City Power recharge of Rs\.450\.00 for .*(refund at|S\.K\. Traders|www|198)/);
      assert.doesNotMatch(text.replace(/<[^>]+>|Rs\.\S+/g, ''), link);
    }
  }
});

test('channels are offered in their order, and PNS Chat carries texts and WhatsApp', async () => {
  await execute('DELETE FROM sms_apis');
  const [three, four, five] = [
    await add_gateway('TEXT', ''),
    await add_gateway('WhatsApp', ''),
    await add_gateway('TEXT', ''),
  ].map((id) => `row:${id}`);
  // An older portal wrote the number of a text without quotes.
  const sms_map = JSON.parse('{"OTP":{"sid":32346,"params":{"otp":"OTP"}}}');
  const save = (order: string[]) =>
    as_request(() =>
      smsch_store({ ...smsch_cfg(), order, pns: { ...smsch_cfg().pns, authkey: 'hush', sms_map } }),
    );
  await save([]);
  assert.deepEqual(await labels(), [three, five, 'pns_sms', four, 'pns_wa']);
  await save(['pns_wa', 'gone', five!]);
  assert.deepEqual(await labels(), ['pns_wa', five, three, 'pns_sms', four]);

  const send = (name: string, variables: Record<string, string>) =>
    as_request(() => send_template(name, '919876543210', variables));
  assert.equal((await send('OTP', { OTP: '7301' })).via, 'PNS Chat WhatsApp');
  assert.equal((await send('OTP', { OTP: '7302', _only: 'pns_sms' })).via, 'PNS Chat SMS');
  // A text-only template passes by WhatsApp, although that stands first; gateways without a URL are no attempt.
  const register = { NAME: 'आशा', USER_ID: 'RT1', PASSWORD: 'se cret', PIN: '825377' };
  const { tried, via } = await send('REGISTER', register);
  assert.deepEqual([tried, via], [1, 'PNS Chat SMS']);
  const [whole, ...codes] = await world.messages('9876543210');
  assert.match(whole!.text, /आशा.*RT1.*se cret.*825377/);
  assert.deepEqual(
    codes.map(({ text }) => text),
    ['otp: 7302', '7301'],
  );
  const last = await fetch_one('SELECT request FROM api_msg_log ORDER BY id DESC LIMIT 1');
  assert.doesNotMatch(String(last?.request), /hush|se%20cret|825377|9876543210/);
});

test('a gateway reads the text as it was meant, whatever its body is written in', async () => {
  const bodies: string[] = [];
  const gateway = createServer((call, response) => {
    text(call).then((body) => {
      bodies.push(body);
      response.end('\ufeff{"status":"success"}');
    });
  }).listen(0, 'localhost');
  await once(gateway, 'listening');
  after(() => gateway.close());
  const url = `http://localhost:${(gateway.address() as AddressInfo).port}/`;
  (local_config().reach_only as string[]).push(url);
  const asked = { id: 0, api_type: 'TEXT', method: 'POST', status: 'ACTIVE', url, type: 'JSON' };
  const rule = { status_key: 'status', success_value: 'success' };
  const message = 'Fish & "Chips" $& to @mobile\n₹ 5';
  const written = {
    'content-type: application/json': 'Fish & \\"Chips\\" $& to @mobile\\n₹ 5',
    'Content-Type: text/xml': 'Fish &amp; &quot;Chips&quot; $&amp; to @mobile\n₹ 5',
    'X-Shop: kavro': encodeURIComponent(message),
  };
  for (const [api_headers, body] of Object.entries(written)) {
    const row = { ...asked, ...rule, api_headers, query_string: '@mobile|@msg' };
    const sent = await as_request(() => sms_row_send(row, { dlt_template_id: '' }, message, '9848211234'));
    assert.deepEqual([sent.ok, bodies.pop()], [true, `9848211234|${body}`]);
    assert.doesNotMatch(msg_redact(sent.request, '', message), /Chips/);
  }
});

test('columns that an older portal left without a value stop no message', async () => {
  await execute('DELETE FROM sms_apis');
  await execute('ALTER TABLE sms_apis MODIFY api_headers TEXT NULL, MODIFY query_string TEXT NULL');
  await execute('ALTER TABLE sms_templates MODIFY dlt_template_id VARCHAR(60) NULL');
  await execute('UPDATE sms_templates SET dlt_template_id = NULL');
  const url = `${world.simulators}/sms/send?key=hush&to=@mobile&text=@msg&template=@templateid`;
  const _only = `row:${await add_gateway('TEXT', url)}`;
  await execute('UPDATE sms_apis SET api_headers = NULL, query_string = NULL');
  const delivery = await as_request(() => send_template('OTP', '9848211235', { OTP: '4822', _only }));
  assert.equal(delivery.sent, true, delivery.detail);
  const sent = await fetch_value<string>('SELECT request FROM api_msg_log ORDER BY id DESC LIMIT 1');
  assert.match(sent!, /&template=$/);
});

test('only a clear yes counts as accepted', async () => {
  const row = { id: 0, api_type: 'TEXT', method: 'GET', status: 'ACTIVE', query_string: '', api_headers: '' };
  const cases = [
    ['JSON', 'status', 'success', '{"status":" Success"}', true],
    ['JSON', 'status', 'ok', '{"status":"1"}', false],
    ['JSON', 'status', 'ok', '{"status":1}', true],
    ['JSON', 'status', 'ok', '<html>ok</html>', false],
    ['XML', 'status', 'ok', '<?xml version="1.0"?><r><status>ok</status></r>', true],
    ['XML', 'status', 'ok', '<r><status>OK</status></r>', false],
    ['TEXT', '', '', 'Sent', true],
    ['TEXT', 'status', 'Sent', 'Sent', false],
  ] as const;
  for (const [type, status_key, success_value, reply, accepted] of cases) {
    const url = `${echo_url}/?reply=${encodeURIComponent(reply)}`;
    const asked = { ...row, type, status_key, success_value, url };
    const { ok } = await as_request(() => sms_row_send(asked, { dlt_template_id: '' }, '', ''));
    assert.equal(ok, accepted, `${type} ${reply}`);
  }
  const replies = [
    ['{"Message":"Submitted Successfully"}', true],
    ['{"Message":"Message was not submitted"}', false],
    ['{"LogID":"","status":"success"}', true],
    ['Submitted Successfully', false],
  ] as const;
  for (const [reply, accepted] of replies) assert.equal(smsch_pns_accepted(200, reply), accepted, reply);
});
