import assert from 'node:assert/strict';
import { readFileSync, writeFileSync } from 'node:fs';
import { beforeEach, test } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { wallet_of } from '../../../test/money.ts';
import { promo_counter } from '../../../test/promo.ts';
import { start_world, until } from '../../../test/world.ts';
import { data_file } from '../../frame/config.ts';
import { as_request } from '../../frame/request.ts';
import { paid } from '../gateways/gateway.ts';
import { p2n_settings, p2n_settings_save } from '../pay2new/settings.ts';
import { top_ups_named } from './order.ts';
import { apply_check } from './settle.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_value } = world.sql;

beforeEach(async () => {
  await execute('DELETE FROM api_throttle');
  await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 1 DAY');
});

const ask = (action: string, fields: Record<string, unknown>) =>
  world.call(action.startsWith('add_money') ? 'wallet' : 'addmoney', action, fields, retailer);

const STARTS: Record<string, string> = {
  razorpay: 'razorpay_create',
  tez: 'tez_create',
  upigateway: 'add_money_create',
  upiqr: 'atm_create',
};

const create = (gateway: string, amount: number | string) =>
  ask(STARTS[gateway] ?? 'gw_create', { gateway, amount, customer_mobile: '9876543210' });

async function start(gateway: string, amount = 500): Promise<string> {
  const { results, message } = await create(gateway, amount);
  assert.ok(results, message);
  if (results.post_url)
    await fetch(results.post_url, { method: 'POST', body: new URLSearchParams(results.fields) });
  return results.order_id;
}

const pay = (order: string, fields = {}) => world.control('/pay', { order, report: '0', ...fields });
const status = async (order_id: string) => (await ask('order_status', { order_id })).results;
const row = async (order: string) => (await top_ups_named(order))[0]!;
const credited = (order: string) => until(async () => (await row(order)).status === 'success' || undefined);
const age = async (order: string, seconds: number) =>
  execute('UPDATE paymentreq SET date_time = NOW() - INTERVAL ? SECOND WHERE id = ?', [
    seconds,
    (await row(order)).id,
  ]);
const visit = (path: string, init?: RequestInit) =>
  fetch(`${world.url}/portal_api/${path}`, { redirect: 'manual', ...init });
const hook = ({ body, signature }: { body: string; signature: string }) =>
  visit('razorpay_hook.php', { method: 'POST', body, headers: { 'x-razorpay-signature': signature } });
const settle_rest = () => execute("UPDATE paymentreq SET status = 'failed' WHERE status = 'process'");
const last_hook = () => fetch_value('SELECT message FROM api_hook_log ORDER BY id DESC LIMIT 1');

test('a payment that everybody reports at once is credited once, with one text and one notice', async () => {
  const order_id = await start('razorpay', 1000);
  await age(order_id, 200);
  const before = await wallet_of(retailer);
  const { payment_id, signature, webhook } = await pay(order_id, { method: 'card' });

  const forged = await ask('razorpay_verify', { order_id, payment_id, signature: 'f'.repeat(64) });
  assert.equal(forged.code, 'SIGNATURE_FAILED');
  await world.next('razorpay', 'refused');
  const unclear = await ask('razorpay_verify', { order_id, payment_id, signature });
  assert.match(unclear.message, /could not be checked yet/);
  assert.equal((await hook({ ...webhook, body: `${webhook.body} ` })).status, 401);
  assert.equal(
    (await world.call('addmoney', 'order_status', { order_id }, second_retailer)).code,
    'NOT_FOUND',
  );
  assert.equal(await wallet_of(retailer), before);

  const [polls] = await Promise.all([
    Promise.all(Array.from({ length: 10 }, () => status(order_id))),
    hook(webhook),
    visit(`pay_return.php?to=wallet&order=${order_id}`),
    ask('razorpay_verify', { order_id, payment_id, signature }),
    world.job('wallet'),
  ]);
  assert.deepEqual(
    new Set(polls.map(({ state, amount, fee }) => `${state} ${amount}, fee ${fee}`)),
    new Set(['success 980.00, fee 20.00']),
  );
  assert.equal(await wallet_of(retailer), before + paise(980));
  const { orderid } = await row(order_id);
  const texts = async () =>
    (await world.messages(retailer.mobile_no)).filter(({ text }) => text.includes(orderid!));
  await until(async () => (await texts())[0]);
  assert.equal((await hook(webhook)).status, 200);
  assert.equal(await last_hook(), 'Nothing open for this order (already credited, or not ours)');
  assert.equal((await texts()).length, 1);
  assert.equal(await fetch_value("SELECT COUNT(*) FROM app_notif WHERE body LIKE '₹980.00 added%'"), 1);
});

