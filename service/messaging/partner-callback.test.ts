import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { public_address } from '../frame/public-address.ts';
import { partner_http_callback } from './partner-callback.ts';

const world = await start_world();
const { port } = new URL(world.simulators);

test('a callback goes nowhere inside, and follows no redirect', async (t) => {
  const logged = t.mock.method(console, 'error', () => {});
  const half_inside = (host: string) => public_address(host, async () => ['93.184.216.34', '10.0.0.5']);
  const cases = [
    [`${world.simulators}/partner/callback`, 'refused (internal address): localhost'],
    [`http://127.0.0.1:${port}/partner/callback`, 'refused (internal address): 127.0.0.1'],
    [`http://[::1]:${port}/partner/callback`, 'refused (internal address): [::1]'],
    ['https://his.example/callback', 'refused (internal address): his.example', half_inside],
    ['https://partner.example.in/callback', 'host does not resolve: partner.example.in'],
    ['https://name:word@partner.example/callback', ''],
    ['ftp://partner.example/callback', ''],
  ] as const;
  for (const [address, told, judge] of cases) {
    logged.mock.resetCalls();
    await partner_http_callback(address, 'orderid=INSIDE', judge);
    const lines = logged.mock.calls.map(({ arguments: [line] }) =>
      String(line).replace(/.*\] callback /, ''),
    );
    assert.equal(lines.join(), told, address);
  }
  assert.deepEqual(await world.calls('INSIDE'), []);

  await partner_http_callback('https://partner.example/../moved?shop=7#top', 'orderid=MOVED');
  assert.deepEqual(
    (await world.calls('MOVED')).map(({ url }) => url),
    ['/partner/moved?shop=7&orderid=MOVED'],
  );
});
