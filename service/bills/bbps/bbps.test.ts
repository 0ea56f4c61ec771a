/*
 * Fetches and pays bills against one simulated world and compares the answers with the wallet, the
 * ledger and the calls that reached the providers. A fetch gives a bill token, and `pay` spends
 * it. The account number chooses what the simulated biller or provider does, so the numbers are
 * not interchangeable. Tests share the operators' settings and the retailer's wallet, and
 * therefore put back what they change for a moment.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { with_whole_rupees } from '../../../test/recharges.ts';
import { start_world, until } from '../../../test/world.ts';
import { spend_token } from '../bill-token.ts';
import { bill_limits } from './limits.ts';

const world = await start_world();
const { execute, exists, fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer, mainadmin } = world.accounts;
const [POWER, POWER_WITH_FIELD, GAS] = ['21', '22', '25'];

const fetch_bill = (account_no: string, operator_id = POWER, more = {}) =>
  world.call('bbps', 'fetch_bill', { operator_id, account_no, ...more }, retailer);
const token_of = async (account: string, biller = POWER) =>
  (await fetch_bill(account, biller)).results.bill_token;
/**
 * The PIN defaults to that of whoever pays, so a test with another payer fails for the reason it
 * is about and not for a wrong PIN.
 */
const pay = (bill_token: string, amount = 450, who = retailer, t_pin = who.t_pin) =>
  world.call('bbps', 'pay_bill', { bill_token, amount, t_pin }, who);
const wallet = async () => (await world.call('wallet', 'balance', {}, retailer)).results.balance;
/**
 * The debit stands under the order id and the refund under the same id with TXN before it. Sorted
 * by id, the debit comes first.
 */
const own_movements = (order_id: string) =>
  fetch_all('SELECT type, mode, amount FROM paymentreq WHERE user = ? AND reference IN (?, ?) ORDER BY id', [
    retailer.username,
    order_id,
    `TXN${order_id}`,
  ]);

test('what may be paid of a bill', () => {
  // Each case gives the bill, its category and the expected full-payment flag, lowest and highest
  // amount in rupees. An option of 470 raises the highest above the bill's 450, while the text
  // "soon" is passed over. A bill of 0 leaves the range open up to 200,000, and one of 300,000 is
  // cut to that.
  const cases = [
    [{ amount: '450' }, 'ELECTRICITY', [false, 1, 450]],
    [{ amount: 450, amountOptions: { late: '470', note: 'soon' } }, 'ELECTRICITY', [false, 1, 470]],
    [{ amount: 450, fixed: '0' }, 'POSTPAID', [false, 1, 450]],
    [{ amount: 450, fixed: '1' }, 'POSTPAID', [true, 450, 450]],
    [{ amount: 900, amountOptions: { full: 950 } }, 'LPGCYLINDER', [true, 900, 950]],
    [{ amount: 0 }, 'LPGCYLINDER', [false, 1, 200_000]],
    [{ amount: 300_000 }, 'LOANPAY', [false, 1, 200_000]],
  ] as const;
  for (const [bill, category, expected] of cases) {
    const { in_full, lowest, highest } = bill_limits(bill, category);
    assert.deepEqual([in_full, lowest / 100, highest / 100], expected, JSON.stringify(bill));
  }
});