test('the bonus of a promotion code is paid with the credit, not after it', async () => {
  const codes = promo_counter(world);
  const code = await codes.running({ services: ['addmoney'] });
  await codes.check(code, { service: 'addmoney', amount: 500, method: 'smartupi' });
  const top_up = await row(await start('smartupi'));
  const stopped = new Promise<string[]>((resolve) => {
    const worker_dies = async () => resolve(await codes.paid(code));
    return as_request(() => apply_check(top_up, paid(paise(500), 'Paid'), worker_dies));
  });
  assert.deepEqual(await stopped, ['10.00']);
});

test('each gateway credits what it confirms, less its fee, and nothing before', async () => {
  const fees = { smartupi_charges: '1', phonepe_charges: '1.5', payu_charges: '3', payu__upi_charges: '1' };
  await execute('UPDATE settings SET gateway_api = JSON_MERGE_PATCH(gateway_api, ?) WHERE id = 1', [
    JSON.stringify(fees),
  ]);
  const cases: Array<[gateway: string, payment: object, expected: string]> = [
    ['razorpay', { result: 'failed' }, 'pending'],
    ['razorpay', { amount: 400 }, '400.00'],
    ['upigateway', { amount: 450 }, '450.00'],
    ['upigateway', { amount: '0' }, 'pending'],
    ['upigateway', { result: 'failed' }, 'failed'],
    ['smartupi', {}, '500.00'],
    ['smartupi', { method: 'card' }, '495.00'],
    ['smartupi', { result: 'failed' }, 'failed'],
    ['phonepe', {}, '500.00'],
    ['phonepe', { method: 'card' }, '492.50'],
    ['phonepe', { result: 'failed' }, 'failed'],
    ['payu', { amount: 700 }, '495.00'],
    ['payu', { method: 'card' }, '485.00'],
    ['payu', { result: 'failed' }, 'failed'],
    ['tez', {}, '500.00'],
    ['tez', { amount: 499.99 }, 'pending'],
    ['tez', { result: 'failed' }, 'failed'],
    ['upiqr', { amount: 500.01 }, 'pending'],
    ['upiqr', { result: 'failed' }, 'failed'],
    ['upiqr', {}, '500.00'],
  ];
  for (const [gateway, payment, expected] of cases) {
    await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 80 SECOND');
    const order = await start(gateway);
    assert.equal((await status(order)).state, 'pending');
    await pay(order, payment);
    const { state, amount = state } = await status(order);
    assert.equal(amount, expected, `${gateway} ${JSON.stringify(payment)}`);
  }
  assert.equal(await fetch_value("SELECT pool FROM p2n_topups WHERE status = 'Success'"), '1.65');

  const reserved = await start('payu');
  await pay(reserved);
  await world.next('payu', 'pending');
  assert.equal((await status(reserved)).state, 'pending');
  assert.equal((await status(reserved)).state, 'success');
});

test('a gateway that refuses or talks rubbish leaves no order, and an open order open', async () => {
  for (const gateway of ['razorpay', 'upigateway', 'smartupi', 'phonepe', 'tez', 'upiqr']) {
    const company = gateway === 'upiqr' ? 'pay2new' : gateway;
    const open = async () => (await ask('pending', {})).results.length;
    const before = await open();
    for (const outcome of ['refused', 'html'] as const) {
      await world.next(company, outcome);
      // What it says is about the company's account there.
      assert.match(
        (await create(gateway, 500)).message,
        /^(This payment method|Payment gateway is not reach)/,
      );
    }
    assert.equal(await open(), before);
    const order = await start(gateway);
    await pay(order);
    await world.next(company, 'rubbish', 2);
    assert.equal((await status(order)).state, 'pending', gateway);
    await world.next(company, '');
    assert.equal((await status(order)).state, 'success', gateway);
  }
});

