// A day of business on a database that an older portal made, and in which it goes on working.

import assert from 'node:assert/strict';
import test from 'node:test';
import { hash } from '@node-rs/bcrypt';
import { paise, rupees } from '../contract/money.ts';
import { moved_by, wallet_of } from '../test/money.ts';
import { newcomer } from '../test/newcomer.ts';
import { at_sign_in, STRANGER } from '../test/sign-in.ts';
import { start_world } from '../test/world.ts';
import { broken_rules } from './books.ts';
import { insertion } from './database/insertion.ts';
import type { Row } from './database/sql.ts';
import { long_time, now, today } from './frame/clock.ts';
import { local_config } from './frame/config.ts';
import { hash_password } from './frame/passwords.ts';
import { account_by_key } from './partners/access/keys.ts';
import type { Order } from './routing/orders.ts';

/**
 * The tests share this world and run from top to bottom. Some changes stay for those below: the
 * retailer's PIN and password, and the password of the second retailer.
 */
const world = await start_world({ older_portal: true });
const { execute, fetch_one, fetch_value, insert } = world.sql;
const { mainadmin, distributor, retailer } = world.accounts;

/**
 * What is given as pays replaces the PIN altogether, so a test can pay with a pay_token or with
 * another PIN.
 */
const recharge = (number: string, pays: object = { t_pin: retailer.t_pin }) =>
  world.call('recharge', 'submit', { number, operator: '1', amount: 199, ...pays }, retailer);

/**
 * Finds an order by its number alone, so a test that uses it needs a number that no other order
 * has. The rows of sold_there share one number and are looked up by id or order_id instead.
 */
const order_of = async (number: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]))!;

const office = (action: string, fields: object) =>
  world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin);

/** The scheduler's next run, once the orders of now are old enough for it. */
async function later() {
  // This moves all orders in the table, also those that earlier tests left behind, so the run may
  // settle them as well.
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE');
  assert.equal((await world.job('all')).http, 200);
}

test('recharges are sold, wait for their end, are given back and disputed', async () => {
  // Each case gives the number, the state at once, the state in the end and what the sale moved in
  // the shop's wallet. A recharge of 199 costs the shop 196.01, so it keeps 2.99; a failed one
  // must come to 0.00.
  const cases = [
    ['9820040100', 'success', 'success', '-196.01'],
    ['9820040193', 'pending', 'success', '-196.01'],
    ['9820040194', 'pending', 'failed', '0.00'],
    ['9820040191', 'failed', 'failed', '0.00'],
  ] as const;
  for (const [number, at_once] of cases)
    assert.equal((await recharge(number)).results.state, at_once, number);
  await later();
  // Orders that were final at once are read again too, since the scheduler's run must not change
  // them or their money.
  for (const [number, , in_the_end, net] of cases) {
    const { status, order_id } = await order_of(number);
    assert.deepEqual([status, (await moved_by(order_id))[retailer.username]], [in_the_end, net], number);
  }
  const { id, order_id } = await order_of('9820040100');
  assert.equal((await world.call('recharge', 'dispute', { id }, retailer)).status, true);
  assert.equal((await office('recharge_dispute', { id, decision: 'accept' })).status, true);
  // The accepted dispute gives back the whole 196.01, so the net of the order goes from -196.01 to
  // 0.00.
  assert.equal((await moved_by(order_id))[retailer.username], '0.00');
});

test('what people write is cut and spelled as the columns there can hold it', async () => {
  await recharge('9820040294');
  const { id, order_id } = await order_of('9820040294');
  const note =
    'The customer got ₹199 from his operator, who had sold it by himself, in another town, and twice';
  assert.equal((await office('recharge_force', { id, status: 'failed', note })).status, true);
  // The column takes 100 characters. The words before the note use 32 of them, so the note is cut
  // after 68, and its rupee sign must survive.
  assert.equal(
    (await order_of('9820040294')).remark,
    `Recharge Failed (set by admin): ${note}`.slice(0, 100),
  );
  assert.equal((await moved_by(order_id))[retailer.username], '0.00');

  await execute("UPDATE loginusers SET owner_name = 'रवि RAVI' WHERE id = ?", [retailer.id]);
  const given = { user_id: retailer.id, amount: 10, t_pin: distributor.t_pin };
  const { reference } = (await world.call('team', 'transfer', given, distributor)).results;
  // The type is part of the query because the remark to be checked is the one on the sender's side
  // of the transfer.
  const row = await fetch_one('SELECT remark FROM paymentreq WHERE reference = ? AND type = ?', [
    reference,
    'debit',
  ]);
  // The ledger's remark cannot hold Devanagari. Each code point becomes one question mark, so the
  // three of रवि give ??? and the Latin part stays.
  assert.equal(row?.remark, `Transfer to ${retailer.username} - ??? RAVI`);

  // JSON loses nothing.
  const record = { name: 'रवि 🙂' };
  const id_of_row = await insert(
    ...insertion('kyc_users', { user_id: retailer.id, kyc_response: JSON.stringify(record) }),
  );
  const kept = await fetch_value<string>('SELECT kyc_response FROM kyc_users WHERE id = ?', [id_of_row]);
  // The parsed values are compared and not the text, since JSON may spell a character as an escape
  // without changing what it means.
  assert.deepEqual(JSON.parse(kept!), record);
});

