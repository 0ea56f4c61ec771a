/*
 * Runs PAN applications from order to settlement against a started test world, and judges them
 * mostly by the money each order has moved. Helpers call the app's actions, the InsPay address and
 * the `pan` job, and change stored rows directly to make an application older or to give it
 * another origin. `world.next` sets what a provider answers next, so it has to come before the
 * call that asks. All tests share one world and its database, so prices, settings and accounts
 * changed in one carry over into the next unless they are put back.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { before_late_answers } from '../../../test/late.ts';
import { moved_by } from '../../../test/money.ts';
import { start_world, until } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { as_request } from '../../frame/request.ts';
import type { Application } from './orders.ts';
import { nsdl_settle } from './outcome.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer } = world.accounts;

// The InsPay address counts its calls per network and per order id. Without a clean table, the
// calls of earlier tests would count against later ones.
beforeEach(() => execute('DELETE FROM api_throttle'));

/**
 * The fields come after the right PIN and can therefore replace it, as the BAD_PIN case does.
 */
const ask = (action: string, fields = {}, who = retailer) =>
  world.call('pan', action, { t_pin: who.t_pin, ...fields }, who);
/**
 * Only the last name is given, since the others may be missing. The capitals in the email show
 * later that it is stored in lower case.
 */
const APPLICANT = { last_name: 'Kale', dob: '1990-01-31', gender: 'Female', email: 'Mira@Example.com' };
const apply = (mobile: string, fields = {}, who = retailer) =>
  ask('nsdl_apply', { ...APPLICANT, mobile, ...fields }, who);
const row_of = async (order_id: string) =>
  (await fetch_one<Application>('SELECT * FROM ekycpancard WHERE order_id = ?', [order_id]))!;
/**
 * `set` is raw SQL, so that a test can use NOW() or a subquery; only the order id is bound.
 */
const change = (order_id: string, set: string) =>
  execute(`UPDATE ekycpancard SET ${set} WHERE order_id = ?`, [order_id]);
const age = (order_id: string, minutes: number) =>
  change(order_id, `date_time = NOW() - INTERVAL ${minutes} MINUTE`);
/**
 * Redirects are not followed, so that a test can read the Location header itself.
 */
const inspay = (query: Record<string, string>) =>
  fetch(`${world.url}/portal_api/inspay.php?${new URLSearchParams(query)}`, { redirect: 'manual' });

const PAID = { RT1000001: '-107.00' };
/**
 * Of the 107 paid, 5 + 4 + 4 + 4 = 17 are shared out as margins.
 */
const SOLD = { ...PAID, DT1000001: '5.00', SD1000001: '4.00', WL1000001: '4.00', ADMIN: '4.00' };
/**
 * Debit and refund add up to zero. The account is still listed, because it did move money.
 */
const RETURNED = { RT1000001: '0.00' };

test('webhook, redirect, return and job at once settle an application once', async () => {
  for (const [mobile, status, money] of [
    ['9000000093', 'Success', SOLD],
    ['9000000094', 'Failed', RETURNED],
  ] as const) {
    const { order_id } = (await apply(mobile)).results;
    // The job leaves younger applications alone; at 30 minutes it joins the race.
    await age(order_id, 30);
    // The margins count from what was paid, not from a price that was raised afterwards.
    await execute('UPDATE loginusers SET p_nsdl = 500 WHERE username = ?', [retailer.username]);
    // Four ways to settle run side by side. A second settlement would show in the sums, as 10.00
    // instead of 5.00 for DT1000001, or as a refund above zero.
    const [back] = await Promise.all([
      ask('nsdl_return', { txid: order_id }),
      inspay({ orderid: order_id }),
      inspay({ m: 'redirect', txid: order_id }),
      world.job('pan'),
    ]);
    // Put back before the assertions, so that a failure here does not leave the price of 500 to
    // the tests that follow.
    await execute('UPDATE loginusers SET p_nsdl = 107 WHERE username = ?', [retailer.username]);
    assert.equal(back.results.status, status);
    assert.deepEqual(await moved_by(order_id), money);
  }
});

test('leaders who raise their prices while a customer fills in his form earn no more than his shop has paid', async () => {
  const { distributor, supdistributor } = world.accounts;
  // Prices are changed through the leader's own action, which also wants the member's contact
  // data; these are sent back unchanged. The assertion makes sure that the new price was really
  // accepted.
  const price = async (leader: typeof retailer, member: typeof retailer, p_nsdl: number) => {
    const { mobile_no, email_id } = (await account_by_id(member.id))!;
    const { message } = await world.call(
      'team',
      'update',
      { user_id: member.id, mobile_no, email_id, p_nsdl },
      leader,
    );
    assert.equal(message, 'User updated.');
  };
  await price(distributor, retailer, 102);
  const { order_id } = (await apply('9000000093')).results;
  await price(distributor, retailer, 107);
  await price(supdistributor, distributor, 107);
  await age(order_id, 30);
  await world.job('pan');
  await price(supdistributor, distributor, 102);
  // The shop paid 102, which is the distributor's own price, so he earns nothing and has no entry.
  // The later raise to 107 would have brought SD1000001 5 more; he keeps his 4.
  assert.deepEqual(await moved_by(order_id), {
    RT1000001: '-102.00',
    SD1000001: '4.00',
    WL1000001: '4.00',
    ADMIN: '4.00',
  });
});