test('one token paid three times at once debits once, calls the provider once and pays the chain', async () => {
  const token = await token_of('5100000010');
  const answers = await Promise.all([pay(token), pay(token), pay(token)]);
  // Any of the three may win the race, so the successful answer is sorted to the front.
  const [paid, ...others] = answers.sort((one, other) => Number(other.status) - Number(one.status));
  // The commission of 0.2 percent on 450 is 0.90, and the shop is debited the rest, 449.10.
  assert.deepEqual([paid!.message, paid!.results.debited], ['Payment Successful', '449.10']);
  // Which code a loser gets depends on when it arrives, so both are accepted.
  for (const { code } of others) assert.match(String(code), /^BILL_(USED|EXPIRED)$/);
  const { order_id } = paid!.results;
  assert.deepEqual(await own_movements(order_id), [{ type: 'debit', mode: 'ELECTRICITY', amount: '449.10' }]);
  // The fetch of the bill is a call about this account too, so the count is narrowed to the
  // provider that takes the payment.
  assert.equal((await world.calls('5100000010')).filter(({ provider }) => provider === 'one').length, 1);
  const earned = "SELECT COUNT(*) FROM paymentreq WHERE mode = 'COMMISSION' AND reference = ?";
  assert.equal(await fetch_value(earned, [`TXN${order_id}`]), 4);
  const [listed] = (await world.call('bbps', 'history', {}, retailer)).results;
  assert.deepEqual(
    [listed.order_id, listed.margin, listed.closing_balance],
    [order_id, '0.90', await wallet()],
  );
});

test('a bill that its biller still shows as due tells what was paid on it lately', async () => {
  const told = async (account: string) => {
    const { earlier } = (await fetch_bill(account)).results;
    // Gives undefined when no earlier payment is told, which the last account must show even after
    // it was paid.
    return earlier && [earlier.state, earlier.amount];
  };
  for (const [account, state] of [
    ['5100000110', 'success'],
    ['5100000193', 'pending'],
    ['5100000191', undefined],
  ] as const) {
    assert.equal(await told(account), undefined);
    await pay(await token_of(account), 200);
    assert.deepEqual(await told(account), state && [state, '200.00'], account);
  }
  // Another customer's card may end in the same digits.
  await execute("UPDATE recharges SET customername = 'Somebody Else' WHERE number = '5100000110'");
  // The number still matches but the stored name no longer does, so the earlier payment must not
  // be told.
  assert.equal(await told('5100000110'), undefined);
});

test('what a biller charges stands on the bill, and is what the payment costs', async () => {
  const type = (name: string) =>
    execute('UPDATE operator_code SET amount_type = ? WHERE operator_id = ?', [name, POWER]);
  // On a bill of 450 a charge of 0.2 percent adds 0.90 and a flat one 0.20, while a flat
  // commission takes 0.20 off. A commission costs the payer nothing extra, so the bill calls its
  // charge type "none".
  for (const [amount_type, charge, debited] of [
    ['charge_percent', ['percent', 0.2], '450.90'],
    ['charge_flat', ['flat', 0.2], '450.20'],
    ['commission_flat', ['none', 0.2], '449.80'],
  ] as const) {
    await type(amount_type);
    const bill = (await fetch_bill('5100000010')).results;
    assert.deepEqual([bill.charge_type, bill.charge_rate], charge);
    assert.equal((await pay(bill.bill_token)).results.debited, debited);
  }
  await type('charge_flat');
  const { bill_token } = (await fetch_bill('5100000010')).results;
  await type('charge_percent');
  const confirmed = { bill_token, amount: 450, confirmed_debit: '450.20', t_pin: retailer.t_pin };
  // The payer confirmed 450.20 under the flat charge, but the percentage now makes it 450.90. The
  // payment must stop rather than debit a sum he has not seen.
  assert.equal((await world.call('bbps', 'pay_bill', confirmed, retailer)).code, 'PRICE_CHANGED');
  // Other tests count on the percentage, for instance where they expect a debit of 449.10.
  await type('commission_percent');
});

test('a provider of whole rupees gets the paise of a bill rounded, and none that its payer has chosen', async () => {
  await with_whole_rupees(world, async () => {
    // 1.50 is the payer's own choice, so no order reaches the provider. 449.60 is the bill's own
    // amount and is delivered as 450.
    for (const [amount, delivered] of [
      [1.5, undefined],
      [2, '2'],
      [449.6, '450'],
    ] as const) {
      const token = await token_of('5100000210');
      // The stored bill is changed after the fetch, which gives it paise that the simulated biller
      // does not send.
      await execute("UPDATE api_bill_cache SET payload = REPLACE(payload, '450.00', '449.60')");
      const { order_id } = (await pay(token, amount)).results;
      const [order] = await world.look(`/orders?about=${order_id}`);
      assert.equal(order?.amount, delivered, String(amount));
    }
  });
});