test('a top-up is credited, also to a wallet that has never held anything', async () => {
  // The balance is NULL here and not 0. In SQL, NULL plus an amount is NULL again, so a credit
  // that simply added to the column would leave the wallet empty.
  const { id, app_token } = await newcomer({ status: 'approved', kyc_status: 'Completed', balance: null });
  const ask = { amount: 1000, gateway: 'razorpay' };
  const { order_id } = (await world.call('addmoney', 'razorpay_create', ask, app_token)).results;
  await world.control('/pay', { order: order_id, report: '0', method: 'card' });
  // The payment is still in process at this point. It is made 200 seconds old, and the wallet job
  // is then what has to find and credit it.
  await execute(
    "UPDATE paymentreq SET ours = NULL, date_time = NOW() - INTERVAL 200 SECOND WHERE status = 'process'",
  );
  await world.job('wallet');
  // Of the 1000 paid, 980 reach the wallet.
  assert.equal(await wallet_of({ id }), paise(980));
});

test('the books miss what a wallet has lost altogether', async () => {
  const held = rupees(await wallet_of(retailer));
  await execute('UPDATE loginusers SET balance = NULL WHERE id = ?', [retailer.id]);
  // A comparison with NULL is neither true nor false in SQL, so a rule that compared the bare
  // column would pass over this wallet. It has to be reported as holding 0.00.
  assert.match((await broken_rules()).join(), new RegExp(`username ${retailer.username}, balance 0.00`));
  // The balance is put back because the tests below go on using this wallet.
  await execute('UPDATE loginusers SET balance = ? WHERE id = ?', [held, retailer.id]);
});

/** An order as the older portal writes it, paid for from the shop's wallet. */
async function sold_there(order_id: string, columns: Row = {}, debit: Row = {}): Promise<number> {
  const { id: user_id, username: user } = retailer;
  // Balance and ledger are written by hand with the same 98, so that the two still agree
  // afterwards. A test that overrides the amount in one place would have to change the other.
  await execute('UPDATE loginusers SET balance = balance - 98 WHERE id = ?', [user_id]);
  const paid = {
    user,
    mode: 'RECHARGE',
    type: 'debit',
    amount: 98,
    reference: `TXN${order_id}`,
    orderid: order_id,
  };
  // The overrides come last and win, so a test can write the status, type or reference in another
  // way. The row says nothing of ours.
  await insert(...insertion('paymentreq', { date_time: now(), status: 'success', ...paid, ...debit }));
  const sold = { number: '9820040300', operator_id: '1', operator: 'Airtel', amount: 100, debit_amt: 98 };
  const at = { date_time: long_time(), date: today(), time: now() };
  return insert(
    ...insertion('recharges', { order_id, user_id, ...sold, ...at, status: 'pending', ...columns }),
  );
}

