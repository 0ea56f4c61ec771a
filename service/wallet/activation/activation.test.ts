/*
 * Tests that a paid activation fee makes an account active exactly once, whoever reports the
 * payment: the webhook, the client or the `wallet` job. Each test makes a new member, opens orders
 * for him, pays them at the test gateway and then reads his status and the `paymentreq` rows that
 * his fee caused. Paying changes nothing here by itself; a test must send the webhook, ask for the
 * status or run the job. Settings and sites are shared, so changed fees carry over into later
 * tests unless put back.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { send_webhook } from '../../../test/gateway.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world, until } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { password_matches, pin_matches } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';

const world = await start_world();
const { retailer, mainadmin } = world.accounts;
const { execute, fetch_all, fetch_value } = world.sql;
const { on_site } = office_helpers(world);

// The tests together open more than the 10 orders an hour that one network may, so the counters
// start afresh each time.
beforeEach(() => execute('DELETE FROM api_throttle'));

const auth = (action: string, fields = {}, token?: string) =>
  world.call('auth', `activation_${action}`, fields, token);
const create = async (token: string): Promise<string> => (await auth('create', {}, token)).results.order_id;
/**
 * Returns the signed payment and its webhook without delivering it; the test decides when `hook`
 * sends it.
 */
const pay = (order: string) => world.control('/pay', { order, report: '0' });
const hook = async (event: Parameters<typeof send_webhook>[1]) => (await send_webhook(world, event)).status;
/**
 * Rows are found by the payer's username in `bank`, not by who received the money. Each becomes a
 * line in the order of the selected columns, such as "REFER RT1000001 25.00".
 */
const earned_from = async ({ username }: { username: string }) =>
  (await fetch_all('SELECT mode, user, amount FROM paymentreq WHERE bank = ? ORDER BY id', [username])).map(
    (row) => Object.values(row).join(' '),
  );
const status_of = async ({ id }: { id: number }) => (await account_by_id(id))?.status;

test('a fee that everybody reports at once activates once, and pays referrer and owner once', async () => {
  const member = await newcomer({ refer_id: retailer.id });
  const before = await account_by_id(member.id);
  const order_id = await create(member.app_token);
  assert.equal((await auth('status', { order_id })).results.state, 'pending');
  const { payment_id, signature, webhook } = await pay(order_id);
  // The fee is paid by now, yet a wrong signature is refused before settling, so the account still
  // waits.
  assert.equal((await auth('verify', { order_id, payment_id, signature: 'f' })).code, 'SIGNATURE_FAILED');
  assert.equal(await status_of(member), 'paywait');

  // Six reports of one payment race each other; one referrer's row and one owner's row must be all
  // that comes of them.
  await Promise.all([
    hook(webhook),
    auth('verify', { order_id, payment_id, signature }),
    ...[1, 2, 3, 4].map(() => auth('status', { order_id })),
  ]);
  assert.deepEqual(await earned_from(member), ['REFER RT1000001 25.00', 'IDACTIVE ADMIN 99.00']);
  const after = await account_by_id(member.id);
  // Paid from the app with a token, so password and PIN stay as they were. Only an order made with
  // username and password brings new ones.
  assert.deepEqual(
    [after?.status, after?.password, after?.t_pin],
    ['approved', before?.password, before?.t_pin],
  );
  assert.equal((await auth('create', {}, member.app_token)).code, 'NOT_REQUIRED');
});

test('who pays on two orders gets one of the fees back, once', async () => {
  const member = await newcomer({ refer_id: retailer.id });
  // Both orders are opened while the account still waits; once it is active, `activation_create`
  // refuses.
  const orders = [await create(member.app_token), await create(member.app_token)];
  const paid = await Promise.all(orders.map(pay));
  await Promise.all(paid.map(({ webhook }) => hook(webhook)));
  for (const order_id of orders) assert.equal((await auth('status', { order_id })).results.state, 'active');
  // Either order may win the race, so the rows are sorted. The other fee of 99 goes to the
  // member's own wallet, and asking again adds no row.
  assert.deepEqual(
    (await earned_from(member)).toSorted(),
    [`IDACTIVE ${member.username} 99.00`, 'IDACTIVE ADMIN 99.00', 'REFER RT1000001 25.00'].toSorted(),
  );
});