test('the money arrives by the gateway’s own report, when the member never returns', async () => {
  for (const gateway of ['razorpay', 'tez', 'smartupi', 'phonepe', 'payu']) {
    const order = await start(gateway);
    await world.control('/pay', { order });
    await credited(order);
  }
  const order = await start('razorpay');
  const { webhook } = await pay(order);
  await world.next('razorpay', 'html');
  assert.equal((await hook(webhook)).status, 500);
  assert.equal((await hook(webhook)).status, 200);
  assert.equal(await last_hook(), 'Credited 500');

  const closed = await start('razorpay');
  await settle_rest();
  await hook((await pay(closed)).webhook);
  assert.match(String(await last_hook()), /nothing was credited/);
});

test('who pays at the second attempt is credited once, by whatever asks first', async () => {
  const roads: Array<[gateway: string, ask: (order: string) => Promise<unknown>]> = [
    ['smartupi', status],
    ['upigateway', (order_id) => ask('add_money_status', { order_id })],
    ['phonepe', (order_id) => ask('gw_status', { gateway: 'phonepe', order_id })],
    ['tez', (order_id) => ask('tez_status', { order_id })],
    ['tez', (order_id) => visit(`tezhook.php?order_id=${order_id}`)],
    ['upiqr', () => world.job('wallet')],
    ['payu', (order_id) => visit(`pay_return.php?txnid=${order_id}`).then(() => credited(order_id))],
  ];
  for (const [gateway, look] of roads) {
    const order = await start(gateway);
    await pay(order, { result: 'failed' });
    assert.equal((await status(order)).state, 'failed');
    const before = await wallet_of(retailer);
    await pay(order);
    await Promise.all([look(order), look(order)]);
    const { status: end, amount } = await row(order);
    assert.deepEqual([end, await wallet_of(retailer)], ['success', before + paise(amount)], gateway);
  }
});

test('an order that its gateway made before midnight is found by who wrote it down after', async () => {
  const order = await start('upigateway');
  await pay(order);
  await execute('UPDATE paymentreq SET date_time = CURDATE() + INTERVAL 1 DAY WHERE orderid = ?', [order]);
  assert.equal((await status(order)).state, 'success');
});

test('what the office, an older portal or a whole day has closed stays closed', async () => {
  for (const set of ['date_time = date_time - INTERVAL 24 HOUR', 'failed_at_gateway = 0']) {
    const order = await start('smartupi');
    await pay(order, { result: 'failed' });
    await status(order);
    await execute(`UPDATE paymentreq SET ${set} WHERE id = ?`, [(await row(order)).id]);
    const as_read_before = { ...(await row(order)), status: 'process' };
    await pay(order);
    await world.job('wallet');
    assert.equal((await status(order)).state, 'failed', set);
    const late = await as_request(() =>
      apply_check(as_read_before, paid(paise(500), 'Late'), async () => {}),
    );
    assert.deepEqual([late.changed, late.top_up.status], [false, 'failed']);
  }
});

test('what Razorpay has sent back of a payment is not credited', async () => {
  const cases = [
    [200, 'success', '300.00'],
    [500, 'pending', undefined],
  ] as const;
  for (const [amount, state, credited] of cases) {
    const order = await start('razorpay');
    await pay(order);
    await world.control('/refund', { order, amount });
    const told = await status(order);
    assert.deepEqual([told.state, told.amount], [state, credited]);
  }
});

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