test('an order that the older portal sold is its own, or waits for the office, which reads why', async () => {
  // Three orders to compare: one that names no provider, one pending at provider 1, and one that
  // provider 1 has delivered.
  const without_provider = await sold_there('OLD1');
  const ours_refuses = await sold_there('OLD2', { api_id: 1 });
  const delivered = await sold_there('OLD3', { api_id: 1, status: 'success' });
  // One of ours without a provider was never sent.
  await recharge('9820040394');
  await execute("UPDATE recharges SET api_id = 0 WHERE number = '9820040394'");
  await later();
  // An order sold here that has no provider fails at the next run, while OLD1, which has none
  // either, must stay pending.
  assert.equal((await order_of('9820040394')).status, 'failed');

  const state = (id: number) => fetch_value<string>('SELECT status FROM recharges WHERE id = ?', [id]);
  // Anybody may report, and the provider knows the order by another id, also once that portal is gone.
  for (const still_there of [true, false]) {
    // The configuration is one shared object, so the change takes effect at once and has to be
    // undone after the loop.
    local_config().shared_database = still_there;
    for (const order_id of ['OLD2', 'OLD3'])
      await fetch(
        `${world.url}/portal_api/callback.php/1?${new URLSearchParams({ order_id, status: 'FAILED' })}`,
      );
  }
  local_config().shared_database = true;
  await later();
  // The reports of FAILED have changed nothing: OLD2 still waits, and OLD3 is still a success and
  // not refunded.
  assert.deepEqual(
    [await state(without_provider), await state(ours_refuses), await state(delivered)],
    ['pending', 'pending', 'success'],
  );
  // One that its provider knows by its id, and has refused.
  await recharge('9820040494');
  const { id: refused } = await order_of('9820040494');
  for (const [hours, status] of [
    [1, 'pending'],
    [25, 'failed'],
  ] as const) {
    // With ours emptied, the order passes for one sold over there. Its age then decides: after 1
    // hour the provider's refusal is not yet acted upon, after 25 hours it is.
    await execute('UPDATE recharges SET ours = NULL, time = NOW() - INTERVAL ? HOUR WHERE id = ?', [
      hours,
      refused,
    ]);
    await world.job('recharge');
    assert.equal(await state(refused), status);
  }
  for (const id of [without_provider, ours_refuses]) {
    assert.equal((await office('recharge_logs', { id })).results.of_older_portal, true);
    // The office must not read that such an order was never sent, not even for OLD1, which names
    // no provider: the other portal may have sent it.
    assert.equal((await office('recharge_resend_options', { id })).results.never_sent, false);
  }
});

test('words that the older portal writes with a capital mean the same', async () => {
  const id = await sold_there('OLD6', { status: 'Pending' }, { type: 'Debit', status: 'Success' });
  assert.equal((await office('recharge_force', { id, status: 'failed' })).status, true);
  // This comes to 0.00 only if the row spelled Debit and Success is counted as a debit that went
  // through: 98 out and 98 back.
  assert.equal((await moved_by('OLD6'))[retailer.username], '0.00');

  // It has words of its own, too.
  const returned = await sold_there('OLD8', { status: 'Refund' });
  // Refund is not taken for a pending order under another name. The order is refused, and the
  // answer quotes its status in small letters.
  assert.match(
    (await office('recharge_force', { id: returned, status: 'failed' })).message,
    /^This order is "refund"/,
  );

  const { username, app_token } = await newcomer({ balance: 500 });
  const paid = {
    user: username,
    bank: 'Razorpay',
    mode: 'ONLINE',
    type: 'Credit',
    amount: 500,
    status: 'Success',
  };
  // A payment as it is stored over there, with capitals in type and status. Both the status of the
  // top-up and the wallet's history have to understand it.
  await insert(...insertion('paymentreq', { ...paid, date_time: now(), reference: 'OLD7', orderid: 'OLD7' }));
  const told = await world.call('addmoney', 'order_status', { order_id: 'OLD7' }, app_token);
  assert.equal(told.message, 'Payment received');
  const [entry] = (await world.call('wallet', 'history', {}, app_token)).results;
  assert.deepEqual([entry.type, entry.status], ['credit', 'success']);
});

test('a shop reads what its wallet held around an order that was sold over there, or nothing', async () => {
  // The debit is found although its reference lacks the usual TXN and its orderid is empty. It
  // left 402 after taking 98, so the wallet held 500 before.
  await sold_there('OLD9', { status: 'success' }, { reference: 'OLD9', orderid: '', balance: 402 });
  // Nothing in this ledger row leads to the order, so its balances are told as null and not
  // guessed.
  await sold_there('OLD10', { status: 'Refund' }, { reference: 'of its own', orderid: '' });
  const { results: rows } = await world.call('recharge', 'history', {}, retailer);
  const around = (order_id: string) => {
    const { opening_balance, closing_balance } = rows.find((row: Row) => row.order_id === order_id);
    return [opening_balance, closing_balance];
  };
  assert.deepEqual(
    [around('OLD9'), around('OLD10')],
    [
      ['500.00', '402.00'],
      [null, null],
    ],
  );
});

