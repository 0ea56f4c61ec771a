/*
 * Runs all simulators in one process on free ports and talks to them from outside, over HTTP and
 * raw SMTP. The tests share that one world, so each uses order ids of its own for a provider, and
 * a choice set for the next call must be used up before the test ends.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { createInterface } from 'node:readline';
import { after, before, test } from 'node:test';
import { type Simulators, start_simulators } from './main.ts';

let world: Simulators;
before(async () => {
  world = await start_simulators({ port: 0, host: '127.0.0.1' });
});
after(() => world.stop());

const get = async (path: string) => (await fetch(world.url + path)).json();
/**
 * Gives the raw text, since some answers are XML, HTML or deliberately unreadable. Callers that
 * expect JSON parse it themselves.
 */
const post = async (path: string, fields: Record<string, string>) =>
  (await fetch(world.url + path, { method: 'POST', body: JSON.stringify(fields) })).text();

const order = (provider: string, order: string, number: string) =>
  post(`/provider/${provider}/recharge`, { key: 'k', number, amount: '199', operator: 'JO', order });

test('a pending order ends by its callback, and says the same when asked', async () => {
  const reports: string[] = [];
  const service = createServer((request, response) => {
    reports.push(request.url!);
    response.end('{"status":true,"message":"pending -> success"}');
  }).listen(0, '127.0.0.1');
  await once(service, 'listening');
  const { port } = service.address() as AddressInfo;
  const callback = `http://127.0.0.1:${port}/portal_api/callback.php/101`;
  await post('/settings', { provider: 'one', callback, after: '0.01' });

  // Listens before the order is sent; a callback that came in between would otherwise be missed
  // and the test would hang.
  const arrived = once(service, 'request');
  assert.equal(JSON.parse(await order('one', 'A1', '9800000093')).status, 'PENDING');
  await arrived;
  // request.url holds only path and query, so the URL needs some base. Which one does not matter,
  // as only path and parameters are checked.
  const report = new URL(reports[0]!, world.url);
  assert.equal(report.pathname, '/portal_api/callback.php/101');
  const asked = await get('/provider/one/status?key=k&order=A1');
  assert.deepEqual(
    [report.searchParams.get('status'), report.searchParams.get('order_id'), report.searchParams.get('opid')],
    ['SUCCESS', 'A1', asked.opid],
  );

  // Sending the same order again must raise its count to 2, which the page then shows as an alarm.
  await order('one', 'A1', '9800000093');
  assert.equal((await get('/orders?about=A1'))[0].calls, 2);
  assert.match(await (await fetch(world.url)).text(), /This order arrived 2 times/);
  service.close();
  // Ends connections that the callback's sender may keep open, which would hold up the server's
  // closing.
  service.closeAllConnections();
});

test('the number or a choice decides how an order ends', async () => {
  assert.match(await order('two', 'B1', '9800000092'), /<status>FAILED</);
  // The same ending, 92, fails at provider two but succeeds at three. The txid is matched as text
  // because 18 digits exceed what a JavaScript number holds exactly.
  assert.match(await order('three', 'B1', '9800000092'), /"SUCCESS".*"txid":\d{18},/);
  assert.match(await order('one', 'B2', '9800000091'), /FAILED/);
  assert.match(await order('two', 'B2', '9800000091'), /FAILED/);
  const unreadable = await order('one', 'B3', '9800000096');
  assert.throws(() => JSON.parse(unreadable));

  // The choice holds for one call only: B4 gets the HTML error page, and B5, with the same number,
  // succeeds.
  await post('/next', { provider: 'one', outcome: 'html' });
  assert.match(await order('one', 'B4', '9800000001'), /Bad Gateway/);
  assert.match(await order('one', 'B5', '9800000001'), /SUCCESS/);
  // Nobody can know what became of an order that was answered before a restart without its number.
  assert.equal((await get('/provider/one/status?key=k&order=OLD&txid=77')).status, 'UNKNOWN');
  // An empty txid means that no answer ever arrived, so the unknown order counts as failed; with
  // txid 77 above it stays unknown.
  assert.equal((await get('/provider/one/status?key=k&order=NEVER&txid=')).status, 'FAILED');
});

test('a mail arrives as text, and the page shows its one-time code', async () => {
  const base64 = (text: string) => Buffer.from(text).toString('base64');
  // The whole mail is one entry of the loop below, because it gets a single reply. Its last line,
  // a lone dot, ends the DATA part.
  const mail = [
    `Subject: =?UTF-8?B?${base64('आपका OTP')}?=`,
    'Content-Type: text/html; charset=UTF-8',
    'Content-Transfer-Encoding: base64',
    '',
    base64('<h1>Kavro</h1><p>Your code is 4821.<br>Don&#039;t share it &lt;ever&gt;</p>'),
    '.',
  ].join('\r\n');
  const socket = connect(world.mail_port, '127.0.0.1');
  const replies = createInterface({ input: socket })[Symbol.asyncIterator]();
  const reply = async () => {
    for (;;) {
      const line = String((await replies.next()).value);
      // In SMTP a hyphen after the code, as in "250-", announces more lines; only the last line of
      // a reply lacks it. EHLO is usually answered with several.
      if (line[3] !== '-') return line.slice(0, 3);
    }
  };
  // Takes the server's greeting first, or each later code would be matched to the wrong command.
  await reply();
  const codes: string[] = [];
  for (const line of ['EHLO shop', 'MAIL FROM:<a@kavro.test>', 'RCPT TO:<Asha@Example.in>', 'DATA', mail]) {
    socket.write(`${line}\r\n`);
    codes.push(await reply());
  }
  socket.end('QUIT\r\n');
  assert.deepEqual(codes, ['250', '250', '250', '354', '250']);

  const [received] = await get('/messages?to=asha@example.in');
  assert.equal(received.text, "आपका OTP\nKavro\nYour code is 4821.\nDon't share it <ever>");
  const shown = await (await fetch(world.url)).text();
  assert.match(shown, /<p class="code">4821</);
  // The decoded text contains "<ever>", which the page must escape rather than pass on as a tag.
  assert.doesNotMatch(shown, /<ever>/);
});