test('other clients follow an order by its gateway', async () => {
  const cases = [
    ['upigateway', 'add_money_status', /^Received from Payment Gateway - UPI$/],
    ['tez', 'tez_status', /^TezGateway Success/],
    ['phonepe', 'gw_status', /UPI BankRRN:\d{12}$/],
  ] as const;
  for (const [gateway, action, remark] of cases) {
    const order_id = await start(gateway);
    assert.equal((await ask(action, { gateway, order_id })).results.state, 'pending');
    await pay(order_id);
    const before = await wallet_of(retailer);
    const answers = await Promise.all([1, 2, 3].map(() => ask(action, { gateway, order_id })));
    for (const { results } of answers) assert.equal(paise(results.balance), before + paise(500));
    assert.match((await row(order_id)).remark!, remark);
  }
  const order_id = await start('smartupi');
  assert.equal((await ask('gw_status', { gateway: 'payu', order_id })).code, 'BAD_INPUT');
});

test('amounts outside a method’s limits are refused, and QR codes are rationed', async () => {
  const amounts = [
    ['razorpay', 99.99],
    ['upigateway', 2000.01],
    ['phonepe', 'many'],
    ['upiqr', 250],
  ] as const;
  for (const [gateway, amount] of amounts) assert.equal((await create(gateway, amount)).code, 'BAD_AMOUNT');
  const taps = await Promise.all([1, 2, 3].map(() => create('upiqr', 5000)));
  assert.deepEqual(taps.map(({ code = 'made' }) => code).sort(), ['BUSY', 'BUSY', 'made']);
  await execute("UPDATE p2n_topups SET amount = 19500, status = 'Success' WHERE amount = 5000");
  assert.equal((await create('upiqr', 1000)).code, 'LIMIT');
  assert.equal((await create('upiqr', 500)).status, true);
});

test('the return page leads to the named screen with harmless values only', async () => {
  const cases = [
    ['to=constructor', '/user/wallet?tab=add'],
    ['status=Paid+up', '/user/wallet?tab=add&status=Paid+up'],
    ['to=nsdl&txid=AB12&status=Success&opid=%3Cb', '/user/nsdl-pan?txid=AB12&status=Success'],
    ['to=uti&encrypted_data=x', '/user/uti-pan?back=docs'],
  ];
  for (const [query, route] of cases) {
    const { status, headers } = await visit(`pay_return.php?${query}`);
    assert.deepEqual([status, headers.get('location')], [303, `${world.url}/#${route}`]);
  }
});

test('whoever calls the return page or the open webhook without end gets his answer, and no line in the log', async (t) => {
  const written = t.mock.method(console, 'error', () => {});
  const calls = Array.from({ length: 130 }, (_, at) => [
    visit(`pay_return.php?order=ORD10000${at}`),
    visit(`tezhook.php?order_id=ORD10000${at}`),
  ]);
  const answers = await Promise.all(calls.flat());
  assert.deepEqual([...new Set(answers.map(({ status }) => status))], [303, 200]);
  assert.equal(written.mock.callCount(), 0);
});

test('the browser’s payment page needs its token, runs no script of a name, and its return credits', async () => {
  await execute('UPDATE loginusers SET owner_name = ? WHERE id = ?', [
    '</script><script>alert(1)',
    retailer.id,
  ]);
  const { order_id, pay_url } = (await create('razorpay', 300)).results;
  assert.equal((await fetch(pay_url.replace(/k=./, 'k=x'))).status, 404);
  const page = await (await fetch(pay_url)).text();
  assert.doesNotMatch(page, /<script>alert/);
  assert.match(page, new RegExp(`<p>Paid to ${retailer.username}, `));
  const { payment_id, signature } = await pay(order_id);
  const proof = {
    razorpay_order_id: order_id,
    razorpay_payment_id: payment_id,
    razorpay_signature: signature,
  };
  await fetch(pay_url.replace('rzp_page', 'rzp_cb'), {
    method: 'POST',
    body: new URLSearchParams(proof),
    redirect: 'manual',
  });
  assert.match(
    (await row(order_id)).remark!,
    /UTR\/RRN:\d{12} .* Date:\d\d-\d\d-\d{4} \d\d:\d\d:\d\d [AP]M$/,
  );
  assert.equal((await fetch(pay_url, { redirect: 'manual' })).status, 303);

  const passed_on = (await create('razorpay', 300)).results;
  await age(passed_on.order_id, 901);
  assert.equal((await fetch(passed_on.pay_url, { redirect: 'manual' })).status, 303);
});
