/*
 * Plays random lives of orders against a running world and checks that the table and the providers
 * agree in the end. `sell` runs four shops over one list of numbers, and `live` sells each and
 * fires random deeds at it. `check` then ages all orders, runs the job once more and compares each
 * status with what was delivered. Both tests share one table, so the second counts the first's
 * orders too: 40 and 30 make 70.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { start_world, until } from '../../test/world.ts';
import { refused_calls } from '../frame/http.ts';
import { as_request } from '../frame/request.ts';
import { callback_key_for } from '../frame/secrets.ts';
import type { Order } from './orders.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one } = world.sql;
const { retailer, mainadmin } = world.accounts;

/**
 * Needs a list that is not empty: the `!` only hides the undefined from the type checker. Nothing
 * fixes the draw, so each run plays other lives.
 */
const any = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)]!;

/** Sold, refused, refused by the first provider only, pending with either end. */
const ENDINGS = ['00', '91', '92', '93', '93', '94', '94'];

const older = (order_id: string, seconds: number) =>
  execute('UPDATE recharges SET time = time - INTERVAL ? SECOND WHERE order_id = ?', [seconds, order_id]);

const cron = () => world.job('recharge');

const addresses = await fetch_all<{ api_id: number; api_url: string }>(
  'SELECT api_id, api_url FROM apis WHERE api_id IN (1, 2)',
);

/** For a moment no new order reaches the provider. */
async function cut_off(): Promise<void> {
  const { api_id, api_url } = any(addresses);
  const lead_to = (url: string) => execute('UPDATE apis SET api_url = ? WHERE api_id = ?', [url, api_id]);
  await lead_to('http://localhost:1/order');
  await sleep(100);
  // Puts back the address read at the start, so that two overlapping calls cannot keep the
  // localhost one as if it were real.
  await lead_to(api_url);
  refused_calls.length = 0;
}

/** A provider that finds out later that it failed after all; one that cannot be asked might be heard in the wrong order. */
const take_back = (provider: string, order: string) =>
  fetch(`${world.simulators}/callback`, {
    method: 'POST',
    body: new URLSearchParams({ provider, order, status: 'failed' }),
  });

/** Sells once, and lets everybody who can move the order do so, in any order and at once. */
async function live(number: string, can_be_asked: boolean): Promise<void> {
  await execute('DELETE FROM api_throttle');
  const sale = { number, operator: '1', amount: 199, t_pin: retailer.t_pin };
  const { order_id } = (await world.call('recharge', 'submit', sale, retailer)).results;
  const { id } = (await fetch_one<Order>('SELECT id FROM recharges WHERE order_id = ?', [order_id]))!;
  const admin = (action: string, fields = {}) =>
    world.call('admin', action, { id, t_pin: mainadmin.t_pin, ...fields }, mainadmin);
  const report = (api_id: number, status: string) =>
    fetch(`${world.url}/portal_api/callback.php/${api_id}?status=${status}&order_id=${order_id}`);
  // Functions, so that nothing starts before it is drawn. Where providers cannot be asked, a
  // second `cron` stands in for `take_back`.
  const deeds: Array<() => Promise<unknown>> = [
    () => older(order_id, 130),
    () => older(order_id, 400),
    () => report(any([1, 2]), any(['FAILED', 'SUCCESS'])),
    () => admin('recharge_check'),
    () => admin('recharge_resend', { api_id: any([1, 2]) }),
    () => world.call('recharge', 'dispute', { id }, retailer),
    () => (can_be_asked ? take_back(any(['one', 'two']), order_id) : cron()),
    cron,
    cut_off,
  ];
  // Twelve draws in all. A round begins when the three deeds before it are done, and a round may
  // draw one deed twice.
  for (let round = 0; round < 4; round++) await Promise.all(Array.from({ length: 3 }, () => any(deeds)()));
}

type Sold = { order: string; number: string; state: string; calls: number; callback: string };

const orders_outside = async (): Promise<Sold[]> => world.look('/orders');

/** Nobody may be charged for what was not delivered, and nothing be delivered for nothing. */
async function check(orders: number): Promise<void> {
  // A pending order matches neither result below, so this one run of the job has to end whatever
  // is still open.
  await execute('UPDATE recharges SET time = NOW() - INTERVAL 1 HOUR');
  await cron();
  const sold = await orders_outside();
  const ended = await fetch_all<Order>('SELECT * FROM recharges');
  assert.equal(ended.length, orders);
  for (const { order_id, number, status } of ended) {
    // An order sent on to another provider can have several entries; one with none at all has to
    // be failed.
    const attempts = sold.filter(({ order }) => order === order_id);
    const delivered = attempts.filter(({ state }) => state === 'SUCCESS').length;
    assert.ok(delivered <= 1 && attempts.every(({ calls }) => calls === 1), `${number} was sent twice`);
    assert.equal(status, delivered ? 'success' : 'failed', number);
  }
}

/** Four shops sell at once; more would meet the limit on PINs. */
async function sell(orders: number, first: number, can_be_asked: boolean): Promise<void> {
  // Ten digits: 400 + 7 with the ending 93 gives 9820040793. The second test starts at 500, so no
  // number comes twice.
  const numbers = Array.from({ length: orders }, (_, piece) => `98200${first + piece}${any(ENDINGS)}`);
  const shop = async () => {
    // `pop` takes a number off the shared list before anything is awaited, so no two shops get the
    // same one.
    for (let number = numbers.pop(); number; number = numbers.pop()) await live(number, can_be_asked);
  };
  await Promise.all(Array.from({ length: 4 }, shop));
}

test('whoever moves an order, and whenever, it ends as its provider delivered it', async () => {
  await sell(40, 400, true);
  await check(40);
});

test('the same where providers cannot be asked and report once', async () => {
  await execute("UPDATE apis SET status_check_url = ''");
  for (const [index, provider] of ['one', 'two'].entries()) {
    const id = index + 1;
    const callback = `/portal_api/callback.php/${id}/${await as_request(() => callback_key_for(id))}`;
    const body = new URLSearchParams({ provider, callback, after: '1' });
    await fetch(`${world.simulators}/settings`, { method: 'POST', body });
  }
  await sell(30, 500, false);
  // Only numbers ending in 93 or 94, the pending ones, are waited for until their callback shows.
  const reported = ({ number, callback }: Sold) => callback !== '' || !/9[34]$/.test(number);
  await until(async () => (await orders_outside()).every(reported) || undefined);
  await check(70);
});