test('nobody who looks up a bill waits for the payment of another one', async () => {
  const look_up = (account_no: string) =>
    world.call('bbps', 'fetch_bill', { operator_id: POWER, account_no }, second_retailer);
  const { bill_token } = (await look_up('5100000012')).results;
  // The token is spent inside a transaction that stays open during the second look-up. If fetching
  // a bill had to wait for that lock, the two would block each other here.
  await world.sql.atomic(async () => {
    await spend_token(bill_token);
    assert.equal((await look_up('5100000013')).status, true);
  });
});

test('a refusal before the debit leaves the token usable', async () => {
  const token = await token_of('5100000011', GAS);
  // One token goes through each refusal in turn and is paid at the end, so a refusal that used it
  // up would show in the next step. To another member, and to the other bill module, it looks like
  // an expired one.
  assert.equal((await pay(token, 899)).message, 'This bill must be paid in full: Rs.900.00');
  assert.equal((await pay(token, 900, retailer, 'x')).code, 'BAD_PIN');
  assert.equal((await pay(token, 900, second_retailer)).code, 'BILL_EXPIRED');
  assert.equal((await world.call('mkbill', 'pay', { bill_token: token }, retailer)).code, 'BILL_EXPIRED');
  // Holding back the whole balance leaves nothing to spend, without touching the balance itself.
  await execute('UPDATE loginusers SET backup_balance = balance WHERE username = ?', [retailer.username]);
  assert.equal((await pay(token, 900)).code, 'LOW_BALANCE');
  await execute('UPDATE loginusers SET backup_balance = 0 WHERE username = ?', [retailer.username]);
  assert.equal((await pay(token, 900)).results.state, 'success');
});

test('no bill, a recharge operator and a token out of time are refused', async () => {
  assert.equal((await fetch_bill('5100000090')).code, 'NO_BILL');
  assert.equal((await fetch_bill('5100000012', '1')).code, 'BAD_OPERATOR');
  const { bill_token } = (await fetch_bill('5100000012', POWER_WITH_FIELD, { optional1: 'A&B' })).results;
  // The ampersand must arrive encoded, or it would start a new parameter. The field that was not
  // given is still sent, empty.
  assert.match((await world.calls('5100000012'))[0]!.url, /optional1=A%26B&optional2=&/);
  // This puts each bill stored so far out of time, not just the one under test.
  await execute('UPDATE api_bill_cache SET expires_at = NOW() - INTERVAL 1 SECOND');
  assert.equal((await pay(bill_token)).code, 'BILL_EXPIRED');
});

test('a refused bill is refunded, and the answer shows the wallet after that', async () => {
  const before = await wallet();
  const { status, code, results } = await pay(await token_of('5100000091'));
  // A payment that the provider refuses is still an order: it has a state and no error code. The
  // balance equals the one from before, so it was read after the refund.
  assert.deepEqual([status, code, results.state, results.balance], [false, undefined, 'failed', before]);
});

test('a bill that fails later is refunded under its category, and told as a bill', async () => {
  // The highest id so far marks where this test's notifications begin.
  const told_before = (await fetch_value('SELECT MAX(id) FROM app_notif'))!;
  const { order_id, state } = (await pay(await token_of('5100000094'))).results;
  assert.equal(state, 'pending');
  // The order is made six minutes older so that the job takes it up now instead of leaving it to
  // wait.
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE order_id = ?', [order_id]);
  await world.job('recharge');
  assert.deepEqual((await own_movements(order_id))[1], {
    type: 'credit',
    mode: 'ELECTRICITY',
    amount: '449.10',
  });
  const remark = "SELECT remark FROM paymentreq WHERE type = 'credit' AND reference = ?";
  assert.match((await fetch_value<string>(remark, [`TXN${order_id}`]))!, /^Bill payment refund, /);
  // Without "Payment successful" for the debit of a bill that waits.
  const news = 'SELECT title FROM app_notif WHERE user_id = ? AND id > ? ORDER BY id';
  assert.deepEqual(await fetch_all(news, [retailer.id, told_before]), [
    { title: 'Bill payment in process' },
    { title: 'Bill payment failed' },
  ]);
});