test('tokens and fees that the older portal has sold are not given back here', async () => {
  // The wallet starts at -214, the sum of the two debits of 107 below. If a job gave either of
  // them back, it would stand at -107.
  const { id, username } = await newcomer({ status: 'approved', kyc_status: 'Completed', balance: -214 });
  // 7,200,000 milliseconds are two hours, so the debits are not fresh any more when the jobs look
  // at them.
  const hours_ago = now(Date.now() - 7_200_000);
  const debit = { date_time: hours_ago, user: username, type: 'debit', amount: 107, status: 'success' };
  await insert(
    ...insertion('paymentreq', { ...debit, mode: 'COUPON', reference: 'TXNOLD4', orderid: 'OLD4' }),
  );
  // This debit has no order row beside it, while the one for the tokens gets a pending request in
  // couponreq. The jobs must leave both alone.
  await insert(
    ...insertion('paymentreq', { ...debit, mode: 'INSURANCE', reference: 'INSOLD5', orderid: 'INSOLD5' }),
  );
  const tokens = { vle_id: 'V1', vle_name: 'Shop', qty: 1, rate: 107, amount: 107, status: 'pending' };
  await insert(
    ...insertion('couponreq', { order_id: 'OLD4', user: username, date_time: hours_ago, ...tokens }),
  );
  await world.job('all');
  assert.equal(await wallet_of({ id }), paise(-214));
});

test('only who asked for it reads that his account is being deleted, and every form of a stored photo shows', async () => {
  const ask = async (action: string) => (await world.call('user', action, {}, retailer)).results;
  // The column holds words. NO is a string that is not empty and would count as true, so it has to
  // be compared with YES.
  for (const [delete_requested, leaves] of [
    ['NO', false],
    ['YES', true],
  ] as const) {
    await execute('UPDATE loginusers SET delete_requested = ? WHERE id = ?', [delete_requested, retailer.id]);
    assert.equal((await ask('profile')).leaves, leaves);
  }
  for (const type of ['JPG', 'jpeg', 'png', 'webp']) {
    // Each round adds another row for the same shop. Its data is made from the type, so the photo
    // of an earlier round cannot pass for the new one.
    const aadhaar_image = `data:image/${type};base64,${btoa(type)}`;
    await insert(...insertion('kyc_users', { user_id: retailer.id, aadhaar_image }));
    // The type is answered in small letters: JPG becomes jpg, and the other three come back as
    // they were stored.
    assert.equal((await ask('aadhaar_photo')).photo, aadhaar_image.replace('JPG', 'jpg'));
  }
});

test('a PIN or password that is changed over there counts here at once', async () => {
  const { enter } = at_sign_in(world);
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  const trusted = async (person = retailer) => (await enter(person, { device_token })).results.trusted;
  assert.equal(await trusted(), true);
  retailer.app_token = (await enter(retailer)).results.app_token;
  const enabled = await world.call('user', 'pay_token_enable', { t_pin: retailer.t_pin }, retailer);
  // The pay token takes the place of the PIN in a recharge. It was issued under the PIN that is
  // about to change.
  const finger = { pay_token: enabled.results.pay_token };
  assert.equal((await recharge('9820040400', finger)).status, true);

  // The PIN is written straight into the table as plain text, and no code here is told of it. The
  // old pay token must fail all the same, and the new PIN must work. The field retailer.t_pin
  // keeps the old one, so later recharges would have to pass their own.
  await execute("UPDATE loginusers SET t_pin = '4826' WHERE id = ?", [retailer.id]);
  assert.equal((await recharge('9820040500', finger)).code, 'BAD_PIN');
  assert.equal((await recharge('9820040500', { t_pin: '4826' })).status, true);

  // One that was chosen here is not written anew when its owner signs in over there.
  assert.match(await hash_password('any'), /^\$2y\$10\$/);
  const password = 'a new one';
  // Cost 4 is the lowest that bcrypt allows and keeps the test quick.
  await execute('UPDATE loginusers SET password = ? WHERE id = ?', [await hash(password, 4), retailer.id]);
  // The new password is accepted, but the device was trusted under the old one and has to lose
  // that trust.
  assert.equal(await trusted({ ...retailer, password }), false);
});

