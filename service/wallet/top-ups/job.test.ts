import assert from 'node:assert/strict';
import { readFileSync, writeFileSync } from 'node:fs';
import { beforeEach, test } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { top_up_helpers } from '../../../test/top-ups.ts';
import { start_world } from '../../../test/world.ts';
import { data_file } from '../../frame/config.ts';
import { p2n_settings, p2n_settings_save } from '../pay2new/settings.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { execute, fetch_value } = world.sql;
const { age, ask, forget_limits, pay, row, settle_rest, start } = top_up_helpers(world);

beforeEach(forget_limits);

test('after four days without a run the paid are credited today, and nobody is closed unheard', async () => {
  await settle_rest();
  // UPI Gateway finds an order only under its day, which has not been four days ago.
  const gateways = ['razorpay', 'smartupi', 'phonepe', 'payu', 'tez', 'upiqr', 'upigateway'];
  const orders: Array<[order: string, expected: string]> = [];
  for (const gateway of gateways) {
    orders.push([await start(gateway), 'failed Payment not completed']);
    if (gateway === 'upigateway') continue;
    await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 80 SECOND');
    const paid = await start(gateway);
    await pay(paid);
    orders.push([paid, 'success']);
  }
  const other_amount = await start('tez');
  await pay(other_amount, { amount: 400 });
  orders.push([other_amount, 'process']);
  const [young, due] = [await start('smartupi'), await start('smartupi')];
  for (const order of [young, due]) await pay(order);
  orders.push([young, 'process'], [due, 'success']);
  for (const [order] of orders) await age(order, 4 * 86_400);
  await age(young, 100);
  await age(due, 200);

  const companies = gateways.map((gateway) => (gateway === 'upiqr' ? 'pay2new' : gateway));
  const answers = (outcome: 'refused' | 'html' | '') =>
    Promise.all(companies.map((company) => world.next(company, outcome, 20)));
  for (const outcome of ['html', 'refused'] as const) {
    await answers(outcome);
    // Its only refusal is that it doesn't know the order.
    await world.next('pay2new', 'html', 20);
    await world.job('wallet');
    for (const [order] of orders) assert.equal((await row(order)).status, 'process', outcome);
  }

  await answers('');
  const begun = await fetch_value<string>('SELECT NOW()');
  await world.job('wallet');
  for (const [order, expected] of orders) {
    const { status, remark, date_time } = await row(order);
    assert.match(`${status} ${remark}`, new RegExp(`^${expected}`), order);
    assert.equal(date_time >= begun!, status === 'success', `${order} ${date_time}`);
  }
  const { results, total_added } = await ask('history', { status: 'Pending', search_input: 'SmartUPI' });
  assert.deepEqual(
    results.map(({ orderid, status }: never) => [orderid, status]),
    [[young, 'Pending']],
  );
  assert.ok(paise(total_added) > paise(500));
});

test('what nobody here can ask about is closed after three days, but not while the keys cannot be read', async () => {
  await settle_rest();
  const [older, keyless, known, by_qr] = [
    await start('smartupi'),
    await start('phonepe'),
    await start('smartupi'),
    await start('upiqr'),
  ];
  const orders = [older, keyless, known, by_qr];
  for (const order of orders) {
    await pay(order);
    await age(order, 259_260);
  }
  await execute("UPDATE paymentreq SET bank = 'OldGate' WHERE id = ?", [(await row(older)).id]);
  const keys = await fetch_value<string>('SELECT gateway_api FROM settings WHERE id = 1');
  const ends_with = async (settings: string) => {
    await execute(`UPDATE settings SET gateway_api = ${settings} WHERE id = 1`);
    await world.job('wallet');
    await execute('UPDATE settings SET gateway_api = ? WHERE id = 1', [keys!]);
    const ends = orders.map(async (order) => (await row(order)).status);
    return (await Promise.all(ends)).join(' ');
  };
  const qr_file = data_file('p2n.json');
  const qr_settings = readFileSync(qr_file, 'utf8');
  writeFileSync(qr_file, qr_settings.slice(0, 100));
  const keyless_phonepe = "JSON_SET(gateway_api, '$.phonepe_apikey', '')";
  assert.equal(await ends_with('LEFT(gateway_api, 100)'), 'failed process process process');
  assert.equal(await ends_with(keyless_phonepe), 'failed failed success process');
  writeFileSync(qr_file, qr_settings);
  await world.job('wallet');
  assert.equal((await row(by_qr)).status, 'success');
});

test('a QR that was made for one outlet is credited after the office has named another, or none', async () => {
  const settings = p2n_settings();
  for (const topup_outlet of ['100009', '']) {
    const order = await start('upiqr');
    await pay(order);
    await p2n_settings_save({ topup_outlet });
    await age(order, 259_260);
    await world.job('wallet');
    await p2n_settings_save(settings);
    assert.equal((await row(order)).status, 'success');
    await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 1 DAY');
  }
});

test('who pays does not wait behind hundreds of pages that nobody paid', async () => {
  await settle_rest();
  await execute(
    `INSERT INTO paymentreq (user, bank, mode, type, status, amount, date_time, orderid, reference)
     SELECT ?, 'SmartUPI', 'ONLINE', 'credit', 'process', 500, NOW() - INTERVAL seq HOUR, CONCAT('LEFT', seq), ''
     FROM seq_1_to_70 UNION ALL
     SELECT ?, 'SmartUPI', 'ONLINE', 'credit', 'process', 500, NOW() - INTERVAL seq MINUTE, CONCAT('PAGE', seq), ''
     FROM seq_1000_to_1400`,
    [retailer.username, retailer.username],
  );
  const orders = [await start('smartupi'), await start('smartupi'), await start('smartupi')];
  for (const order of orders) {
    await pay(order);
    await age(order, 200);
  }
  const lines: string[] = (await world.job('wallet')).results.wallet;
  for (const order of orders) assert.ok(lines.includes(`${order}: credited 500`));
  assert.deepEqual([lines.length, new Set(lines).size], [300, 300]);
  await settle_rest();
});