test('the desk cannot refund a bill that is on its way', async () => {
  // The payment is not awaited yet. `until` waits for its row to appear, so the desk's attempt
  // falls between the debit and the provider's answer.
  const paying = pay(await token_of('5100000097'));
  const id = await until(() => fetch_value("SELECT id FROM recharges WHERE number = '5100000097'"));
  const forced = await world.call(
    'admin',
    'recharge_force',
    { id, status: 'failed', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  assert.equal(forced.status, false);
  assert.equal((await paying).results.state, 'success');
});

test('an error while settling is answered as pending', async (t) => {
  t.mock.method(console, 'error', () => {});
  const token = await token_of('5100000013');
  // The constraint lets this bill's row exist as pending and in no other state, so the write that
  // settles it fails after the provider was called. The money may be gone by then, hence the
  // answer must be pending and not failed.
  await execute(
    "ALTER TABLE recharges ADD CONSTRAINT stuck CHECK (number <> '5100000013' OR status = 'pending')",
  );
  const { status, results } = await pay(token);
  // Dropped before the assertion, so that a failing check does not leave the constraint in the
  // table.
  await execute('ALTER TABLE recharges DROP CONSTRAINT stuck');
  assert.deepEqual([status, results.state], [true, 'pending']);
});

test('a biller that is routed to MobiKwik is fetched and paid there', async () => {
  // Gives the catalogue's matching MobiKwik entry the operator id 77 and points the biller at that
  // entry, which is why 77 is expected as `op` below.
  await execute(
    `UPDATE operator_code o JOIN api_operator c USING (operator_name, operator_type)
     SET c.operator_id = '77', o.api_id = c.api_id, o.api_operator_id = c.api_operator_id
     WHERE c.api_name = 'MobiKwik' AND o.operator_id = ?`,
    [POWER_WITH_FIELD],
  );
  // A further field may well repeat the account: both can be the customer's mobile number.
  for (const optional1 of ['4746', '5100000014']) {
    const { bill_token, amount } = (await fetch_bill('5100000014', POWER_WITH_FIELD, { optional1 })).results;
    const { state } = (await pay(bill_token, amount)).results;
    // Newest first, the last two calls without the token's are the payment and then the view. The
    // further field stands at the top level of the payment, but under `adParams` in the view.
    const [paid, viewed] = (
      await fetch_all("SELECT plain_request FROM mk_log WHERE endpoint <> 'token' ORDER BY id DESC LIMIT 2")
    ).map(({ plain_request }) => JSON.parse(String(plain_request)));
    assert.deepEqual(
      [state, paid.op, paid.amt, paid.ad1, viewed.adParams.ad1],
      ['success', '77', '1200.00', optional1, optional1],
    );
  }
});

test('nobody fills the log of calls with a further field, and old calls leave it, as do bills that nobody has paid', async () => {
  const { message } = await fetch_bill('5100000014', POWER_WITH_FIELD, { optional2: 'x'.repeat(121) });
  assert.equal(message, 'A further field is too long.');
  // The long field must be refused before a provider is called, so no call may contain it.
  assert.deepEqual(await world.calls('x'.repeat(121)), []);

  // Only the oldest call is moved past its keeping time, so the job must remove exactly one.
  await execute('UPDATE mk_log SET created_at = NOW() - INTERVAL 181 DAY ORDER BY id LIMIT 1');
  const calls = () => fetch_value<number>('SELECT COUNT(*) FROM mk_log');
  const before = (await calls())!;
  const expired = () => exists('api_bill_cache WHERE expires_at < NOW()');
  assert.ok(await expired());
  await world.job('tidy');
  // The clean-up is polled instead of read once, and `|| undefined` turns a false into the value
  // that keeps `until` waiting.
  await until(async () => ((await calls()) === before - 1 && !(await expired())) || undefined);
});