test('people sign in and out there, set a forgotten password, and get a new one from the office', async () => {
  const { asked_for_reset, auth, enter } = at_sign_in(world);
  const person = world.accounts.second_retailer;
  const { id } = person;
  const is_in = async (app_token: string) => (await auth('session', {}, app_token)).http === 200;
  // Signs in, takes one step and checks that the session is over. It is first seen to be alive,
  // since a token that never worked would otherwise pass as ended.
  const ends = async (step: (app_token: string) => ReturnType<typeof auth>) => {
    const { app_token } = await enter(person);
    assert.equal(await is_in(app_token), true);
    const { status, message } = await step(app_token);
    assert.deepEqual([status, await is_in(app_token)], [true, false], message);
  };
  for (const action of ['logout', 'device_revoke_all']) await ends((token) => auth(action, {}, token));
  await ends(async () => {
    const { otp_token, otp } = await asked_for_reset(person, STRANGER);
    // The account object is the world's own, so the next sign-in, also in a later test, uses the
    // password set here.
    person.password = 'a new one';
    return auth('forgot_verify', { otp_token, otp, new_password: person.password });
  });
  await ends(async () => {
    const reset = await office('user_reset', { id, what: 'password' });
    // If the office refuses, results may be absent. The question mark lets the answer reach the
    // assertion in ends, which shows its message.
    person.password = reset.results?.new_value;
    return reset;
  });
  assert.equal(await is_in((await enter(person)).app_token), true);
});

test('the office sends Google Play back from Hubble to its old API, which had no backup', async () => {
  // Puts the route into a known state first; the update after it then sets the backup to 0, which
  // stands for having none.
  await office('hubrech_route', { back: '1' });
  await execute(
    "UPDATE operator_code SET backup_api_id = 0, backup_api_operator_id = 0 WHERE operator_id = '12'",
  );
  const routes = () => fetch_one("SELECT api_id, backup_api_id FROM operator_code WHERE operator_id = '12'");
  const before = await routes();
  // The first call sends the operator over to the new route, the second brings it back.
  for (const fields of [{}, { back: '1' }]) {
    const { status, message } = await office('hubrech_route', fields);
    assert.equal(status, true, message);
  }
  // The backup is compared as well, so its 0 has to survive the way there and back.
  assert.deepEqual(await routes(), before);
});

test('who has no PIN there signs in, and pays once he has chosen one', async () => {
  await execute('UPDATE loginusers SET t_pin = NULL WHERE id = ?', [distributor.id]);
  const { app_token } = (await at_sign_in(world).enter(distributor)).results;
  const transfer = (t_pin: string) =>
    world.call('team', 'transfer', { user_id: retailer.id, amount: 5, t_pin }, app_token);
  // An empty PIN must not match one that is missing, or anybody could pay from an account without
  // a PIN.
  assert.equal((await transfer('')).code, 'BAD_PIN');
  await at_sign_in(world).choose_pin('4719', distributor, app_token);
  assert.equal((await transfer('4719')).status, true);
});

test('whoever has a blank behind his name signs in, and a shared number is the first account’s', async () => {
  const { second_retailer: second } = world.accounts;
  // The message tells enough: when name and password fit, the answer is that a one-time code was
  // sent.
  const signs_in = async (username: string, { password }: typeof second) =>
    (await at_sign_in(world).auth('login', { username, password })).message;
  const cases = [
    ["username = CONCAT(username, ' ')", second.username],
    ["mobile_no = CONCAT(mobile_no, ' ')", second.mobile_no],
  ] as const;
  for (const [change, typed] of cases) {
    await execute(`UPDATE loginusers SET ${change} WHERE id = ?`, [second.id]);
    assert.equal(await signs_in(typed, second), 'OTP Send Successfully', change);
    // Both columns are restored after each round, so that a case tests its own blank and nothing
    // else.
    await execute('UPDATE loginusers SET username = ?, mobile_no = ? WHERE id = ?', [
      second.username,
      second.mobile_no,
      second.id,
    ]);
  }
  await execute('UPDATE loginusers SET mobile_no = ? WHERE id = ?', [retailer.mobile_no, second.id]);
  // The password is the retailer's, set in the test about changed PINs and passwords; the second
  // shop has had another from the office since. So this sign-in succeeds only if the shared number
  // leads to the retailer.
  assert.equal(
    await signs_in(retailer.mobile_no, { ...second, password: 'a new one' }),
    'OTP Send Successfully',
  );
});

test('the key of a partner goes on working over there after he has called here', async () => {
  const { id } = world.accounts.apipartner;
  const key = 'a-key-of-the-older-portal';
  await execute('UPDATE loginusers SET api_key = ? WHERE id = ?', [key, id]);
  assert.equal((await account_by_key(key))?.id, id);
  // The lookup must leave the column as it was. If it stored the key in another form, such as a
  // hash, the older portal would no longer find the key that the partner sends.
  assert.equal(await fetch_value('SELECT api_key FROM loginusers WHERE id = ?', [id]), key);
});
