/*
 * Sells searches through the endpoint, lets the job settle those that wait, and checks the
 * answers, the history and the money moved for each order. The last two digits of the Aadhaar
 * number choose how the test provider behaves, now and when the job asks later. Each test uses
 * numbers of its own, because one that was just searched is refused. World and config are shared,
 * so a test that others follow has to put back what they rely on.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import test from 'node:test';
import { paise } from '../../../contract/money.ts';
import { before_late_answers } from '../../../test/late.ts';
import { moved_by } from '../../../test/money.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world, until } from '../../../test/world.ts';
import { now } from '../../frame/clock.ts';
import { local_config } from '../../frame/config.ts';
import { as_request } from '../../frame/request.ts';
import { paid_order } from '../../money/order-kind.ts';
import { fail_order } from '../../money/order-life.ts';
import { pay_for_order } from '../../money/pay-order.ts';
import { SEARCHES, type Search } from './orders.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer } = world.accounts;
const { admin } = office_helpers(world);

const search = (uid: string, who = retailer, fields = {}) =>
  world.call(
    'pan',
    'find_pan',
    { name: 'Mira Kale', dob: '1990-01-31', uid, t_pin: who.t_pin, ...fields },
    who,
  );
const history = async () => (await world.call('pan', 'find_pan_history', {}, retailer)).results as Search[];

const PAID = { RT1000001: '-45.00' };
/**
 * Shares are paid only on success: 5 + 3 + 2 + 5 makes 15.00 out of the 45.00 paid. `PAID` alone
 * therefore means that the search is still open.
 */
const SOLD = { ...PAID, DT1000001: '5.00', SD1000001: '3.00', WL1000001: '2.00', ADMIN: '5.00' };
/**
 * Nobody else is listed, so a match also proves that no share was paid.
 */
const RETURNED = { RT1000001: '0.00' };

test('every answer leaves the right money, at once and after the job', async () => {
  const cases = [
    ['00', 'success', SOLD, SOLD],
    ['91', 'failed', RETURNED, RETURNED],
    ['93', 'pending', PAID, SOLD],
    ['94', 'pending', PAID, RETURNED],
    ['96', 'pending', PAID, SOLD],
  ] as const;
  const orders: string[] = [];
  for (const [ending, state, money] of cases) {
    const { status, results } = await search(`5000111122${ending}`);
    assert.deepEqual([status, results.state], [state !== 'failed', state], ending);
    assert.deepEqual(await moved_by(results.order_id), money, ending);
    orders.push(results.order_id);
  }
  // A status that cannot be read is no failure either.
  await world.next('rechpay/status', 'html', 3);
  // Three orders wait, so three unreadable answers last for one round of the job.
  await world.job('pan');
  // This is the order ending in 94, which a readable status will refund. It shows best that an
  // unreadable one does not.
  assert.deepEqual(await moved_by(orders[3]!), PAID);
  // Two jobs run at once to show that an order settles once: otherwise shares or refunds would be
  // doubled.
  await Promise.all([world.job('pan'), world.job('pan')]);
  assert.deepEqual(
    await Promise.all(orders.map(moved_by)),
    cases.map(([, , , later]) => later),
  );

  const rows = await history();
  // From the last search back the endings are 96, 94, 93, 91 and 00; the refunded 94 and 91 have
  // no PAN.
  assert.deepEqual(
    rows.map(({ pan }) => String(pan).length),
    [10, 0, 10, 0, 10],
  );
  // Newest first. One that failed later is no longer "accepted" either.
  assert.deepEqual([rows[1]!.status, rows[1]!.remark], ['Rejected', 'Request failed']);
  const shown = [
    rows,
    await fetch_all('SELECT remark FROM paymentreq'),
    await fetch_all('SELECT logs FROM findpan'),
  ];
  // Masking turns 500011112200 into XXXXXXXX2200, so these ten digits appear only where the number
  // was kept whole.
  assert.doesNotMatch(JSON.stringify(shown), /5000111122/);
});

test('a number is searched once in ten minutes, unless nothing came of it', async () => {
  const taps = await Promise.all([1, 2, 3].map(() => search('600011112200')));
  assert.deepEqual(taps.map(({ code }) => code).sort(), ['DUPLICATE', 'DUPLICATE', undefined]);
  // The window belongs to the number, not to the seller.
  assert.equal((await search('600011112200', second_retailer)).code, 'DUPLICATE');
  // One second beyond the 600 that `searched_lately` looks back.
  await execute('UPDATE findpan SET date_time = date_time - INTERVAL 601 SECOND WHERE uid = ?', [
    '600011112200',
  ]);
  await world.next('rechpay/panfind', 'refused');
  assert.equal((await search('600011112200')).message, 'Failed! No PAN is linked to this Aadhaar');
  // The refused search just before does not block this one, for only rows that succeeded or wait
  // are counted.
  assert.equal((await search('600011112200')).status, true);
});