test('who claims success moves nothing; the Protean page does', async () => {
  const { order_id, redirect } = (await apply('9000000001', { application_type: 'correction' })).results;
  assert.equal((await inspay({ orderid: order_id, status: 'Success', opid: '1' })).status, 200);
  const { results } = await ask('nsdl_return', { txid: order_id, status: 'Success', opid: 'told' });
  // The claimed `opid` lands in the remark, while state and acknowledgement number stay as they
  // were.
  assert.deepEqual([results.status, results.remark, results.ack_no], ['Pending', 'told', '']);
  const [waiting] = (await ask('nsdl_history', { search_input: '9000000001' })).results;
  assert.equal(waiting.remark, 'Not finished on the Protean page yet');
  // None of these answers tells how the application stands, so each must leave it waiting, neither
  // sold nor refunded.
  for (const outcome of ['html', 'refused', 'broken-down'] as const) {
    await world.next('inspay/status', outcome);
    await inspay({ orderid: order_id });
  }
  assert.deepEqual(await moved_by(order_id), PAID);
  assert.equal((await ask('nsdl_return', { txid: order_id }, second_retailer)).code, 'NOT_FOUND');

  const { id } = await row_of(order_id);
  assert.equal((await ask('nsdl_resume', { id })).results.redirect, redirect);
  assert.equal((await ask('nsdl_resume', { id }, second_retailer)).code, 'NOT_PENDING');
  // This plays the customer finishing the form. No job and no return follows before the money is
  // checked, so finishing the page has to be enough to settle the order.
  await fetch(redirect, { method: 'POST', body: 'result=success', redirect: 'manual' });
  assert.deepEqual(await moved_by(order_id), SOLD);
  assert.equal((await ask('nsdl_resume', { id })).code, 'NOT_PENDING');

  const [listed, ...others] = (await ask('nsdl_history', { search_input: '9000000001', status: 'success' }))
    .results;
  // The empty remark shows that it equals the acknowledgement number, and `undefined` that the
  // stored address stays on the server. The empty `others` proves that the application is listed
  // once.
  assert.deepEqual(
    [
      listed.application_type,
      listed.application_mode,
      listed.email,
      listed.remark,
      listed.encrypted_data,
      others,
    ],
    ['Correction', 'EKYC · Instant PAN', 'mira@example.com', '', undefined, []],
  );
  assert.equal(listed.opening_balance - listed.closing_balance, 107);
  // The search must take a percent sign literally; as a wildcard it would match every application
  // of the shop.
  assert.equal((await ask('nsdl_history', { search_input: '%' })).count, 0);
  // The stored address keeps kind, mode and number, but the token only as asterisks.
  assert.match(String((await row_of(order_id)).encrypted_data), /token=\*\*\*&number=9000000001/);
  assert.match((await ask('nsdl_track', { ack_no: listed.ack_no })).results.pan, /^[A-Z]{5}\d{4}[A-Z]$/);
});

test('an application that was never sent is paid back after half an hour', async () => {
  const { order_id } = (await apply('9000000005')).results;
  // Without a response and a page, the row looks as if the request had never gone out.
  await change(order_id, "response = NULL, redirect_url = ''");
  // The provider's refusal is the same both times, so age alone makes the difference: at 29
  // minutes the money stays, at 30 it goes back.
  for (const [minutes, money] of [
    [29, PAID],
    [30, RETURNED],
  ] as const) {
    await age(order_id, minutes);
    await world.next('inspay/status', 'refused');
    await world.job('pan');
    assert.deepEqual(await moved_by(order_id), money);
  }
});

// One number is refused and the other gets no answer. In both cases the refund is already booked
// when the shop gets its reply, without any job.
test('an application without a page is refunded at once', async () => {
  for (const [mobile, words] of [
    ['9000000091', 'Application not accepted'],
    ['9000000096', 'No response'],
  ] as const) {
    const { status, message, results } = await apply(mobile);
    assert.deepEqual([status, message], [false, `Authorization Failed, ${words}`]);
    assert.deepEqual(await moved_by(results.order_id), RETURNED);
  }
});