test('a fee that the office has sent back at the gateway activates nobody and comes to no wallet', async () => {
  const member = await newcomer({});
  const orders = [await create(member.app_token), await create(member.app_token)];
  await Promise.all(orders.map(pay));
  await world.control('/refund', { order: orders[0] });
  assert.equal((await auth('status', { order_id: orders[0] })).code, 'BAD_AMOUNT');
  // "activated" is the answer of the call that did it, "active" that of a later one. The refunded
  // order then gets "active" too, but no credit.
  assert.equal((await auth('status', { order_id: orders[1] })).results.state, 'activated');
  assert.equal((await auth('status', { order_id: orders[0] })).results.state, 'active');
  assert.deepEqual(await earned_from(member), ['IDACTIVE ADMIN 99.00']);
});

test('from the page the webhook alone activates, and the new password and PIN come by text', async () => {
  // The main admin as referrer earns no share for it: only the owner's row appears below.
  const member = await newcomer({ refer_id: mainadmin.id });
  const { mobile_no: username, password } = member;
  assert.equal((await auth('create', { username, password: 'guess' })).code, 'BAD_LOGIN');
  const { webhook } = await pay((await auth('create', { username, password })).results.order_id);
  // A repeated webhook must also get 200, though it has nothing left to do.
  assert.deepEqual([await hook(webhook), await hook(webhook)], [200, 200]);
  assert.deepEqual(await earned_from(member), ['IDACTIVE ADMIN 99.00']);

  const { text } = await until(async () => (await world.messages(username))[0]);
  const account = (await account_by_id(member.id))!;
  // The text carries a password of ten hex digits and a PIN of four digits. Both are compared with
  // the stored hashes and must differ from the old ones.
  const [sent_password, sent_pin] = [/\b[0-9a-f]{10}\b/.exec(text)![0], /PIN\D+(\d{4})\b/.exec(text)![1]!];
  assert.ok(sent_password !== password && (await password_matches(sent_password, account.password)));
  assert.ok(account.t_pin !== sent_pin && (await as_request(() => pin_matches(account, sent_pin))));
});

test('a fee of which nobody tells us activates all the same, and one that came too late is its payer’s', async () => {
  const member = await newcomer({});
  const orders = [
    await create(member.app_token),
    await create(member.app_token),
    await create(member.app_token),
  ];
  // Ages every order, runs the job once and returns how many orders it still keeps asking about.
  const run_after = async (time: string) => {
    await execute(`UPDATE activation_orders SET created_at = NOW() - INTERVAL ${time}`);
    await world.job('wallet');
    return fetch_value('SELECT COUNT(*) FROM activation_orders');
  };
  await pay(orders[0]!);
  assert.equal(await status_of(member), 'paywait');
  await run_after('4 MINUTE');
  assert.deepEqual(
    [await status_of(member), await earned_from(member)],
    ['approved', ['IDACTIVE ADMIN 99.00']],
  );
  await pay(orders[1]!);
  // The gateway answers with unreadable pages, so the job learns nothing about the second order
  // and must keep its row.
  await world.next('razorpay', 'html', 10);
  assert.ok(Number(await run_after('5 MINUTE')) >= 2);
  await world.next('razorpay', '');
  // An order unknown to the gateway must not stay in the table for good either.
  await execute("INSERT INTO activation_orders VALUES ('order_of_nobody', NOW())");
  // After four days all rows are gone, but the second order was still asked about: its 99 rupees
  // are in the wallet. The third was never paid and adds nothing.
  assert.equal(await run_after('4 DAY'), 0);
  assert.equal((await account_by_id(member.id))?.balance, '99.00');
});