test('a PAN that comes after the refund is not shown', async () => {
  const { answer, row } = await before_late_answers(async () => {
    // Not awaited: the row has to be refunded while the provider's answer is still held back.
    const answer = search('700011112297');
    const row = await until(() => fetch_one<Search>("SELECT * FROM findpan WHERE uid = '700011112297'"));
    await as_request(async () => fail_order((await paid_order(SEARCHES, row))!, { refund: 'Refund' }));
    // Inside an object the promise is handed back unawaited; returned bare, it would be waited for
    // here.
    return { answer, row };
  });
  assert.deepEqual((await answer).results, { order_id: row.order_id, state: 'failed' });
  assert.deepEqual(await moved_by(row.order_id), RETURNED);
  // Proves that the PAN did arrive, though the refunded order did not take it.
  assert.match((await fetch_value<string>('SELECT logs FROM findpan WHERE id = ?', [row.id!]))!, /pan_no/);
  // Put in by hand, so that the history query itself has a PAN to hide.
  await execute("UPDATE findpan SET pan = 'ABCPK1234F' WHERE id = ?", [row.id!]);
  assert.equal((await history())[0]!.pan, '');
});

test('a search that never reached the provider is paid back, unless it may still be on its way', async () => {
  const person = { name: 'Mira Kale', dob: '1990-01-31' };
  // Debits and writes the row without calling the provider, as if the service had stopped in
  // between.
  const paid = (uid: string, seconds: number, logs: string | null) =>
    as_request(async () => {
      const date_time = now(Date.now() - seconds * 1000);
      const terms = { order_id: `LOST${uid}`, price: paise(45), remark: '' };
      const row = () => ({ ...person, uid, date_time, logs });
      return (await pay_for_order(SEARCHES, retailer, { ...terms, row })).order_id;
    });
  // Old enough to give up, and neither log holds a `status`: one is missing, the other records
  // only a failed connection.
  const lost = [
    await paid('720011112201', 130, null),
    await paid('720011112202', 130, '{"message":"Provider is not reachable.","http":0}'),
  ];
  // At 100 seconds the first is too young to give up. The second is old enough, but its logged
  // status shows that the provider had it.
  const open = [
    await paid('720011112203', 100, null),
    await paid('720011112204', 130, '{"status":"Pending"}'),
  ];
  await world.job('pan');
  for (const order_id of lost) assert.deepEqual(await moved_by(order_id), RETURNED);
  for (const order_id of open) assert.deepEqual(await moved_by(order_id), PAID);
});

test('a success without a PAN waits until the job brings one', async (t) => {
  let ref_id = '';
  // One body serves both calls: `panfind` looks for `results.pan_no`, which is never sent, and
  // `status` reads `results.ref_id`. That is read anew for each request, so the test can change it
  // midway.
  const provider = createServer((_, response) =>
    response.end(JSON.stringify({ status: 'SUCCESS', results: { status: 'SUCCESS', ref_id } })),
  ).listen(0, '127.0.0.1');
  await once(provider, 'listening');
  const rechpay = `http://127.0.0.1:${(provider.address() as AddressInfo).port}`;
  const { addresses, reach_only } = local_config();
  Object.assign(local_config(), { addresses: { rechpay }, reach_only: [rechpay] });
  // Runs even if an assertion fails, so the tests below get the usual provider back.
  t.after(() => {
    Object.assign(local_config(), { addresses, reach_only });
    provider.close();
  });

  const { status, results } = await search('710011112200');
  assert.deepEqual([status, results.state], [true, 'pending']);
  // SUCCESS with an empty `ref_id` is not a whole PAN, so the job neither pays shares nor refunds.
  await world.job('pan');
  assert.deepEqual(await moved_by(results.order_id), PAID);
  ref_id = 'ABCPK1234F';
  await world.job('pan');
  assert.deepEqual([(await history())[0]!.pan, await moved_by(results.order_id)], ['ABCPK1234F', SOLD]);
});

test('a PAN still comes after the office has called the search a success, and a late refusal changes nothing', async () => {
  const forced = async (uid: string) => {
    const { order_id } = (await search(uid)).results;
    const id = await fetch_value('SELECT id FROM findpan WHERE order_id = ?', [order_id]);
    assert.ok((await admin('svc_force', { service: 'find', id, status: 'success' })).status);
    return order_id;
  };
  // Left alone, the first would bring a PAN and the second a refund.
  const orders = [await forced('720011112293'), await forced('720011112294')];
  await world.job('pan');
  const rows = (await history()).filter(({ order_id }) => orders.includes(order_id));
  assert.deepEqual(
    rows.map(({ status, pan }) => [status, String(pan).length]),
    [
      ['Success', 0],
      ['Success', 10],
    ],
  );
  // The shares were paid when the office forced the success; the PAN that came later only filled
  // the row.
  for (const order of orders) assert.deepEqual(await moved_by(order), SOLD);
});

test('what cannot be sold is refused before the PIN', async () => {
  // The empty PIN would be refused too, so these codes show which checks come before it.
  const refusal = async (uid = '800011112200') => (await search(uid, retailer, { t_pin: '' })).code;
  assert.equal(await refusal('80001111220'), 'BAD_INPUT');
  local_config().rechpayToken = '';
  assert.equal(await refusal(), 'CONFIG');
  local_config().rechpayToken = 'demo';
  // Nothing puts this price back, so a test added below would find searches unsold.
  await execute("UPDATE plans SET panfind = 0 WHERE name = 'Retailer'");
  assert.equal(await refusal(), 'NO_RATE');
});