test('a page that comes after the refund is not handed out', async () => {
  const { answer, row } = await before_late_answers(async () => {
    // Not awaited: the application has to be still under way while the row is settled below.
    const answer = apply('9000000097');
    // The row is written before the provider answers, so it can be waited for here.
    const row = await until(() =>
      fetch_one<Application>("SELECT * FROM ekycpancard WHERE mobile = '9000000097'"),
    );
    await as_request(() => nsdl_settle(row, 'failed', 'Closed'));
    // The promise travels inside an object. Returned bare from an async function it would be
    // waited for, and the late answer could not come after the refund.
    return { answer, row };
  });
  const { message, results } = await answer;
  // The reason is the one given at settlement, and no `redirect` is handed out. The stored
  // response, checked next, proves that a page did arrive.
  assert.deepEqual(
    [message, results],
    ['Authorization Failed, Closed', { order_id: row.order_id, state: 'failed' }],
  );
  assert.match(String((await row_of(row.order_id)).response), /url created/);
  assert.deepEqual(await moved_by(row.order_id), RETURNED);
});

// Counting the money entries before and after shows that no refusal booked anything, not even a
// debit with its refund.
test('a refusal costs nothing', async () => {
  const rows = () => fetch_value('SELECT COUNT(*) FROM paymentreq');
  const before = await rows();
  for (const [fields, code] of [
    [{ application_type: 'constructor' }, 'BAD_INPUT'],
    [{ last_name: '' }, 'BAD_INPUT'],
    [{ mobile: '5000000000' }, 'BAD_INPUT'],
    [{ t_pin: '0000' }, 'BAD_PIN'],
  ] as const)
    assert.equal((await apply('9000000002', fields)).code, code);
  assert.equal((await apply('9000000002', {}, second_retailer)).code, 'SERVICE_DOWN');
  // Each line breaks one thing in the database, expects the refusal and mends it again. The
  // conditions make sure that mending touches the same rows.
  for (const [table, broken, mended, code] of [
    ['loginusers', 'p_nsdl = 95.99 WHERE p_nsdl = 107', 'p_nsdl = 107 WHERE p_nsdl = 95.99', 'SERVICE_DOWN'],
    ['api', "api_key = '' WHERE api_id = 10", "api_key = 'demo' WHERE api_id = 10", 'CONFIG'],
  ]) {
    await execute(`UPDATE ${table} SET ${broken}`);
    assert.equal((await apply('9000000002')).code, code);
    await execute(`UPDATE ${table} SET ${mended}`);
  }
  assert.equal(await rows(), before);
});

// `shared` resets the account, activates it twice at once and lists the entries that came of it.
// Its result therefore proves a single booking as well as the shares.
test('two taps activate once, and the fee is shared out with it', async () => {
  const shared = async () => {
    await execute("UPDATE loginusers SET nsdl_active = 'NO' WHERE username = ?", [second_retailer.username]);
    const last = await fetch_value<number>('SELECT MAX(id) FROM paymentreq');
    const answers = await Promise.all([1, 2].map(() => ask('nsdl_activate', {}, second_retailer)));
    // Sorting puts `undefined`, the code of the successful answer, last, whichever tap came first.
    assert.deepEqual(answers.map(({ code }) => code).sort(), ['DUPLICATE', undefined]);
    const rows = await fetch_all('SELECT user, amount FROM paymentreq WHERE id > ? ORDER BY id', [last!]);
    return rows.map(({ user, amount }) => `${user} ${Number(amount)}`).join(', ');
  };
  const put_under = (parent: string) =>
    execute('UPDATE loginusers SET createby = ? WHERE username = ?', [parent, second_retailer.username]);
  // 30 + 20 + 149 = 199: ADMIN gets what the shares leave over.
  assert.equal(await shared(), 'RT1000002 199, DT1000001 30, SD1000001 20, ADMIN 149');
  // Shares that the fee does not cover would be money from nowhere.
  await execute('UPDATE settings SET nsdl_rt = 40');
  // Of 40, the first share takes its 30 and the second gets the remaining 10 instead of 20;
  // nothing is left for ADMIN.
  assert.equal(await shared(), 'RT1000002 40, DT1000001 30, SD1000001 10');
  await execute('UPDATE settings SET nsdl_rt = 199');
  await put_under('ADMIN');
  assert.equal(await shared(), 'RT1000002 199, ADMIN 30');
  await put_under('WL1000001');
  await execute("UPDATE loginusers SET nsdl_id_charge = 50 WHERE username = 'WL1000001'");
  await execute("UPDATE settings SET users = (SELECT id FROM loginusers WHERE username = 'WL1000001')");
  // The charge of 50 comes off first: 199 - 50 = 149. Under DT1000002, below, 30 of that go to the
  // parent and 119 remain.
  assert.equal(await shared(), 'RT1000002 199, WL1000001 149');
  await put_under('DT1000002');
  assert.equal(await shared(), 'RT1000002 199, DT1000002 30, WL1000001 119');
  await execute(
    "UPDATE settings SET nsdl_rt = 0, users = (SELECT id FROM loginusers WHERE username = 'ADMIN')",
  );
  // A free activation books no entries, yet the second tap is still refused as a duplicate.
  assert.equal(await shared(), '');
});