test('an activation whose shares cannot be paid does not happen, and happens whole the next time', async () => {
  const member = await newcomer({ refer_id: retailer.id });
  const { webhook } = await pay(await create(member.app_token));
  // Refuses just the owner's row for this payer. The referrer's share is allowed, so an empty list
  // below shows that it was undone along with the activation.
  await execute(
    `ALTER TABLE paymentreq ADD CONSTRAINT broken CHECK (mode <> 'IDACTIVE' OR bank <> '${member.username}')`,
  );
  // Status 500 matters: it makes Razorpay deliver the webhook again, which is how the activation
  // gets its second chance.
  assert.deepEqual(
    [await hook(webhook), await status_of(member), await earned_from(member)],
    [500, 'paywait', []],
  );
  await execute('ALTER TABLE paymentreq DROP CONSTRAINT broken');
  await hook(webhook);
  assert.deepEqual([await status_of(member), (await earned_from(member)).length], ['approved', 2]);
});

test('a fee is heard of again when Razorpay breaks down while we ask about it', async () => {
  const member = await newcomer({});
  const { webhook } = await pay(await create(member.app_token));
  await world.next('razorpay', 'broken-down');
  // An answer of 200 here would end the deliveries with the fee not yet counted.
  assert.equal(await hook(webhook), 500);
  assert.equal(await hook(webhook), 200);
  assert.equal(await status_of(member), 'approved');
});

test('the fee that was asked for activates, whatever the office changes while it is paid', async () => {
  // Each change raises the current fee above the 99 already ordered: to 150, or to the 500 of a
  // distributor.
  const changes = [
    'UPDATE settings SET retailer = 150 WHERE id = 1',
    "UPDATE loginusers SET usertype = 'distributor' WHERE id = ?",
  ];
  await execute('UPDATE settings SET distributor = 500 WHERE id = 1');
  for (const change of changes) {
    const member = await newcomer({});
    const order_id = await create(member.app_token);
    await execute(change, change.includes('?') ? [member.id] : []);
    const { webhook } = await pay(order_id);
    assert.equal(await hook(webhook), 200);
    assert.equal(await status_of(member), 'approved', change);
    await execute('UPDATE settings SET retailer = 99 WHERE id = 1');
  }

  const member = await newcomer({});
  const order = await create(member.app_token);
  await pay(order);
  // Part of the 99 goes back. What remains is well above the new fee of 1, but it is measured
  // against the order's own amount and refused.
  await world.control('/refund', { order, amount: 0.5 });
  await execute('UPDATE settings SET retailer = 1 WHERE id = 1');
  assert.equal((await auth('status', { order_id: order })).code, 'BAD_AMOUNT');
  assert.equal(await status_of(member), 'paywait');
  await execute('UPDATE settings SET retailer = 99 WHERE id = 1');
});

test('an account pays the fee of its own site to that one’s owner, wherever it asks', async () => {
  await execute('UPDATE settings SET retailer = 1 WHERE id = 2');
  // Where the account was made, whether the shop's site is active, and who gets how much. An
  // unknown or inactive site falls back to the main one and its fee of 99.
  const cases = [
    ['localhost', 'active', 'ADMIN 99.00'],
    ['www.shop.localhost', 'active', 'WL1000001 1.00'],
    ['gone.localhost', 'active', 'ADMIN 99.00'],
    ['shop.localhost', 'inactive', 'ADMIN 99.00'],
  ] as const;
  for (const [web_url, status, paid] of cases) {
    await execute('UPDATE settings SET status = ? WHERE id = 2', [status]);
    // Only `mobile_no` is taken out under the name `username`; the account's real username stays
    // in `member`, where `earned_from` needs it.
    const { mobile_no: username, password, ...member } = await newcomer({ web_url });
    const { results } = await on_site('shop.localhost', 'auth', 'activation_create', { username, password });
    await hook((await pay(results.order_id)).webhook);
    assert.deepEqual(await earned_from(member), [`IDACTIVE ${paid}`], `${web_url}, ${status}`);
  }
});