test('each job takes its own applications, when they are old enough', async () => {
  const placed = async (is_prime: number, minutes: number) => {
    const { order_id } = (await apply('9000000093')).results;
    await change(order_id, `is_prime = ${is_prime}`);
    await age(order_id, minutes);
    return order_id as string;
  };
  // Awaited one after another. The first is a minute too young, the second is old enough at 20
  // minutes, and the third is left out by the job in spite of its 60.
  const [young, web, at_rechpay] = [await placed(3, 29), await placed(0, 20), await placed(1, 60)];
  const resume = async (order_id: string) => ask('nsdl_resume', { id: (await row_of(order_id)).id });
  assert.equal((await resume(web)).code, 'WEB_ONLY');
  assert.match((await resume(at_rechpay)).results.redirect, /rechpay\/protean/);

  // The failing case needs four prepared answers, one for each application. The lines of both jobs
  // are merged and sorted, since their order does not matter.
  const lines = async (outcome: 'html' | 'pending' | 'success' | 'pending-failed') => {
    await world.next('nsdl_status', outcome, outcome === 'pending-failed' ? 4 : 1);
    const { pan_nsdl3, pan_nsdl } = (await world.job('pan')).results;
    return [...pan_nsdl3, ...pan_nsdl].sort();
  };
  assert.deepEqual(await lines('html'), [`${web}: no answer`]);
  assert.deepEqual(await lines('pending'), [`${web}: still pending`]);
  // Success ends this one, so the next run lists only the four that fail.
  assert.deepEqual(await lines('success'), [`${web}: success`]);
  const failing = [await placed(0, 20), await placed(0, 20), await placed(0, 20), await placed(0, 20)];
  assert.deepEqual(await lines('pending-failed'), failing.map((id) => `${id}: failed, refunded`).sort());
  assert.deepEqual(await Promise.all([young, web, at_rechpay, ...failing].map(moved_by)), [
    PAID,
    SOLD,
    PAID,
    ...failing.map(() => RETURNED),
  ]);
});

test("InsPay's addresses lead a browser home, and bear no stranger's guessing", async () => {
  const { order_id } = (await apply('9000000003')).results;
  const way_back = async (txid: string) =>
    (await inspay({ m: 'redirect', txid, status: 'a b', opid: '&1', msg: '2' })).headers.get('location');
  // `opid` and `msg` are joined to `&12` and encoded, so that the ampersand cannot start a
  // parameter of its own.
  const carried = 'status=a%20b&opid=%2612';
  assert.equal(
    await way_back(order_id),
    `${world.url}/portal_api/pay_return.php?to=nsdl&txid=${order_id}&${carried}`,
  );
  const white_label = 'http://shop.localhost/portal_api/pay_return.php?to=nsdl';
  await change(order_id, `redirect_page = '${white_label}'`);
  // The page's own `to=nsdl` is kept and the rest appended. Plain http is accepted because the
  // main site here has no https either.
  assert.equal(await way_back(order_id), `${white_label}&txid=${order_id}&${carried}`);

  const partner = "(SELECT id FROM loginusers WHERE usertype = 'apipartner')";
  await change(
    order_id,
    `user_id = ${partner}, apipartner_order_id = 'HIS-001', redirect_page = 'https://p.example/end'`,
  );
  // The partner's id finds the row, though it is not our order id, and the same id goes back to
  // him as `txid`.
  assert.equal(await way_back('HIS-001'), `https://p.example/end?txid=HIS-001&${carried}`);
  await change(order_id, "user_id = (SELECT id FROM loginusers WHERE username = 'RT1000001')");

  // Five characters are one too few for an order id, so this is refused before any row is
  // searched.
  assert.equal((await inspay({ orderid: '12345' })).status, 400);
  const unknown = await inspay({ m: 'redirect', orderid: 'NOSUCHORDER' });
  assert.equal(unknown.status, 404);
  assert.match(await unknown.text(), /Invalid process id.*Back to Kavro/);
  // The first call above, in capitals, counts towards the same id. That makes 21 looks against a
  // limit of 20 an hour, so exactly one is turned away.
  const looks = await Promise.all(Array.from({ length: 20 }, () => inspay({ orderid: 'nosuchorder' })));
  assert.equal(looks.filter(({ status }) => status === 429).length, 1);
});
